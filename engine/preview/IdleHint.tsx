/*
 * Words the hint shown before the preview starts, depending on the chosen source and whether its
 * media is there.
 */
import {
  bundledPreviewSamples,
  type PreviewSourceState,
  previewSourceMediaType,
  usePreviewSource,
} from '../previewSource';
import styles from './EnginePreviewPanel.module.css';

export function IdleHint() {
  // The selector returns a string, so the component renders again just when the text changes.
  return <p className={styles.hint}>{usePreviewSource(idleHint)}</p>;
}

function idleHint({ kind, media }: PreviewSourceState): string {
  const mediaType = previewSourceMediaType(kind);
  // Comes first because a camera has no file name to wait for.
  if (mediaType === 'camera') return 'Start the preview from the Studio top bar.';
  const isSample = kind === 'sample-image' || kind === 'sample-video';
  const name = isSample ? bundledPreviewSamples[kind].name : media?.name;
  if (name) return `Ready: ${name}. Start it from the Studio top bar.`;
  return `Import ${mediaType === 'image' ? 'an image' : 'a video'} from the Studio top bar.`;
}
