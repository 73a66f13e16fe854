/*
 * Edits what can cover a 3D object, with different switches for a face and a hand. Most of it is
 * stored in the object's own entry, but the occluder's shape and debug overlay live in the
 * manifest's metadata and so are shared by all objects. Each change is a patch merged at one
 * pointer, which leaves the neighbouring keys alone.
 */
import { asObject, booleanOr, type JsonObject } from '../../base/json';
import { joinPointer, mergeAtPointer } from '../../document/manifest/pointer';
import { InspectorSegments } from '../fields/InspectorSegments';
import { SwitchRow } from '../fields/SwitchRow';
import type { InspectorContext } from '../inspectorContext';
import { BuiltInNote } from '../pieces/BuiltInNote';
import { FieldRow } from '../pieces/FieldRow';
import { InspectorSection } from '../pieces/InspectorSection';
import type { ModelProps } from './modelProps';

/** What can hide the object. */
export function VisibilitySection(props: ModelProps & { readonly isOnHand: boolean }) {
  const { ctx, pointer, entry, isOnHand } = props;
  // Only fills in the wording; the switch keeps one fixed `name` for both parts.
  const part = isOnHand ? 'hand' : 'face';
  // With nothing stored, an object on a face counts as hidden and one on a hand doesn't. A stored
  // boolean wins in either case.
  const isHidden = booleanOr(entry.faceOcclusion, !isOnHand);
  // The occluder fields appear only on a face and only while hiding is on, since they mean nothing
  // otherwise. The shadow switch belongs to the hand and is merged one level deeper, into
  // `handAnchor`, so the other hand settings stay.
  return (
    <InspectorSection title="When it can be seen" keys="faceOcclusion · handAnchor">
      <SwitchRow
        label={`Hidden by the ${part}`}
        name="Hidden by the head or hand"
        hint={
          isOnHand ? 'The hand’s depth proxy can cover it.' : 'Goes behind the head when you turn.'
        }
        checked={isHidden}
        onChange={(faceOcclusion) =>
          ctx.edit((now) => mergeAtPointer(now, pointer, { faceOcclusion }))
        }
      />
      {!isOnHand && isHidden && <OccluderFields ctx={ctx} />}
      {isOnHand && (
        <SwitchRow
          label="Shadow on the hand"
          name="Contact shadow"
          checked={asObject(entry.handAnchor).contactShadow === true}
          onChange={(contactShadow) =>
            ctx.edit((now) =>
              mergeAtPointer(now, joinPointer(pointer, 'handAnchor'), { contactShadow }),
            )
          }
        />
      )}
      <BuiltInNote>
        {`This object hides on its own the moment the ${part} is lost, and comes back when the ${part} does. Nothing to set.`}
      </BuiltInNote>
    </InspectorSection>
  );
}

/**
 * These values are written to `depthMaskMeshType` as they stand.
 */
const occluderShapes = [
  { value: 'head', label: 'Head' },
  { value: 'face', label: 'Face' },
];

/** The whole filter has one occluder. */
function OccluderFields({ ctx: { manifest, edit } }: { readonly ctx: InspectorContext }) {
  // Read from the whole manifest and not from an entry, so the fields show the same values
  // whichever object is selected.
  const { depthMaskMeshType, depthMaskDebug } = asObject(manifest.metadata);
  // Writes to `/metadata`, so a change made under one object holds for the others too.
  const change = (patch: JsonObject) => edit((now) => mergeAtPointer(now, '/metadata', patch));
  // Anything stored other than `face`, including nothing at all, shows as `head`, and showing it
  // writes nothing. Likewise the overlay counts as on only for an exact `true`.
  return (
    <>
      <FieldRow
        label="Occluder shape"
        hint="Applies to the whole filter (one head occluder for all face models). Head: stable average skull. Face: front surface only."
      >
        <InspectorSegments
          value={depthMaskMeshType === 'face' ? 'face' : 'head'}
          items={occluderShapes}
          onChange={(shape) => change({ depthMaskMeshType: shape })}
        />
      </FieldRow>
      <SwitchRow
        label="Show occluder (debug)"
        name="Show occluder debug overlay"
        hint="Draws the occluder in translucent blue so you can check it hugs the face. Turn off before exporting."
        checked={depthMaskDebug === true}
        onChange={(isShown) => change({ depthMaskDebug: isShown })}
      />
    </>
  );
}
