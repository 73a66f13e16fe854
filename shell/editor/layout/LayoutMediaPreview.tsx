import type { ProjectAsset } from '../../../document/projectRecord';
import styles from './LayoutMediaPreview.module.css';
import { usePictures } from './usePictures';
import { useSequenceFrame } from './useSequenceFrame';

interface LayoutMediaPreviewProps {
  readonly asset: ProjectAsset | undefined;
  /** The layer names a source, whether it exists or not. */
  readonly hasSource: boolean;
  readonly stretch: boolean;
}

/** The picture or playing sequence of a media layer, filling its box. */
export function LayoutMediaPreview({ asset, hasSource, stretch }: LayoutMediaPreviewProps) {
  const pictures = usePictures(asset);
  const picture = pictures[useSequenceFrame(pictures.length, asset ?? {})];
  if (picture) {
    return (
      <img
        src={picture}
        alt=""
        draggable={false}
        className={styles.picture}
        style={{ objectFit: stretch ? 'fill' : 'contain' }}
      />
    );
  }
  return (
    <span className={styles.missing}>
      {hasSource ? 'Missing media' : 'Choose media in the inspector'}
    </span>
  );
}
