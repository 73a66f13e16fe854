/*
 * Tells the export dialog what its previews are recorded from. A camera is named as the bundled
 * sample video that replaces it, and only the author's own video lends its file name; any other
 * source gives 'model-video.mp4'.
 */
import {
  bundledPreviewSamples,
  previewSourceMediaType,
  usePreviewSource,
} from '../../../engine/previewSource';

const cameraSubstitute = 'sample-video';

/** What the export records its previews from. */
export function useExportPreviewSource() {
  const kind = usePreviewSource((source) => source.kind);
  const media = usePreviewSource((source) => source.media);
  const sample = kind === 'camera' ? cameraSubstitute : kind;
  const isBundled = sample === 'sample-image' || sample === 'sample-video';
  return {
    isPicture: previewSourceMediaType(kind) === 'image',
    name: isBundled ? bundledPreviewSamples[sample].name : (media?.name ?? ''),
    note: kind === 'camera' ? 'bundled for export' : undefined,
    videoFileName: (kind === 'video' && media?.name) || 'model-video.mp4',
  };
}
