import { useState } from 'react';
import { Splitter } from '../../ui/controls/Splitter';
import styles from './MaskContents.module.css';
import { MaskContentsList, type MaskContentsProps } from './MaskContentsList';

const bounds = { min: 180, max: 380, initial: 238 };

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
