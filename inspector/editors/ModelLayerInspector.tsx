/*
 * Shows every asset of type model3d in one panel: a combined packed size, a draw order field per
 * object, and the lighting and reflection sections they share. The sorted list of objects is built
 * once per render and feeds both the totals and the draw order section. Edits go through ctx.edit
 * as functions of the manifest, and the list and its order are derived again from the manifest on
 * the next render.
 */
import { finiteOr, type JsonObject, stringOr } from '../../base/json';
import { fileBaseName } from '../../base/paths';
import { pluralize } from '../../base/pluralize';
import type { FilterManifest } from '../../document/filterManifest';
import { listAssetEntries } from '../../document/manifest/assetKeys';
import { joinPointer, mergeAtPointer } from '../../document/manifest/pointer';
import { formatBytes } from '../../document/packageSize/formatBytes';
import { sizeRowForAsset } from '../../document/packageSize/measurePackage';
import { usePackageSize } from '../../document/store/usePackageSize';
import { ExactNumberField } from '../../ui/controls/ExactNumberField';
import type { EditorProps, InspectorContext } from '../inspectorContext';
import { ReflectionSection } from '../lighting/ReflectionSection';
import { SharedLightingSection } from '../lighting/SharedLightingSection';
import { FieldRow } from '../pieces/FieldRow';
import { InspectorBody } from '../pieces/InspectorBody';
import { InspectorHeader } from '../pieces/InspectorHeader';
import { InspectorSection } from '../pieces/InspectorSection';
import { NoteText } from '../pieces/NoteText';
import { PackedSizeNote } from '../pieces/PackedSizeNote';

/**
 * Pairs of asset key and manifest entry, in draw order. The key is kept beside the entry because
 * size lookups and edits both address an object by it.
 */
type Objects = readonly [key: string, entry: JsonObject][];

/** All 3D objects together: their order, their light and what they mirror. */
export function ModelLayerInspector({ ctx }: Pick<EditorProps, 'ctx'>) {
  const { manifest, assets } = ctx;
  const size = usePackageSize(manifest, assets);
  const objects = listObjects(manifest);
  // An object with no size row counts as 0, so the sum can fall short of the real total. With rows
  // of 300 and 200 bytes and a third object without one, it is 500. At 0 the header still shows
  // the figure, but the packed size note is left out.
  const packed = objects.reduce(
    (sum, [key]) => sum + (sizeRowForAsset(size, manifest, key)?.packedBytes ?? 0),
    0,
  );
  return (
    <InspectorBody>
      <InspectorHeader
        title="3D model layer"
        detail={`${pluralize(objects.length, 'object')} · ${formatBytes(packed)}`}
      />
      <NoteText>
        Everything 3D draws in one fixed stage, between the hand surface and the shaders that run
        over the top. Objects inside it draw in this order — lowest first.
      </NoteText>
      <DrawOrderSection ctx={ctx} objects={objects} />
      <SharedLightingSection ctx={ctx} />
      <ReflectionSection ctx={ctx} />
      {packed > 0 && (
        <PackedSizeNote
          size={`${formatBytes(packed)} packed`}
          note={`Across ${pluralize(objects.length, 'model')}, measured after conversion. The preview meter at the top of the stage shows what they cost to run.`}
        />
      )}
    </InspectorBody>
  );
}

interface DrawOrderSectionProps {
  readonly ctx: InspectorContext;
  readonly objects: Objects;
}

/**
 * Each field writes renderOrder on its own asset and leaves the other objects alone, so two may
 * share a number. The value is rounded before it is stored: 2.6 becomes 3. The list is sorted by
 * this same value, so a row can change place after an edit, and the asset key as React key keeps
 * the field tied to its object when it does.
 */
function DrawOrderSection({ ctx: { edit }, objects }: DrawOrderSectionProps) {
  return (
    <InspectorSection title="Draw order" keys="renderOrder">
      {objects.length === 0 && <NoteText>Nothing 3D in this filter yet.</NoteText>}
      {objects.map(([key, entry]) => (
        <FieldRow
          key={key}
          label={fileBaseName(stringOr(entry.file) || key)}
          name={`Draw order for ${key}`}
        >
          <ExactNumberField
            step={1}
            value={orderOf(entry)}
            onChange={(order) =>
              edit((now) =>
                mergeAtPointer(now, joinPointer('/assets', key), {
                  renderOrder: Math.round(order),
                }),
              )
            }
          />
        </FieldRow>
      ))}
    </InspectorSection>
  );
}

/**
 * The one reading of draw order, used for both sorting and display, so an entry without a finite
 * renderOrder sorts as 0 and shows 0.
 */
const orderOf = (entry: JsonObject) => finiteOr(entry.renderOrder, 0);

/** As they are drawn; objects of the same order keep the manifest's. */
function listObjects(manifest: FilterManifest): Objects {
  // The filter returns a new array, so the in-place sort cannot reorder what listAssetEntries gave
  // back. Array sort is stable: orders 1, 0, 0 come out as second, third, first.
  return listAssetEntries(manifest)
    .filter(([, { type }]) => type === 'model3d')
    .sort(([, one], [, other]) => orderOf(one) - orderOf(other));
}
