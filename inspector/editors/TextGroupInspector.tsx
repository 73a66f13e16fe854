/*
 * Edits a named group of text layers: its name, the position of each member, and which texts
 * belong to it. Membership is looked up by the group's reference and each member comes with its
 * index in the manifest's layers, which is how a row finds its text again when it edits or opens
 * it. Name and position edits are functions over the current manifest, while adding and ungrouping
 * are left to the layer helpers.
 */
import { nonEmptyStringOr, ownMember, stringOr } from '../../base/json';
import { pluralize } from '../../base/pluralize';
import type { TextLayer } from '../../document/filterManifest';
import { getAtPointer, mergeAtPointer } from '../../document/manifest/pointer';
import { parseParamBinding, textLayersInGroup } from '../../document/manifest/textLayers';
import { currentLayerStack } from '../../document/stack/currentLayerStack';
import { textPosition } from '../../document/stack/textPlace';
import { addTextTo } from '../../layers/addTextTo';
import { ungroupTexts } from '../../layers/removeLayerRow';
import { toShellSelection } from '../../layers/shellSelection';
import { Button } from '../../ui/controls/Button';
import { ExactNumberField } from '../../ui/controls/ExactNumberField';
import { TextInput } from '../../ui/controls/TextInput';
import { useShellUi } from '../../workbench/shellUi';
import { InspectorButton } from '../fields/InspectorButton';
import styles from '../fields/InspectorVector.module.css';
import type { EditorProps, InspectorContext } from '../inspectorContext';
import { FieldRow } from '../pieces/FieldRow';
import { InspectorBody } from '../pieces/InspectorBody';
import { InspectorHeader } from '../pieces/InspectorHeader';
import { InspectorSection } from '../pieces/InspectorSection';
import { NoteText } from '../pieces/NoteText';

/**
 * Counted in UTF-16 units, as slice does; longer input is cut on every change, not refused.
 */
const longestName = 80;

/** Texts that the author keeps together. */
export function TextGroupInspector({ row, ctx }: EditorProps) {
  const { manifest, edit } = ctx;
  // The path addresses the group's own entry, used for its name, while the reference is what finds
  // its members.
  const { path, ref: group = '' } = row.source;
  const members = textLayersInGroup(manifest, group);
  // The row's title stands in when the entry holds no string name, so the field still shows
  // something to edit.
  const name = stringOr(ownMember(getAtPointer(manifest, path), 'name'), row.title);
  return (
    <InspectorBody>
      <InspectorHeader title={row.title} detail={pluralize(members.length, 'text object')} />
      <NoteText>
        A layer that holds words. The filter draws each one on its own, last of everything, so this
        groups them for you to work with — it is not a transform they all sit inside.
      </NoteText>
      <InspectorSection title="Name">
        <FieldRow label="Layer name" name="Text layer name">
          <TextInput
            value={name}
            onChange={({ target }) =>
              edit((now) => mergeAtPointer(now, path, { name: target.value.slice(0, longestName) }))
            }
          />
        </FieldRow>
      </InspectorSection>
      <InspectorSection title="What is in it" keys="position">
        {members.length === 0 && (
          <NoteText>Nothing in this layer yet. Add a text object and it appears here.</NoteText>
        )}
        {members.map(({ layer, index }) => (
          <MemberRow key={index} layer={layer} index={index} ctx={ctx} />
        ))}
      </InspectorSection>
      <InspectorSection title="Change what is in it">
        <FieldRow label="Add a text object" hint="As many as your filter needs.">
          <InspectorButton onClick={() => addTextTo(row)}>Add text</InspectorButton>
        </FieldRow>
        <FieldRow
          label="Ungroup"
          hint="Keeps every text exactly as it is and removes only the grouping."
        >
          <InspectorButton
            variant="quiet"
            onClick={() => ungroupTexts(row, members.length, ' Undo brings the layer back.')}
          >
            Ungroup
          </InspectorButton>
        </FieldRow>
      </InspectorSection>
      {members.length > 0 && (
        <NoteText>
          Drag them where you want them in the Layout screen beside the preview. The numbers here
          are fractions of the frame, so 0.5 is the middle.
        </NoteText>
      )}
    </InspectorBody>
  );
}

interface MemberRowProps {
  /**
   * The layer as of this render, for display only; edits read it again from the manifest.
   */
  readonly layer: TextLayer;
  /**
   * The position in the manifest's whole list of layers, not within the group. A group whose only
   * member is the fourth layer passes 3 here.
   */
  readonly index: number;
  readonly ctx: InspectorContext;
}

/**
 * The order matters: the place in this list is also the index into a text's position pair, so X is
 * 0 and Y is 1.
 */
const axes = [
  { prefix: 'X', name: 'Across' },
  { prefix: 'Y', name: 'Up from the bottom' },
] as const;

/**
 * One member of the group: what it says, its two coordinates and a way to its own inspector. The
 * coordinates are shown to three decimals, so 0.33333 reads 0.333, but that rounding is for
 * display and is not written back unless the field itself reports it.
 */
function MemberRow({ layer, index, ctx }: MemberRowProps) {
  const { manifest, assets, edit } = ctx;
  // Built from the index, so it holds only while the layers keep their order. It serves both the
  // position edit and the search for the row to open.
  const pointer = `/layers/${index}`;
  const label = nonEmptyStringOr(layer.id, `Text ${index}`);
  const words = stringOr(layer.text);
  // Text that parses as a parameter binding is not shown as words; the hint names the slot that
  // fills it instead. Undefined means the words are literal.
  const slot = parseParamBinding(words);
  const open = () => {
    // The stack is built at the moment of the click, and the row is matched by its path because a
    // selection is made from a stack row, not from a layer. If no row has that path, the click
    // does nothing.
    const row = currentLayerStack(manifest, assets).find(({ source }) => source.path === pointer);
    if (row) useShellUi.getState().select(toShellSelection(row, manifest));
  };
  return (
    <FieldRow
      label={label}
      hint={slot === undefined ? words || 'no words yet' : `set by the script · ${slot}`}
    >
      <div className={styles.vector}>
        {axes.map(({ prefix, name }, axis) => (
          <ExactNumberField
            key={prefix}
            id={axis === 0 ? undefined : `up-from-bottom-${index}`}
            aria-labelledby={undefined}
            aria-label={`${name}, for ${label}`}
            prefix={prefix}
            min={0}
            max={1}
            step={0.01}
            className={styles.box}
            value={Number(textPosition(layer)[axis as 0 | 1].toFixed(3))}
            onChange={(value) =>
              edit((now) => {
                // Both coordinates are read from the manifest being edited, not from the rendered
                // layer, so the other axis keeps its full precision and any newer value. The with
                // method copies the pair instead of changing it: setting Y to 0.3 on 0.5, 0.25
                // gives 0.5, 0.3.
                const position = textPosition(getAtPointer(now, pointer) as TextLayer).with(
                  axis,
                  value,
                );
                // The pair is stored whole even though one axis changed, so a text that relied on
                // a fallback position gets an explicit one after its first edit.
                return mergeAtPointer(now, pointer, { position });
              })
            }
          />
        ))}
        <Button variant="quiet" aria-label={`Open ${label}`} onClick={open}>
          Open
        </Button>
      </div>
    </FieldRow>
  );
}
