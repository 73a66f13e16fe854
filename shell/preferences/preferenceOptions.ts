import { targetAspectLabels } from '../../engine/previewSource';

/** The shapes at which the preview can render. */
export const targetAspectOptions = [
  { value: 'source', label: targetAspectLabels.source, note: 'whatever the camera gives' },
  { value: '9:16', label: targetAspectLabels['9:16'], note: '9:16' },
  { value: '16:9', label: targetAspectLabels['16:9'], note: '16:9' },
  { value: '1:1', label: targetAspectLabels['1:1'], note: '1:1' },
  { value: '4:5', label: targetAspectLabels['4:5'], note: '4:5' },
] as const;

/** The models that the preview can track faces with. */
export const faceModelOptions = [
  { value: 'lite', label: 'Fast', note: '192px · about a third of the work' },
  { value: 'full', label: 'Accurate', note: '256px · matches the phone SDKs' },
] as const;
