/*
 * Shows one text layer, found by the row's pointer, as a section for where its words come from and
 * one for how they look. Both sections share the same props and do the editing; the panel itself
 * changes the document only through the delete button, which hands the whole row to
 * removeLayerRow.
 */
import { asObject } from '../../base/json';
import type { TextLayer } from '../../document/filterManifest';
import { getAtPointer } from '../../document/manifest/pointer';
import { removeLayerRow } from '../../layers/removeLayerRow';
import { Button } from '../../ui/controls/Button';
import type { EditorProps } from '../inspectorContext';
import { InspectorBody } from '../pieces/InspectorBody';
import { InspectorHeader } from '../pieces/InspectorHeader';
import { PlannedList } from '../pieces/PlannedList';
import { TextLookSection } from '../text/TextLookSection';
import { TextSourceSection } from '../text/TextSourceSection';
import type { TextProps } from '../text/textProps';

/**
 * Fixed explanatory text for the list of things that cannot be set here; no control is bound to
 * these entries.
 */
const plans = [
  {
    title: 'A pattern around the value',
    detail:
      'The value takes the place of the whole line, so there is no “Score: ” to put before it. Two texts side by side do it: one with fixed words, one with the value.',
  },
  {
    title: 'Alignment and outline',
    detail: 'The renderer draws from the placement point in one colour. Neither is a manifest key.',
  },
];

/** Words over the frame. */
export function TextLayerInspector({ row, ctx }: EditorProps) {
  const pointer = row.source.path;
  // The cast gives the sections a typed layer but verifies no field, so a hand-written manifest
  // can still hold values of other types.
  const layer = asObject(getAtPointer(ctx.manifest, pointer)) as TextLayer;
  const props: TextProps = { layer, pointer, ctx };
  return (
    <InspectorBody>
      <InspectorHeader title={row.title} detail="Text over the whole frame" />
      <TextSourceSection {...props} />
      <TextLookSection {...props} />
      <PlannedList title="More on this text" items={plans} />
      <div>
        <Button variant="destructive" onClick={() => removeLayerRow(row)}>
          Delete this text
        </Button>
      </div>
    </InspectorBody>
  );
}
