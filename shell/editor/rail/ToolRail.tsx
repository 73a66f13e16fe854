/*
 * Lays out the stage tools as a column of buttons and leaves out those that don't suit the
 * selection. What is shown follows from useToolAvailability; the chosen tool and the change
 * handler come from the parent, so the rail keeps no state of its own. The rail toggle, Select,
 * adding a layer and the theme switch are there for every selection. A reason for missing tools
 * appears only while the rail is open, since it is a sentence of text.
 */
import { useShellUi } from '../../../workbench/shellUi';
import { useSelectedName } from '../../../workbench/useSelectedName';
import {
  BrushIcon,
  MoonIcon,
  MoveIcon,
  PinIcon,
  PlusIcon,
  PointerIcon,
  ResizeIcon,
  RotateIcon,
  SidebarIcon,
  SunIcon,
} from '../shellIcons';
import { openMaskEditor } from './openMaskEditor';
import type { StageTool } from './stageTools';
import { ToolButton } from './ToolButton';
import styles from './ToolRail.module.css';
import { useToolAvailability } from './toolAvailability';

interface ToolRailProps {
  /**
   * The tool the parent holds; the rail only compares it with its buttons.
   */
  readonly tool: StageTool;
  readonly onToolChange: (tool: StageTool) => void;
  readonly onAddLayer: () => void;
}

/** The tools that make sense for what is selected. */
export function ToolRail({ tool, onToolChange, onAddLayer }: ToolRailProps) {
  const isOpen = useShellUi((shell) => shell.railOpen);
  const theme = useShellUi((shell) => shell.theme);
  // Actions are taken from the store once per render without subscribing; the two values that
  // change the picture are subscribed to above.
  const { toggleRail, toggleTheme } = useShellUi.getState();
  const { transformView, canRotate, canAnchor, canEditMask, noToolsWhy } = useToolAvailability();
  // Fills the hints, as in "Move Sunglasses (M)"; the fallback keeps them readable when there is
  // no name.
  const name = useSelectedName() ?? 'nothing';

  // Gives a button its highlight and click handler from one tool name, so the two can't drift
  // apart. With tool "move", pick('move') is active and pick('rotate') is not.
  const pick = (picked: StageTool) => ({
    active: tool === picked,
    onClick: () => onToolChange(picked),
  });

  return (
    <nav aria-label="Stage tools" className={styles.rail}>
      <ToolButton
        label={isOpen ? 'Hide names' : 'Show names'}
        hint="Show or hide the tool names"
        icon={<SidebarIcon />}
        tone="dim"
        onClick={toggleRail}
      />
      <ToolButton
        label="Select"
        hint="Select — click something in the preview (V)"
        icon={<PointerIcon />}
        {...pick('select')}
      />
      {transformView && (
        <>
          <ToolButton
            label="Move"
            hint={`Move ${name} (M)`}
            icon={<MoveIcon />}
            {...pick('move')}
          />
          {canRotate && (
            <ToolButton
              label="Rotate"
              hint={`Rotate ${name} (R)`}
              icon={<RotateIcon />}
              {...pick('rotate')}
            />
          )}
          <ToolButton
            label="Resize"
            hint={`Resize ${name} (S)`}
            icon={<ResizeIcon />}
            {...pick('resize')}
          />
        </>
      )}
      {canAnchor && (
        <>
          <hr className={styles.rule} />
          <ToolButton
            label="Pin to face"
            hint={`Pin ${name} to a spot on the face`}
            icon={<PinIcon />}
            {...pick('pin')}
          />
        </>
      )}
      {canEditMask && (
        <>
          <hr className={styles.rule} />
          <ToolButton
            label="Edit mask"
            hint="Open the mask editor — brush, eraser and stamp live in there"
            icon={<BrushIcon />}
            primary
            onClick={() => {
              // The tool changes at once, while the editor may still be loading. The promise can
              // be dropped with void because openMaskEditor reports its own failures.
              onToolChange('mask');
              void openMaskEditor();
            }}
          />
        </>
      )}
      {noToolsWhy && isOpen && (
        <>
          <hr className={styles.rule} />
          <p className={styles.why}>{noToolsWhy}</p>
        </>
      )}
      <span className={styles.space} />
      <ToolButton
        label="Add a layer"
        hint="Add a layer"
        icon={<PlusIcon />}
        filled
        onClick={onAddLayer}
      />
      <ToolButton
        label={theme === 'dark' ? 'Light theme' : 'Dark theme'}
        hint="Switch theme"
        icon={theme === 'dark' ? <SunIcon /> : <MoonIcon />}
        tone="dim"
        onClick={toggleTheme}
      />
    </nav>
  );
}
