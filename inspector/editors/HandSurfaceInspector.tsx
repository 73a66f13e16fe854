/*
 * Edits the artwork laid over tracked hands, all of it stored in the one object at surfacePointer.
 * HandSurfaceInspector reads that object and hands its sections the same manifest, surface and
 * change callback; a control then reads one field with a fallback and sends a patch with that
 * field. Fallbacks are only shown, and nothing is written until a control is changed. The pointer
 * is fixed instead of coming from the row, because a row can also stand for a surface that is
 * switched on by a flag and has no settings object yet.
 */
import { asObject, booleanOr, finiteOr, ownMember, stringOr } from '../../base/json';
import { fileBaseName } from '../../base/paths';
import type { FilterManifest } from '../../document/filterManifest';
import { assetFileName, assetKeysOfType } from '../../document/manifest/assetKeys';
import { getAtPointer, mergeAtPointer } from '../../document/manifest/pointer';
import { resolveAssetKey } from '../../document/manifest/projectFiles';
import { HexColourInput } from '../fields/HexColourInput';
import { SelectRow } from '../fields/SelectRow';
import { SliderRow } from '../fields/SliderRow';
import { SwitchRow } from '../fields/SwitchRow';
import type { EditorProps } from '../inspectorContext';
import { FieldRow } from '../pieces/FieldRow';
import { InspectorBody } from '../pieces/InspectorBody';
import { InspectorHeader } from '../pieces/InspectorHeader';
import { InspectorSection } from '../pieces/InspectorSection';
import { NoteText } from '../pieces/NoteText';
import { PlannedList } from '../pieces/PlannedList';

/**
 * surface is loose JSON, so the sections pass each field through finiteOr, booleanOr or stringOr
 * before a control gets it.
 */
interface SurfaceProps {
  readonly manifest: FilterManifest;
  readonly surface: ReturnType<typeof asObject>;
  readonly change: (patch: object) => void;
}

/**
 * Used to read, to write, and to tell by comparison with the row's path whether the package has a
 * settings block at all.
 */
const surfacePointer = '/metadata/handSurface';

/**
 * 'normal' has to stay in this list, since ArtworkSection falls back to it when no blend mode is
 * stored.
 */
const HAND_BLEND_MODES = [
  { value: 'normal', label: 'Normal — sits on top' },
  { value: 'multiply', label: 'Multiply — keeps the skin’s own light', note: 'ink, henna' },
  { value: 'material', label: 'Material — treats it like a glove' },
] as const;

const plans = [
  {
    title: 'Covering part of the hand',
    detail:
      'The surface is the whole canonical hand layout — there is no palm-only or back-of-hand mode. Draw the artwork with the rest transparent and it comes to the same thing.',
  },
  {
    title: 'Screen, Add and the other blends',
    detail:
      'The engine parses three: normal, multiply and material. Anything else falls through to normal without saying so, which is why they are not listed.',
  },
];

/** The artwork that is drawn on tracked hands. */
export function HandSurfaceInspector({ row, ctx }: EditorProps) {
  const surface = asObject(getAtPointer(ctx.manifest, surfacePointer));
  // The target may not exist before the first change. The patch holds one field only, so the
  // settings that the user hasn't touched stay absent and keep their built-in defaults, as the
  // note below promises.
  const change = (patch: object) => ctx.edit((now) => mergeAtPointer(now, surfacePointer, patch));
  const props: SurfaceProps = { manifest: ctx.manifest, surface, change };
  // The fallbacks stand for what an absent field means, so they have to agree with the built-in
  // defaults. They aren't all neutral: an empty block shows a spread of 1.06x and a steadiness of
  // 0.32, with the left hand mirrored but the artwork not flipped.
  return (
    <InspectorBody>
      <InspectorHeader
        title={row.title}
        detail={fileBaseName(stringOr(surface.textureFile)) || 'tint only — no artwork'}
      />
      {row.source.path !== surfacePointer && (
        <NoteText>
          This package turns the hand surface on with a flag and carries no settings block. The
          first change here writes one; everything else keeps its built-in default.
        </NoteText>
      )}
      <ArtworkSection {...props} />
      <InspectorSection title="How it sits" keys="scale · smoothing · flipUvY · mirrorLeftHand">
        <SliderRow
          label="Spread"
          name="Surface scale"
          hint="How wide the surface is laid across the hand. 1 is the tracked width."
          min={0.75}
          max={1.8}
          value={finiteOr(surface.scale, 1.06)}
          format={(scale) => `${scale.toFixed(2)}x`}
          onChange={(scale) => change({ scale })}
        />
        <SliderRow
          label="Steadiness"
          name="Smoothing"
          hint="How much of the last frame is kept. Higher is calmer and later."
          max={0.85}
          value={finiteOr(surface.smoothing, 0.32)}
          onChange={(smoothing) => change({ smoothing })}
        />
        <SwitchRow
          label="Flip the artwork"
          name="Flip vertically"
          hint="Turn this on if your artwork comes out upside down."
          checked={booleanOr(surface.flipUvY, false)}
          onChange={(flipUvY) => change({ flipUvY })}
        />
        <SwitchRow
          label="Mirror the left hand"
          name="Mirror on the left hand"
          hint="Artwork drawn for a right hand reads correctly on a left one."
          checked={booleanOr(surface.mirrorLeftHand, true)}
          onChange={(mirrorLeftHand) => change({ mirrorLeftHand })}
        />
      </InspectorSection>
      <EdgeSection {...props} />
      <PlannedList
        title="More on this surface"
        items={plans}
        why="Both need a translation the SDK does not have yet."
      />
    </InspectorBody>
  );
}

