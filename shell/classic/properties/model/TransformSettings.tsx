/*
 * Edits where a model sits, in two ways that differ in when they take effect. Position, rotation,
 * scale and the presets go to the asset through setTransform or takePlace and wait there until
 * applyTransform writes them to the manifest. The head occluder and the eye gaze skip that step
 * and edit the model's manifest entry at once through editModel. A warning is shown as long as the
 * waiting transform differs from the manifest.
 */
import { useState } from 'react';
import { asObject, finiteOr, type JsonObject, stringOr, type Vec3 } from '../../../../base/json';
import {
  countFrom,
  readModelTransform,
  setModelEyeGaze,
  setModelFaceOcclusion,
} from '../../../../document/manifest/modelEntries';
import { merge } from '../../../../document/manifest/pointer';
import type { ProjectAsset } from '../../../../document/projectRecord';
import { useProjectStore } from '../../../../document/store/projectStore';
import { modelPlacementPresets } from '../../../../scene/models/placementPresets';
import { Button } from '../../../../ui/controls/Button';
import { Checkbox } from '../../../../ui/controls/Checkbox';
import { Field } from '../../../../ui/controls/Field';
import { NumberInput } from '../../../../ui/controls/NumberInput';
import { TextInput } from '../../../../ui/controls/TextInput';
import styles from '../section.module.css';
import { useModelEntry } from './modelEntry';
import { applyTransform, editModel, setTransform, takePlace, transformOf } from './modelSettings';

interface ModelProps {
  readonly asset: ProjectAsset;
}

/**
 * The last preset is the reset, so the order of the preset list matters here. It gets its own wide
 * button and counts from the nose, while the others count from the canonical origin.
 */
const places = modelPlacementPresets.slice(0, -1);
const reset = modelPlacementPresets.at(-1)!;
/**
 * Keeps the scale inputs above zero, since a scale of zero would flatten the model to nothing.
 */
const smallestScale = 0.000001;

/** Where the model sits on the head, and how it stands to it. */
export function TransformSettings({ asset }: ModelProps) {
  const manifest = useProjectStore(({ project }) => project?.manifest);
  const { position, rotation, scale, faceAnchor } = transformOf(asset, manifest);
  // Kept in this component only and not derived from the scale. With a stored scale of [1, 2, 1]
  // the uniform input shows 1, and entering 3 there sets [3, 3, 3].
  const [isUniform, setUniform] = useState(true);
  const applied = manifest && readModelTransform(manifest, asset);
  // The comparison is by text, so both objects need their members in the same order: position,
  // rotation, scale. A model without a stored transform gives undefined and therefore counts as
  // pending. An anchor is compared separately, by identity: getting the very same manifest back
  // from countFrom means that the anchor would change nothing.
  const isPending =
    JSON.stringify(applied) !== JSON.stringify({ position, rotation, scale }) ||
    (faceAnchor && manifest && countFrom(manifest, asset, faceAnchor) !== manifest);

  return (
    <div className={styles.stack}>
      <div className={styles.pair}>
        {places.map((preset) => (
          <Button
            key={preset.name}
            title={preset.description}
            onClick={() => takePlace(asset, preset, 'canonical')}
          >
            {preset.name}
          </Button>
        ))}
      </div>
      <Button
        className={styles.wide}
        title={reset.description}
        onClick={() => takePlace(asset, reset, 'nose')}
      >
        {reset.name}
      </Button>
      <Axes
        label="Position (cm)"
        value={position}
        onChange={(next) => setTransform(asset, { position: next })}
      />
      <Axes
        label="Rotation (°)"
        value={rotation}
        onChange={(next) => setTransform(asset, { rotation: next })}
      />
      <div className={styles.row}>
        <span className={styles.caption}>Scale</span>
        <Checkbox label="Uniform" checked={isUniform} onChange={setUniform} />
      </div>
      {isUniform ? (
        <NumberInput
          aria-label="Scale"
          className={styles.wide}
          value={scale[0]}
          step={0.01}
          min={smallestScale}
          onChange={(size) => setTransform(asset, { scale: [size, size, size] })}
        />
      ) : (
        <Axes
          name="Scale"
          value={scale}
          step={0.01}
          min={smallestScale}
          onChange={(next) => setTransform(asset, { scale: next })}
        />
      )}
      <HeadOccluder asset={asset} />
      <EyeGaze asset={asset} />
      {isPending && (
        <p className={styles.warning}>
          Position, rotation and scale are not in the filter yet. The 3D view follows once they are
          saved to the manifest.
        </p>
      )}
      <Button variant="primary" className={styles.wide} onClick={() => applyTransform(asset)}>
        Save to Manifest
      </Button>
    </div>
  );
}

