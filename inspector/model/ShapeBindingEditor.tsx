/*
 * Edits the list of expressions bound to one morph shape. The component keeps no state of its own:
 * changing an amount, removing a row or adding a name builds a new list from `bound` and hands it
 * whole to `onChange`, so the rows change only once the parent passes that list back in. The bound
 * sources also go to the try slider, so a try drives the same expressions that are listed.
 */
import {
  type MorphBinding,
  makeMorphBinding,
  morphBindingSource,
  morphBindingWeight,
} from '../../scene/rig/morphBindings';
import { blendshapeNames } from '../../scripting/triggers/blendshapeNames';
import { RemoveIcon } from '../../scripting/triggers/views/removeIcon';
import { ExactNumberField } from '../../ui/controls/ExactNumberField';
import { IconButton } from '../../ui/controls/IconButton';
import { Select } from '../../ui/controls/Select';
import { FieldRow } from '../pieces/FieldRow';
import { InspectorSection } from '../pieces/InspectorSection';
import { NoteText } from '../pieces/NoteText';
import { expressionByName } from './shapeBindings';
import { TryShape } from './TryShape';

interface ShapeBindingEditorProps {
  readonly shape: string;
  readonly bound: readonly MorphBinding[];
  /**
   * Gets the complete new list, not a difference; an empty list means that nothing is bound any
   * more.
   */
  readonly onChange: (bound: readonly MorphBinding[]) => void;
}

/** The expressions that move one shape, and how far. */
export function ShapeBindingEditor({ shape, bound, onChange }: ShapeBindingEditorProps) {
  // Serves both the picker, which disables these names, and the try slider.
  const sources = bound.map(morphBindingSource);
  // Worked out from the name alone, whatever is bound; the note that uses it shows only while the
  // list is empty.
  const match = expressionByName(shape);
  return (
    <InspectorSection title={shape} keys="blendshapes">
      {bound.map((binding, index) => {
        const source = morphBindingSource(binding);
        // The source is the row's key, so a source may stand in the list only once. Edits go by
        // index and use `with` and `toSpliced`, which copy the array and leave the readonly
        // `bound` as it was.
        return (
          <FieldRow
            key={source}
            label={source}
            name={`Amount for ${source}`}
            hint={
              index === 0
                ? 'How far this expression pushes the shape. Above 1 exaggerates it.'
                : undefined
            }
          >
            <ExactNumberField
              min={0}
              max={10}
              step={0.1}
              value={morphBindingWeight(binding)}
              onChange={(weight) => onChange(bound.with(index, makeMorphBinding(source, weight)))}
            />
            <IconButton
              label={`Remove ${source}`}
              onClick={() => onChange(bound.toSpliced(index, 1))}
            >
              <RemoveIcon />
            </IconButton>
          </FieldRow>
        );
      })}
      <FieldRow
        label="Add an expression"
        name={`Add an expression to ${shape}`}
        hint={bound.length > 1 ? 'With several, the strongest one wins each frame.' : undefined}
      >
        <Select
          value={undefined}
          placeholder="Choose one…"
          options={blendshapeNames.map((name) => {
            // A bound name stays in the list but can't be chosen again, as a second copy would
            // give two rows the same key.
            const isAdded = sources.includes(name);
            // A chosen name is appended as a bare string without a weight. Spreading `false` adds
            // nothing, so free options carry neither `disabled` nor `note`.
            return {
              value: name,
              label: name,
              ...(isAdded && { disabled: true, note: 'already added' }),
            };
          })}
          onChange={(source) => onChange([...bound, source])}
        />
      </FieldRow>
      {bound.length === 0 && match && (
        <NoteText>
          Nothing is bound, but the name matches the <code>{match}</code> expression, so the runtime
          drives it anyway. Add it above only to change how far it goes.
        </NoteText>
      )}
      <TryShape shape={shape} sources={sources} />
    </InspectorSection>
  );
}
