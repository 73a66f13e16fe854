/*
 * Shows one layer as a row and turns choosing, moving and hiding into actions of the mask editor's
 * store. The handlers read the store when they run, so they act on the present tool and document.
 * The base layer can be chosen, but it gets a lock in place of the eye and can't be moved.
 */
import { IconButton } from '../../ui/controls/IconButton';
import { ListRow } from '../../ui/controls/ListRow';
import { isBrushTool } from '../mask/maskBrush';
import { canMoveMaskLayer, type FaceMaskLayer } from '../mask/maskDocument';
import { useMaskEditor } from '../mask/maskEditor';
import styles from './MaskContents.module.css';
import { MaskHiddenIcon, MaskLockIcon, MaskShownIcon } from './maskIcons';
import { maskLayerSubtitle } from './maskLabels';

interface MaskLayerRowProps {
  readonly layer: FaceMaskLayer;
  readonly isActive: boolean;
  readonly isTabStop: boolean;
}

export function MaskLayerRow({ layer, isActive, isTabStop }: MaskLayerRowProps) {
  const { select, setTool, moveLayer, patchLayer } = useMaskEditor.getState();
  const isBase = layer.kind === 'base';
  const choose = () => {
    const isPaint = layer.kind === 'paint';
    // Selects before the tool is looked at, while isActive still tells whether the row was chosen
    // before this press.
    select(layer.id);
    // The space bar also pans the flat view: on the chosen row, it must not take the eraser away.
    if (isActive && isPaint === isBrushTool(useMaskEditor.getState().tool)) return;
    // A newly chosen paint layer gets the brush, and one of another kind the select tool.
    setTool(isPaint ? 'brush' : 'select');
  };
  const move = (down: -1 | 1) => {
    // The rows run top first, so a step down the list is -1 in the stack.
    const step = down === 1 ? -1 : 1;
    // At either end of the stack the move is dropped.
    if (canMoveMaskLayer(useMaskEditor.getState().doc, layer.id, step)) moveLayer(layer.id, step);
  };
  return (
    <ListRow
      label={layer.name}
      secondary={maskLayerSubtitle(layer)}
      selected={isActive}
      tabbable={isTabStop}
      onSelect={choose}
      onMove={isBase ? undefined : move}
      draggable={false}
      className={styles.layer}
      icon={<span aria-hidden className={styles.swatch} />}
      trailing={
        isBase ? (
          <span title="Locked base texture" className={styles.lock}>
            <MaskLockIcon />
          </span>
        ) : (
          <IconButton
            label={`${layer.visible ? 'Hide' : 'Show'} ${layer.name}`}
            aria-pressed={layer.visible}
            className={styles.eye}
            onClick={(event) => {
              // The button sits inside the row, whose own click would choose the layer as well.
              event.stopPropagation();
              patchLayer(layer.id, { visible: !layer.visible });
            }}
          >
            {layer.visible ? <MaskShownIcon /> : <MaskHiddenIcon />}
          </IconButton>
        )
      }
    />
  );
}
