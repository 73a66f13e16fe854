/*
 * Holds the state of the try-on aligner and lays out its panel beside the scene. The chosen key
 * looks up a target spec, which supplies the hints, labels, export name and reference shape, and
 * `useAssetFitting` keeps the asset, calibration and status for that target. Scene edits return
 * through `recalibrate`; the reflection values live here and join the calibration only at export.
 */
import { useState } from 'react';
import type { GizmoMode } from '../scene/viewport/viewportStore';
import { FileButton } from '../ui/controls/FileButton';
import { SectionLabel } from '../ui/modal/SectionLabel';
import { useAssetFitting } from './asset/useAssetFitting';
import type { OccluderProfile } from './meshes/footMeshes';
import { CalibrationBox } from './panel/CalibrationBox';
import { Banner, FittingTool, Hint, Status } from './panel/FittingPanel';
import { gizmoModes } from './panel/gizmoModes';
import { ChoiceRow, PushButton } from './panel/PushButton';
import { ReflectionBox } from './panel/ReflectionBox';
import type { CalibrationJson, ReflectionValues } from './record/calibrationJson';
import { exportCalibration } from './record/exportCalibration';
import { type GhostView, TryOnAlignScene } from './TryOnAlignScene';
import { TRY_ON_TARGETS, type TryOnTargetSpec } from './tryOnTargets';

/**
 * Built from the target table, so a target added there appears among the choices without a change
 * here.
 */
const targetChoices = Object.values(TRY_ON_TARGETS).map(({ key, label }) => ({
  value: key,
  label,
}));

/**
 * Offered only for targets that can build an occluder.
 */
const ghostViews: readonly { value: GhostView; label: string }[] = [
  { value: 'occluder', label: 'Occluder' },
  { value: 'foot', label: 'Shoe volume' },
  { value: 'both', label: 'Both' },
];

const profiles: readonly { value: OccluderProfile; label: string }[] = [
  { value: 'legcolumn', label: 'Kelvra' },
  { value: 'standard', label: 'Standard' },
  { value: 'dense', label: 'Dense' },
];

/**
 * The starting values, which are exported as they are if the sliders are never touched.
 */
const defaultReflection: ReflectionValues = { matcapStrength: 1, envReflect: 0, iblIntensity: 1 };

interface TryOnAlignerProps {
  readonly initialTarget?: TryOnTargetSpec['key'];
}

/** Fits a shoe or a watch onto the tracked foot or wrist, and writes the file that seats it there. */
export function TryOnAligner({ initialTarget = 'foot' }: TryOnAlignerProps) {
  // `initialTarget` counts on the first render only; a later change of the prop does not switch
  // the target.
  const [targetKey, setTargetKey] = useState(initialTarget);
  const target = TRY_ON_TARGETS[targetKey];
  const fitting = useAssetFitting(target);
  const { asset, calibration } = fitting;
  const [mode, setMode] = useState<GizmoMode>('translate');
  // Side, ghost view, profile, gizmo mode and reflection are not reset when the target changes. A
  // ghost view chosen for the foot thus stays stored while the wrist is shown, where the scene
  // falls back to the reference shape, and applies again on return.
  const [mirror, setMirror] = useState(false);
  const [ghostView, setGhostView] = useState<GhostView>('occluder');
  const [profile, setProfile] = useState<OccluderProfile>('dense');
  const [reflection, setReflection] = useState(defaultReflection);

  // The order is fixed: the right label comes first, matching `mirror` being false. Swapping them
  // would name the wrong side in the banner and on the button.
  const [right, left] = target.mirrorLabels;
  // Spreading the record first puts `reflection` last in the file, and lets the current values
  // replace any that the record already carries.
  const exportWith = (record: CalibrationJson, assetName: string) =>
    exportCalibration({ ...record, reflection }, target.exportName(assetName));
  const scene = (
    <TryOnAlignScene
      target={target}
      asset={asset}
      mode={mode}
      mirror={mirror}
      ghostView={ghostView}
      profile={profile}
      onChange={fitting.recalibrate}
    />
  );
  // The banner names the side being aligned, while the button below it names the other one, to
  // which it switches. The export box appears only once there is both an asset and a calibration.
  return (
    <FittingTool title="AR Try-On Aligner" view={scene}>
      <ChoiceRow label="Target" value={targetKey} choices={targetChoices} onChange={setTargetKey} />
      <Hint>{target.frameHint}</Hint>
      <FileButton accept=".glb,.gltf" onChoose={fitting.load}>
        Load {target.assetLabel}…
      </FileButton>
      <ChoiceRow label="Gizmo" value={mode} choices={gizmoModes} onChange={setMode} />
      <Banner>Aligning: {(mirror ? left : right).toUpperCase()}</Banner>
      <PushButton pressed={mirror} onClick={() => setMirror(!mirror)}>
        Switch to {mirror ? right : left}
      </PushButton>
      {target.buildOccluder && (
        <>
          <SectionLabel>Show</SectionLabel>
          <ChoiceRow label="Show" value={ghostView} choices={ghostViews} onChange={setGhostView} />
          <SectionLabel>Occluder profile</SectionLabel>
          <ChoiceRow
            label="Occluder profile"
            value={profile}
            choices={profiles}
            onChange={setProfile}
          />
        </>
      )}
      <PushButton disabled={!asset} onClick={fitting.reset}>
        Reset transform
      </PushButton>
      <Status>{fitting.status}</Status>
      <ReflectionBox values={reflection} onChange={setReflection} />
      {asset && calibration && (
        <CalibrationBox
          calibration={calibration}
          frame={target.key}
          onExport={() => exportWith(calibration, asset.name)}
        />
      )}
    </FittingTool>
  );
}