/**
 * Give either a label, which is shown and also names the inputs, or a name alone, which is only
 * read out. Scale uses the name, because its caption already stands beside the checkbox.
 */
interface AxesProps {
  readonly label?: string;
  readonly name?: string;
  readonly value: Vec3;
  readonly step?: number;
  readonly min?: number;
  readonly onChange: (value: Vec3) => void;
}

/**
 * Edits a vector one axis at a time. The remaining props, step and min, go unchanged to each
 * input. A change is made on a copy by with(), so the vector that came in, which may belong to the
 * store, is never mutated: 5 entered for Y turns [0, 10, 0] into [0, 5, 0].
 */
function Axes({ label, name = label, value, onChange, ...limits }: AxesProps) {
  return (
    <>
      {label && <span className={styles.caption}>{label}</span>}
      <div className={styles.triple}>
        {['X', 'Y', 'Z'].map((axis, index) => (
          <NumberInput
            key={axis}
            {...limits}
            aria-label={`${name} ${axis}`}
            placeholder={axis}
            value={value[index]!}
            onChange={(next) => onChange(value.with(index, next) as unknown as Vec3)}
          />
        ))}
      </div>
    </>
  );
}

function HeadOccluder({ asset }: ModelProps) {
  // On unless the entry says false, so a model without an entry or without this member shows as
  // on.
  const isOn = useModelEntry(asset)?.faceOcclusion !== false;
  return (
    <Field label="Head occluder">
      <Checkbox
        label={isOn ? 'On' : 'Off (always in front)'}
        checked={isOn}
        onChange={(occludes) =>
          editModel(asset, (manifest) => setModelFaceOcclusion(manifest, asset, occludes))
        }
      />
    </Field>
  );
}

/**
 * The starting point when the entry has no gaze settings yet. Ticking the checkbox then stores
 * enabled as true along with yawGain -0.35 and pitchGain 0.25.
 */
const newGaze = { enabled: false, yawGain: -0.35, pitchGain: 0.25 };

const gains = [
  { member: 'yawGain', label: 'Horizontal gain' },
  { member: 'pitchGain', label: 'Vertical gain' },
] as const;

/**
 * A cleared bone field is sent as undefined, and the input then falls back to its "(auto)"
 * placeholder.
 */
const bones = [
  { member: 'boneL', label: 'Left eye bone' },
  { member: 'boneR', label: 'Right eye bone' },
] as const;

function EyeGaze({ asset }: ModelProps) {
  // A missing or malformed setting is treated as an empty object, which the change handler below
  // takes as not set up yet.
  const gaze = asObject(useModelEntry(asset)?.eyeGaze);
  const isOn = gaze.enabled === true;
  // Once the gaze has any member, patches go on top of what is stored and the defaults are no
  // longer mixed in. A gain missing from it is then only displayed with its default, and is stored
  // when someone edits it.
  const change = (patch: JsonObject) =>
    editModel(asset, (manifest) =>
      setModelEyeGaze(manifest, asset, merge(Object.keys(gaze).length > 0 ? gaze : newGaze, patch)),
    );
  return (
    <>
      <Field label="Eye gaze (pupil tracking)">
        <Checkbox
          label={isOn ? 'On' : 'Off'}
          checked={isOn}
          onChange={(enabled) => change({ enabled })}
        />
      </Field>
      {isOn && (
        <>
          {gains.map(({ member, label }) => (
            <Field key={member} label={label}>
              <NumberInput
                step={0.05}
                value={finiteOr(gaze[member], newGaze[member])}
                onChange={(gain) => change({ [member]: gain })}
              />
            </Field>
          ))}
          <p className={styles.note}>
            Negative gain flips direction. Eye bones auto-detect by name; set overrides below only
            if pupils don't move.
          </p>
          {bones.map(({ member, label }) => (
            <Field key={member} label={label}>
              <TextInput
                placeholder="(auto)"
                value={stringOr(gaze[member])}
                onChange={(event) => change({ [member]: event.target.value || undefined })}
              />
            </Field>
          ))}
        </>
      )}
    </>
  );
}
