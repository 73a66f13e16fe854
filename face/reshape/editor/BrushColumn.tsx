/*
 * Shows the controls for the next reshape stroke: brush, radius, strength, the face to preview on
 * and the overlays. The column keeps no state of its own: each control shows a value from the
 * reshape editor's store and hands a change straight to the matching setter, after which the new
 * value comes back through the hook.
 */
import type { ReactNode } from 'react';
import { Button } from '../../../ui/controls/Button';
import { SegmentedControl } from '../../../ui/controls/SegmentedControl';
import { Slider } from '../../../ui/controls/Slider';
import { Tooltip } from '../../../ui/controls/Tooltip';
import type { ReshapeBrush } from '../reshape2dAsset';
import { minBrushRadius, type ReferenceFaceName, useReshape2dEditor } from '../reshapeEditor';
import styles from './BrushColumn.module.css';
import { OnOffRow } from './OnOffRow';

/**
 * The buttons appear in this order. Each value is compared with the editor's tool to mark the
 * pressed button, and is what a click passes to setTool.
 */
const reshapeBrushes: readonly {
  readonly value: ReshapeBrush;
  readonly label: string;
  readonly hint: string;
}[] = [
  { value: 'bloat', label: 'Bloat', hint: 'Expand outward from the brush centre' },
  { value: 'shrink', label: 'Shrink', hint: 'Contract toward the brush centre' },
  { value: 'drag', label: 'Drag', hint: 'Press and drag to push the region' },
];

/**
 * The type holds every entry to a ReferenceFaceName. The column relies on that when it casts the
 * chosen value before passing it to setReference, so an entry has to be a name the editor knows.
 */
const references: readonly { readonly value: ReferenceFaceName; readonly label: string }[] = [
  { value: 'template', label: 'Template' },
  { value: 'photo', label: 'Photo' },
];

/**
 * Turns a share into whole percent, so 0.346 reads as 35%. Radius and strength use it both for the
 * group's heading and for the slider's own format, which keeps the two texts alike.
 */
const inPercent = (value: number) => `${Math.round(value * 100)}%`;

/** What the next stroke does, and the face it is drawn on. */
export function BrushColumn() {
  // Taken without a selector, because the column shows many of the store's values; any change
  // there renders it again. The radius slider starts at minBrushRadius, while strength sets no
  // lower limit here and leaves that to the slider.
  const editor = useReshape2dEditor();
  return (
    <aside aria-label="Brush" className={styles.column}>
      <Group title="Brush">
        <div className={styles.brushes}>
          {reshapeBrushes.map(({ value, label, hint }) => (
            <Tooltip key={value} text={hint}>
              <Button
                variant={editor.tool === value ? 'secondary' : 'quiet'}
                aria-pressed={editor.tool === value}
                onClick={() => editor.setTool(value)}
              >
                {label}
              </Button>
            </Tooltip>
          ))}
        </div>
      </Group>
      <Group title="Radius" value={inPercent(editor.brushRadius)}>
        <Slider
          aria-label="Brush radius"
          min={minBrushRadius}
          value={editor.brushRadius}
          onChange={editor.setBrushRadius}
          format={inPercent}
          className={styles.slider}
        />
      </Group>
      <Group title="Strength" value={inPercent(editor.brushStrength)}>
        <Slider
          aria-label="Brush strength"
          value={editor.brushStrength}
          onChange={editor.setBrushStrength}
          format={inPercent}
          className={styles.slider}
        />
      </Group>
      <Group title="Preview on">
        <SegmentedControl
          aria-label="Preview reference face"
          value={editor.reference}
          onChange={(value) => editor.setReference(value as ReferenceFaceName)}
          items={references}
        />
        <p className={styles.note}>
          Same strokes, previewed on the synthetic template or a real (public-domain) face with
          baked landmarks.
        </p>
      </Group>
      <Group title="Overlay">
        <OnOffRow label="Landmark mesh" on={editor.showMesh} onChange={editor.setShowMesh} />
        <OnOffRow
          label="Landmark dots"
          on={editor.showLandmarks}
          onChange={editor.setShowLandmarks}
        />
      </Group>
      <p className={styles.foot}>
        Strokes anchor to the 468 face landmarks and mirror across the blue symmetry line, so they
        land on the same anatomy at any resolution.
      </p>
    </aside>
  );
}

interface GroupProps {
  readonly title: string;
  /**
   * Text that is already formatted. A group without it, such as the overlays, shows its title
   * alone.
   */
  readonly value?: string;
  readonly children: ReactNode;
}

/**
 * The check for a value works on text, so "0%" is still shown; a bare number 0 would count as
 * absent there and be rendered without its span.
 */
function Group({ title, value, children }: GroupProps) {
  return (
    <section className={styles.group}>
      <h3 className={styles.title}>
        {title}
        {value && <span className={styles.value}>{value}</span>}
      </h3>
      {children}
    </section>
  );
}
