import { invalidate } from '@react-three/fiber';
import { useCallback, useLayoutEffect, useRef, useState } from 'react';
import type { Group, Object3D } from 'three';
import { applyCalibration, type CalibrationJson } from '../record/calibrationJson';
import { loadAsset } from './loadAsset';
import { fitToLength, resetPlacement } from './placeAsset';

/** What an asset is fitted onto. */
export interface FittingTarget {
  readonly prompt: string;
  /** What the asset's longest side is first scaled to, in metres. */
  readonly firstLength: () => number;
  readonly calFromObject: (object: Object3D, assetName: string) => CalibrationJson;
  readonly loadedStatus: (assetName: string) => string;
}

export interface FittedAsset {
  readonly name: string;
  /** Stands directly in the scene; the author moves it, and never what it holds. */
  readonly group: Group;
}

/** The loaded asset with its calibration. Another target begins without either. */
export function useAssetFitting(target: FittingTarget) {
  const [asset, setAsset] = useState<FittedAsset | null>(null);
  const [calibration, setCalibration] = useState<CalibrationJson | null>(null);
  const [status, setStatus] = useState(target.prompt);
  // Reading a file takes time, in which the author may choose another one or another target.
  const latest = useRef<{ readonly target: FittingTarget; readonly asset: FittedAsset | null }>({
    target,
    asset: null,
  });

  const show = useCallback((next: FittedAsset | null) => {
    latest.current = { ...latest.current, asset: next };
    setAsset(next);
  }, []);

  const recalibrate = useCallback(() => {
    const { target, asset } = latest.current;
    setCalibration(asset && target.calFromObject(asset.group, asset.name));
    // The view draws only when told to, and doesn't see what moves by other means than its handles.
    invalidate();
  }, []);

  useLayoutEffect(() => {
    latest.current = { target, asset: null };
    show(null);
    recalibrate();
    setStatus(target.prompt);
  }, [target, show, recalibrate]);

  const load = async (file: File) => {
    const outcome = await readAsset(file);
    if (latest.current.target !== target) return;
    if ('failure' in outcome) return setStatus(outcome.failure);
    fitToLength(outcome.group, target.firstLength());
    show(outcome);
    recalibrate();
    setStatus(target.loadedStatus(outcome.name));
  };

  const reset = () => {
    if (asset) resetPlacement(asset.group);
    recalibrate();
  };

  const loadCalibration = async (file: File) => {
    try {
      const content: unknown = JSON.parse(await file.text());
      const group = latest.current.asset?.group;
      if (!group) return setStatus('Load a shoe GLB first, then load its calibration.');
      if (!applyCalibration(group, content)) {
        return setStatus('Invalid calibration JSON (needs a 16-float "matrix").');
      }
      recalibrate();
      setStatus(`Applied calibration from ${file.name}.`);
    } catch (error) {
      setStatus(`Could not read calibration: ${error}`);
    }
  };

  return { asset, calibration, status, load, loadCalibration, recalibrate, reset };
}

async function readAsset(file: File): Promise<FittedAsset | { readonly failure: string }> {
  let bytes: Uint8Array;
  try {
    bytes = new Uint8Array(await file.arrayBuffer());
  } catch (error) {
    return { failure: `Could not read file: ${error}` };
  }
  try {
    return { name: file.name, group: await loadAsset(bytes) };
  } catch (error) {
    return { failure: `Failed to parse GLB: ${error}` };
  }
}
