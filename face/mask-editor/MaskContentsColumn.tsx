/*
 * Puts the contents list into a column that a splitter can resize. Until the first drag the style
 * sheet sets the width, and an observer reports it, so that the splitter starts from what is on
 * screen.
 */
import { useEffect, useRef, useState } from 'react';
import { Splitter } from '../../ui/controls/Splitter';
import styles from './MaskContents.module.css';
import { MaskContentsList, type MaskContentsProps } from './MaskContentsList';

const bounds = { min: 180, max: 380, initial: 238 };

export function MaskContentsColumn(props: MaskContentsProps) {
  // Follows the window until the author sets it.
  const [width, setWidth] = useState<number | null>(null);
  // Keeps the width within the bounds: 150 becomes 180, and 500 becomes 380.
  const resize = (wanted: number) => setWidth(Math.min(Math.max(wanted, bounds.min), bounds.max));

  const columnRef = useRef<HTMLDivElement>(null);
  // Stands in until the observer's first report.
  const [shownWidth, setShownWidth] = useState(bounds.initial);
  useEffect(() => {
    const column = columnRef.current;
    if (!column) return;
    const observer = new ResizeObserver(() => setShownWidth(column.offsetWidth));
    observer.observe(column);
    // Stops the observation when the column unmounts.
    return () => observer.disconnect();
  }, []);
  return (
    <>
      <div ref={columnRef} className={styles.column} style={width === null ? undefined : { width }}>
        <MaskContentsList {...props} />
      </div>
      <Splitter
        axis="x"
        direction={1}
        value={width ?? shownWidth}
        bounds={bounds}
        onChange={resize}
        label="Mask contents"
        forRegion="mask-contents"
      />
    </>
  );
}
