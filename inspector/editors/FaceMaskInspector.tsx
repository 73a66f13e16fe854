/*
 * Adds the face mask's tweakable values below the note that ElsewhereNote shows for the layer.
 * They are read from metadata.faceMask on each render, and a change is written back by the value's
 * place in the list.
 */
import { asObject } from '../../base/json';
import { readMaskValues } from '../../shader/contract/maskValues';
import type { EditorProps } from '../inspectorContext';
import { MaskValueControl, setMaskValue } from '../passes/MaskValueControl';
import { InspectorSection } from '../pieces/InspectorSection';
import { NoteText } from '../pieces/NoteText';
import { ElsewhereNote } from './ElsewhereNote';

/** The mask is painted in an editor of its own; what its shader declares is set here. */
export function FaceMaskInspector({ row, ctx }: EditorProps) {
  // The 'shader' mode opens the section even without values, so that its note can be shown; stored
  // values open it in any mode.
  const { shaderMode, values: stored } = asObject(ctx.manifest.metadata?.faceMask);
  // The index in this list is what setMaskValue gets, so sorting or filtering the list before the
  // map would send changes to the wrong value.
  const values = readMaskValues(stored);
  return (
    <ElsewhereNote row={row}>
      {(shaderMode === 'shader' || values.length > 0) && (
        <InspectorSection title="Tweakable values" keys="faceMask.values">
          {values.map((value, place) => (
            <MaskValueControl
              key={place}
              value={value}
              onChange={(next) => ctx.edit((now) => setMaskValue(now, place, next))}
            />
          ))}
          {values.length === 0 && (
            <NoteText>This mask shader declares none. Add them in the shader editor.</NoteText>
          )}
        </InspectorSection>
      )}
    </ElsewhereNote>
  );
}
