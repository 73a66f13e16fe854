import type { CalibrationJson } from './calibrationJson';

/** The asset's own name with another ending; `base` stands in when there is none. */
export function calibrationFileName(assetName: string, base: string): string {
  return `${assetName.replace(/\.[^.]+$/, '') || base}.calibration.json`;
}

export function exportCalibration(calibration: CalibrationJson, fileName: string): void {
  const text = JSON.stringify(calibration, null, 2);
  const link = document.createElement('a');
  link.href = URL.createObjectURL(new Blob([text], { type: 'application/json' }));
  link.download = fileName;
  link.click();
  URL.revokeObjectURL(link.href);
}
