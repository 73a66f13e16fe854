import { useState } from 'react';
import { Splitter } from '../../ui/controls/Splitter';
import type { ArtworkRequest } from './MaskAssetChooser';
import styles from './MaskContents.module.css';
import { MaskContentsList } from './MaskContentsList';

const bounds = { min: 180, max: 380, initial: 238 };

export interface MaskContentsProps {
  readonly onChooseArtwork: (request: ArtworkRequest) => void;
  readonly onLeave: () => void;
}

export function MaskContentsColumn(props: MaskContentsProps) {
  // Follows the window until the author sets it.
  const [width, setWidth] = useState<number | null>(null);
  const resize = (wanted: number) => setWidth(Math.min(Math.max(wanted, bounds.min), bounds.max));
  return (
    <>
      <div className={styles.column} style={width === null ? undefined : { width }}>
        <MaskContentsList {...props} />
      </div>
      <Splitter
        axis="x"
        direction={1}
        value={width ?? bounds.initial}
        bounds={bounds}
        onChange={resize}
        label="Mask contents"
        forRegion="mask-contents"
      />
    </>
  );
}
