/*
 * Lets a text layer switch between fixed words and a binding to a named slot, both of which are
 * kept in the layer's text. The text is parsed on each render, and the result decides which fields
 * appear; the fields write back through setLayerText or bindTextToParameter, so there is no local
 * state to keep in step. Games and other filters differ in how a slot is named and in which names
 * count as errors.
 */
import type { FilterManifest } from '../../document/filterManifest';
import { isGame } from '../../document/manifest/gameType';
import {
  bindTextToParameter,
  parseParamBinding,
  setLayerText,
} from '../../document/manifest/textLayers';
import { TextInput } from '../../ui/controls/TextInput';
import { InspectorSegments } from '../fields/InspectorSegments';
import { SelectRow } from '../fields/SelectRow';
import { FieldRow } from '../pieces/FieldRow';
import { InspectorSection } from '../pieces/InspectorSection';
import { NoteText } from '../pieces/NoteText';
import type { TextProps } from './textProps';
import { firstSlot, slotError, type TextParameter, textParametersOf } from './textSource';

interface SlotProps {
  /**
   * May be empty while the binding has no name yet.
   */
  readonly slot: string;
  readonly manifest: FilterManifest;
  /**
   * Holds one entry for each name, as textParametersOf drops later duplicates.
   */
  readonly parameters: readonly TextParameter[];
  readonly onBind: (slot: string) => void;
}

/** Fixed words, or a value that is set while the filter runs. */
export function TextSourceSection({ layer, pointer, ctx }: TextProps) {
  const { manifest, edit } = ctx;
  const text = layer.text ?? '';
  // Undefined means fixed words, while an empty string is a binding without a name. Test against
  // undefined, because a truthiness check would treat the unnamed binding as plain words.
  const slot = parseParamBinding(text);
  const parameters = textParametersOf(manifest);
  // A game's script can write to slots that nobody declared, so the value choice stays open there
  // even with no parameters.
  const inGame = isGame(manifest);
  const write = (words: string) => edit((now) => setLayerText(now, pointer, words));
  const bind = (name: string) => edit((now) => bindTextToParameter(now, pointer, name));
  // Switching the source replaces the text: fixed words start out empty, and a value starts with
  // the first string parameter. With speed as a float followed by title as a string, title is
  // bound; with no string parameter the first of any type is taken, and with no parameters at all
  // the name is empty.
  return (
    <InspectorSection title="What it says" keys="text · parameter">
      <FieldRow layout="stacked" label="Source" name="Where the words come from">
        <InspectorSegments
          value={slot === undefined ? 'words' : 'value'}
          items={[
            { value: 'words', label: 'Fixed words' },
            {
              value: 'value',
              label: inGame ? 'Set by the script' : 'A value',
              disabled: parameters.length === 0 && !inGame,
            },
          ]}
          onChange={(choice) => (choice === 'words' ? write('') : bind(firstSlot(parameters)))}
        />
      </FieldRow>
      {slot === undefined ? (
        <FieldRow label="Words" hint="Drawn exactly as typed.">
          <TextInput
            value={text}
            placeholder="Say something"
            onChange={({ target }) => write(target.value)}
          />
        </FieldRow>
      ) : (
        <SlotFields slot={slot} manifest={manifest} parameters={parameters} onBind={bind} />
      )}
      {parameters.length === 0 && !inGame && (
        <NoteText>
          Nothing declares a value yet. You can still type a slot name above and have your app set
          it; declaring one in Code additionally gives it a starting value and lets a host app
          discover it. It has to be a string either way.
        </NoteText>
      )}
      {parameters.length === 0 && inGame && slot !== undefined && (
        <NoteText>
          Games do not need to declare this. The script writes the slot directly, which is why the
          shipped games ship with no declared values at all. Declare one in Code only if a host app
          should be able to set it too.
        </NoteText>
      )}
    </InspectorSection>
  );
}

/**
 * Edits the name of a slot that is already bound; the parent shows it only when the slot is not
 * undefined.
 */
function SlotFields(props: SlotProps) {
  const { slot, manifest, parameters, onBind } = props;
  const inGame = isGame(manifest);
  // An undeclared name is an error outside games only, and an empty one is never an error. A
  // declared parameter that is not a string is reported in games too.
  const error = slotError(manifest, parameters, slot);
  // A free name is typed where the script may choose it or nothing is declared; otherwise the
  // author picks from the declared parameters. Typing drops everything but ASCII letters, digits,
  // underscores, dots and hyphens, so "score text!" is bound as "scoretext". Parameters of other
  // types stay in the list but disabled, with a note that says why.
  return (
    <>
      {inGame || parameters.length === 0 ? (
        <FieldRow label="Slot name" hint="The name your script passes to setText." error={error}>
          <TextInput
            mono
            spellCheck={false}
            value={slot}
            placeholder="scoreText"
            onChange={({ target }) => onBind(target.value.replace(/[^\w.-]/g, ''))}
          />
        </FieldRow>
      ) : (
        <SelectRow
          label="Value"
          name="Which value"
          error={error}
          value={slot}
          placeholder="Choose a value"
          options={parameters.map(({ name, label, type }) => ({
            value: name,
            label,
            ...(type !== 'string' && { disabled: true, note: `${type} — text needs a string` }),
          }))}
          onChange={onBind}
        />
      )}
      <NoteText>
        {slot === '' ? (
          'Name the slot and your script can write to it.'
        ) : inGame ? (
          <>
            Your script sets this with <code>kelvra.render.setText("{slot}", value)</code> and the
            whole line becomes whatever it passes.
          </>
        ) : (
          <>
            Your app sets <code>{slot}</code> while the filter runs, and the whole line becomes
            whatever it sets.
          </>
        )}
      </NoteText>
    </>
  );
}