/**
 * The manifest stores a file while the select works with asset keys, so the choice is translated
 * both ways: resolveAssetKey turns the stored text into a key, and fileOf turns a picked key into
 * a file. Without any images only the select is off; opacity, blend and tint stay usable, because
 * the surface can be drawn as a plain tint.
 */
function ArtworkSection({ manifest, surface, change }: SurfaceProps) {
  const keys = assetKeysOfType(manifest, 'image', 'texture');
  // Gives the file of an asset. If there is none, onChange stores the key itself: for { palm: {
  // file: 'img/palm.png' } } picking 'palm' stores 'img/palm.png', and for an entry without a file
  // it stores 'palm'.
  const fileOf = (key: string) => stringOr(ownMember(ownMember(manifest.assets, key), 'file'));
  // The stored text can be a file or, through the fallback in onChange, a key, so it is resolved
  // and not simply compared with the files.
  const chosen = resolveAssetKey(manifest, stringOr(surface.textureFile));
  return (
    <InspectorSection title="What goes on the hand" keys="handSurface.textureFile">
      <SelectRow
        label="Artwork"
        name="Hand artwork"
        hint={
          keys.length === 0
            ? 'Import a PNG in Files. Without one the surface draws the tint colour alone.'
            : 'Drawn across the whole hand, in the canonical hand layout.'
        }
        value={chosen}
        placeholder={keys.length > 0 ? 'Choose artwork' : 'No images imported'}
        disabled={keys.length === 0}
        options={keys.map((key) => ({ value: key, label: assetFileName(manifest, key) }))}
        onChange={(key) => change({ textureFile: fileOf(key) || key })}
      />
      <SliderRow
        label="Opacity"
        max={1}
        value={finiteOr(surface.opacity, 1)}
        onChange={(opacity) => change({ opacity })}
      />
      <SelectRow
        label="Blend"
        value={stringOr(surface.blendMode, 'normal')}
        options={HAND_BLEND_MODES}
        onChange={(blendMode) => change({ blendMode })}
      />
      <FieldRow
        label="Tint"
        name="Tint colour"
        hint="Multiplied over the artwork. White leaves it alone."
      >
        <HexColourInput
          value={stringOr(surface.tintColor, '#ffffff')}
          onCommit={(tintColor) => change({ tintColor })}
        />
      </FieldRow>
      <SwitchRow
        label="Tint as a mask"
        hint="Treats the tint as a stencil rather than a multiply."
        checked={booleanOr(surface.tintAsMask, false)}
        onChange={(tintAsMask) => change({ tintAsMask })}
      />
    </InspectorSection>
  );
}

/**
 * The threshold and feather matter only while clipping is on, so their rows come and go with the
 * switch. Turning it off sends the flag alone and doesn't reset them. The feather starts at 0.001,
 * not 0, so the slider can't produce a fade of no width, and its three decimals make a single step
 * visible.
 */
function EdgeSection({ surface, change }: SurfaceProps) {
  // An absent flag counts as off here, whereas an absent surfaceOcclusion below counts as on, so
  // the two fallbacks can't be shared.
  const isClipped = booleanOr(surface.clipToSegmentation, false);
  return (
    <InspectorSection title="Edges and depth" keys="clipToSegmentation · surfaceOcclusion">
      <SwitchRow
        label="Trim to the hand"
        hint="Clips to the live person cut-out, so nothing spills past the edge."
        checked={isClipped}
        onChange={(clipToSegmentation) => change({ clipToSegmentation })}
      />
      {isClipped && (
        <>
          <SliderRow
            label="Where to cut"
            name="Clip threshold"
            hint="The confidence the cut-out has to reach before the surface draws."
            max={1}
            value={finiteOr(surface.clipThreshold, 0.45)}
            onChange={(clipThreshold) => change({ clipThreshold })}
          />
          <SliderRow
            label="How soft"
            name="Clip feather"
            hint="The fade either side of that cut."
            min={0.001}
            max={0.5}
            step={0.001}
            format={(width) => width.toFixed(3)}
            value={finiteOr(surface.clipFeather, 0.28)}
            onChange={(clipFeather) => change({ clipFeather })}
          />
        </>
      )}
      <SwitchRow
        label="Hides what’s behind"
        name="Write depth"
        hint="Writes the surface to depth, so a ring or a bracelet can go behind the hand."
        checked={booleanOr(surface.surfaceOcclusion, true)}
        onChange={(surfaceOcclusion) => change({ surfaceOcclusion })}
      />
    </InspectorSection>
  );
}
