/*
 * Lists the shapes of a model and lets the user bind them to facial expressions, one by one or by
 * matching names in bulk. Shape names come from the asset, while bindings are read from the
 * manifest entry and written back through `ctx.edit`. Whether the face is read at all is a
 * separate setting in the manifest's metadata, so bindings can exist while it is off. Without
 * shapes, a note takes the place of all the controls, the recorded take included.
 */
import { useMemo, useState } from 'react';
import { pluralize } from '../../base/pluralize';
import { setBlendshapesRequired } from '../../document/manifest/modelEntries';
import { matchArkitBlendshape } from '../../scene/models/morphNames';
import { readMorphBindings } from '../../scene/rig/morphBindings';
import { Button } from '../../ui/controls/Button';
import { SearchField } from '../../ui/controls/SearchField';
import { InspectorList } from '../fields/InspectorList';
import { SwitchRow } from '../fields/SwitchRow';
import type { InspectorContext } from '../inspectorContext';
import { InspectorSection } from '../pieces/InspectorSection';
import { NoteText } from '../pieces/NoteText';
import { PackedSizeNote } from '../pieces/PackedSizeNote';
import { shapeNamesOf } from './modelNames';
import type { ModelProps } from './modelProps';
import { RecordedTakeControls } from './RecordedTakeControls';
import { ShapeBindingEditor } from './ShapeBindingEditor';
import { bindShapes, boundTo, shapeBindingSummary } from './shapeBindings';

/** Which expressions move the model's shapes. */
export function BlendshapeBindings(props: ModelProps) {
  // The error is shown only when the list is empty; with at least one shape, the controls appear
  // whatever `error` holds.
  const { value: shapes, error } = shapeNamesOf(props.asset);
  if (shapes.length > 0) {
    return (
      <>
        <FaceReadingSection ctx={props.ctx} />
        <ShapesSection {...props} shapes={shapes} />
      </>
    );
  }
  return (
    <InspectorSection title="Shapes" keys="blendshapes">
      <NoteText>
        {error
          ? `This model could not be read, so its shapes could not be listed. ${error}`
          : 'This model declares no shapes. Export it again with shape keys — Blender calls them shape keys, Maya blend shapes — and they will be listed here to bind.'}
      </NoteText>
    </InspectorSection>
  );
}

function FaceReadingSection({ ctx: { manifest, edit } }: { readonly ctx: InspectorContext }) {
  // Only a literal `true` counts, so a filter without metadata, or without this key, shows the
  // switch as off along with the note about resting shapes.
  const isRead = manifest.metadata?.blendshapesRequired === true;
  return (
    <InspectorSection title="Shapes" keys="blendshapes · blendshapesRequired">
      <SwitchRow
        label="Read the face"
        hint="Watches the user's expression so these shapes can follow it."
        checked={isRead}
        onChange={(isOn) => edit((now) => setBlendshapesRequired(now, isOn))}
      />
      <PackedSizeNote
        size="About 2 ms a frame"
        note="Roughly 6% of the frame budget on a mid-range Android. The mesh also has to stay under 22,000 triangles — above that the shapes do not move at all."
      />
      {!isRead && (
        <NoteText>
          Off, every binding below reads zero on device and the model sits in its rest pose — which
          looks exactly like a binding that does not work.
        </NoteText>
      )}
    </InspectorSection>
  );
}

interface ShapesSectionProps extends ModelProps {
  /**
   * The caller renders the section only when there is at least one name here, so an empty result
   * below comes from the filter and not from the model.
   */
  readonly shapes: readonly string[];
}

function ShapesSection({ ctx, pointer, entry, shapes }: ShapesSectionProps) {
  const [filter, setFilter] = useState('');
  // The choice is held by name and can outlive the shape when the asset changes, which is why the
  // editor below first checks that `shapes` still includes it. It checks the full list and not the
  // filtered one, so typing in the filter does not close the editor.
  const [chosen, setChosen] = useState<string>();
  // Typing in the filter or choosing a row renders again without reading the bindings again; a new
  // `entry.blendshapes` value does cause a new reading.
  const bindings = useMemo(() => readMorphBindings(entry.blendshapes), [entry.blendshapes]);
  const isBound = (shape: string) => boundTo(bindings, shape).length > 0;
  // Collects what the bulk button will bind. Shapes that have a binding are passed over, so the
  // button offers nothing for work already done by hand, and names with no match add no pair. Each
  // match is wrapped in a list because a shape can have several bindings. With three shapes, one
  // bound and one of the others matched, a single pair is left.
  const matches = shapes.flatMap((shape) => {
    const match = isBound(shape) ? undefined : matchArkitBlendshape(shape);
    return match ? [[shape, [match]] as const] : [];
  });
  const wanted = filter.trim().toLowerCase();
  // Only the visible rows are narrowed: “ Jaw ” is trimmed and lowercased to “jaw” and finds
  // “jawOpen”, and a blank filter keeps every shape. The counts in the title and the bulk button
  // go by the full list, so that button also binds matches that the filter hides.
  const shown = shapes.filter((shape) => shape.toLowerCase().includes(wanted));
  return (
    <>
      <InspectorSection title={`${shapes.length} shapes · ${shapes.filter(isBound).length} bound`}>
        <SearchField
          label="Filter shapes"
          placeholder="Filter shapes…"
          value={filter}
          onChange={setFilter}
        />
        {matches.length > 0 && (
          <div>
            <Button
              variant="quiet"
              onClick={() =>
                ctx.edit((now) => bindShapes(now, pointer, Object.fromEntries(matches)))
              }
            >
              {`Bind ${pluralize(matches.length, 'match', 'matches')}`}
            </Button>
          </div>
        )}
        {shown.length > 0 ? (
          <InspectorList
            label="Shapes on this object"
            value={chosen}
            onChange={setChosen}
            rows={shown.map((shape) => ({
              value: shape,
              label: shape,
              secondary: shapeBindingSummary(shape, boundTo(bindings, shape)),
            }))}
          />
        ) : (
          <NoteText>No shape matches “{filter.trim()}”.</NoteText>
        )}
      </InspectorSection>
      {chosen !== undefined && shapes.includes(chosen) && (
        <ShapeBindingEditor
          key={chosen}
          shape={chosen}
          bound={boundTo(bindings, chosen)}
          onChange={(bound) => ctx.edit((now) => bindShapes(now, pointer, { [chosen]: bound }))}
        />
      )}
      <RecordedTakeControls />
    </>
  );
}
