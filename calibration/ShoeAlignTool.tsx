/*
 * Holds the state of the shoe alignment screen and lays out its panel beside the scene.
 * `useAssetFitting` owns the loaded shoe, its calibration and the status text; edits made in the
 * scene go back to it through `recalibrate`, and the panel then shows the new numbers. Gizmo mode,
 * foot side and occluder visibility are kept here and affect only how the scene looks and is
 * handled.
 */
import { useState } from 'react';
import type { GizmoMode } from '../scene/viewport/viewportStore';
import { FileButton } from '../ui/controls/FileButton';
import { type FittingTarget, useAssetFitting } from './asset/useAssetFitting';
import { footReferenceLength } from './meshes/footMeshes';
import { CalibrationBox } from './panel/CalibrationBox';
import { FittingTool, Hint, Status } from './panel/FittingPanel';
import panel from './panel/FittingPanel.module.css';
import { gizmoModes } from './panel/gizmoModes';
import { ChoiceRow, PushButton } from './panel/PushButton';
import { footCalibrationFromObject } from './record/calibrationJson';
import { calibrationFileName, exportCalibration } from './record/exportCalibration';
import { ShoeAlignScene } from './ShoeAlignScene';

/**
 * Kept outside the component so that each render passes the hook the same object. `firstLength` is
 * handed over as a function, not as a measured number.
 */
const shoe: FittingTarget = {
  prompt: 'Load a shoe GLB to begin.',
  firstLength: footReferenceLength,
  calFromObject: footCalibrationFromObject,
  loadedStatus: (name) => `Loaded ${name}. Drag/rotate/scale onto the foot.`,
};

/** Fits a shoe onto the tracked foot, and writes or reads the file that seats it there. */
export function ShoeAlignTool() {
  const fitting = useAssetFitting(shoe);
  const { asset, calibration } = fitting;
  const [mode, setMode] = useState<GizmoMode>('translate');
  // False is the right foot. The flag picks the ghosts and the labels but goes into neither the
  // fitting nor the export, so switching sides leaves the calibration as it is.
  const [mirror, setMirror] = useState(false);
  const [showOccluder, setShowOccluder] = useState(false);

  const scene = (
    <ShoeAlignScene
      asset={asset}
      mode={mode}
      mirror={mirror}
      showOccluder={showOccluder}
      onChange={fitting.recalibrate}
    />
  );
  // Loading a calibration and resetting both act on a loaded shoe, so they stay disabled until
  // there is one. The export box needs the calibration as well, and takes its file name from the
  // shoe's own name.
  return (
    <FittingTool title="Shoe Alignment" view={scene}>
      <Hint>
        The translucent {mirror ? 'LEFT' : 'RIGHT'} shape is the FOOT — a ghost showing exactly
        where and how big the tracked foot is (about 24 cm long, with +Z pointing toward the toe).
        Load your own shoe GLB, then move, rotate and scale it until it sits on the foot as a shoe
        should. Export when it fits, and the shoe seats the same way on the live camera. (The
        occluder toggle also shows the ankle and leg depth mesh.)
      </Hint>
      <FileButton accept=".glb,.gltf" onChoose={fitting.load}>
        Load shoe GLB…
      </FileButton>
      <FileButton
        accept=".json,application/json"
        disabled={!asset}
        className={panel.file}
        onChoose={fitting.loadCalibration}
      >
        Load calibration JSON…
      </FileButton>
      <ChoiceRow label="Gizmo" value={mode} choices={gizmoModes} onChange={setMode} />
      <div className={panel.row}>
        <PushButton pressed={mirror} onClick={() => setMirror(!mirror)}>
          {mirror ? 'Left foot' : 'Right foot'}
        </PushButton>
        <PushButton pressed={showOccluder} onClick={() => setShowOccluder(!showOccluder)}>
          {showOccluder ? 'Occluder ✓' : 'Occluder'}
        </PushButton>
      </div>
      <PushButton disabled={!asset} onClick={fitting.reset}>
        Reset transform
      </PushButton>
      <Status>{fitting.status}</Status>
      {asset && calibration && (
        <CalibrationBox
          calibration={calibration}
          frame="foot"
          onExport={() => exportCalibration(calibration, calibrationFileName(asset.name, 'shoe'))}
        />
      )}
    </FittingTool>
  );
}
