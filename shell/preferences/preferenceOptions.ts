/** The shapes at which the preview can render. */
export const targetAspectOptions = [
  { value: 'source', label: 'Source', note: 'whatever the camera gives' },
  { value: '9:16', label: 'Phone portrait', note: '9:16' },
  { value: '16:9', label: 'Landscape', note: '16:9' },
  { value: '1:1', label: 'Square', note: '1:1' },
  { value: '4:5', label: 'Feed crop', note: '4:5' },
] as const;

/** The models that the preview can track faces with. */
export const faceModelOptions = [
  { value: 'lite', label: 'Fast', note: '192px · about a third of the work' },
  { value: 'full', label: 'Accurate', note: '256px · matches the phone SDKs' },
] as const;
