/*
 * Draws a vertical toolbar from a fixed table of tools and marks the one chosen in the store. A
 * click writes the tool to the store, which brings the new selection back through the
 * subscription. An entry without a tool is shown disabled.
 */
import type { ReactNode } from 'react';
import { IconButton } from '../../ui/controls/IconButton';
import type { MaskTool } from '../mask/maskBrush';
import { useMaskEditor } from '../mask/maskEditor';
import styles from './MaskToolRail.module.css';
import {
  MaskBrushIcon,
  MaskEraserIcon,
  MaskSelectIcon,
  MaskSmudgeIcon,
  MaskStampIcon,
} from './maskIcons';

interface RailTool {
  /** Absent for a tool that can't be chosen yet. */
  readonly tool?: MaskTool;
  /**
   * Serves as the button's label, its tooltip and its React key, so no two entries may share the
   * same text.
   */
  readonly label: string;
  readonly icon: ReactNode;
}

/**
 * The order here is the order on the rail. Leaving out the tool is enough to disable an entry: it
 * then matches no chosen tool, and its click handler does nothing.
 */
const tools: readonly RailTool[] = [
  {
    tool: 'select',
    label: 'Select — move, rotate or resize a placed artwork layer',
    icon: <MaskSelectIcon />,
  },
  {
    tool: 'brush',
    label: 'Brush (B) — paints on the selected paint layer',
    icon: <MaskBrushIcon />,
  },
  { tool: 'eraser', label: 'Eraser (E)', icon: <MaskEraserIcon /> },
  { tool: 'stamp', label: 'Stamp', icon: <MaskStampIcon /> },
  { label: 'Smudge — planned, not in the compositor yet', icon: <MaskSmudgeIcon /> },
];

export function MaskToolRail() {
  const chosen = useMaskEditor((editor) => editor.tool);
  return (
    <div role="toolbar" aria-label="Mask tools" aria-orientation="vertical" className={styles.rail}>
      {tools.map(({ tool, label, icon }) => (
        <IconButton
          key={label}
          label={label}
          title={label}
          selected={tool === chosen}
          disabled={!tool}
          className={styles.tool}
          onClick={() => tool && useMaskEditor.getState().setTool(tool)}
        >
          {icon}
        </IconButton>
      ))}
    </div>
  );
}
