/*
 * Draws the small controls and signs at the start of a layer row. A press on the fold button goes
 * to the shared view and changes only what the panel shows, while a press on the eye goes through
 * the project store and changes the project. Both buttons take the row's tabIndex, so Tab reaches
 * them only in the row that is the tab stop.
 */
import { Camera, ChevronDown, ChevronRight, Eye, EyeOff, Volume2 } from 'lucide-react';
import { layerKindColors } from '../../document/stack/layerKindColors';
import type { LayerStackRow } from '../../document/stack/layerStackRow';
import { useProjectStore } from '../../document/store/projectStore';
import { classNames } from '../../ui/controls/classNames';
import { IconButton } from '../../ui/controls/IconButton';
import { icon } from '../../ui/icons/icon';
import { setVisibility } from '../visibility';
import styles from './LayerRow.module.css';
import { useLayersView } from './layersView';

/**
 * Made once for the module: a component created during a render would be a new type each time, and
 * React would mount it anew.
 */
const OpenIcon = icon(ChevronDown, 13);
const FoldedIcon = icon(ChevronRight, 13);
const ShownIcon = icon(Eye, 14);
const HiddenIcon = icon(EyeOff, 14);
const SpeakerIcon = icon(Volume2, 14);
const CameraIcon = icon(Camera, 14);

interface MarkProps {
  readonly row: LayerStackRow;
  readonly tabIndex: number;
}

export function FoldButton({
  row,
  isFolded,
  tabIndex,
}: MarkProps & { readonly isFolded: boolean }) {
  const view = useLayersView();
  const verb = isFolded ? 'Show' : 'Hide';
  return (
    <IconButton
      label={`${verb} what is in ${row.title}`}
      title={`${verb} what is in it`}
      tabIndex={tabIndex}
      className={classNames(styles.mark, styles.fold)}
      onClick={() => view.toggleFold(row)}
    >
      {isFolded ? <FoldedIcon /> : <OpenIcon />}
    </IconButton>
  );
}

function toggle(row: LayerStackRow): void {
  const { project, updateContents } = useProjectStore.getState();
  // The new state is the opposite of the one the row shows: enabled true asks setVisibility for
  // false. With no project open nothing happens.
  if (project) updateContents(setVisibility(row, project, !row.enabled));
}

/** The switch that shows and hides the layer, or a mere sign where there is nothing to switch. */
export function VisibilityMark({
  row,
  isToggleable,
  tabIndex,
}: MarkProps & { readonly isToggleable: boolean }) {
  // The icon shows the present state, the label what a press will do: a shown layer has the open
  // eye and says "Hide".
  const EyeIcon = row.enabled ? ShownIcon : HiddenIcon;
  if (isToggleable) {
    const verb = row.enabled ? 'Hide' : 'Show';
    return (
      <IconButton
        label={`${verb} ${row.title}`}
        title={`${verb} layer`}
        aria-pressed={!row.enabled}
        tabIndex={tabIndex}
        className={styles.mark}
        onClick={() => toggle(row)}
      >
        <EyeIcon />
      </IconButton>
    );
  }
  const isCamera = row.kind === 'camera';
  // A camera or audio layer has its own sign, and the others keep the eye that tells their state.
  // Below the top level the span stays empty.
  const Sign = isCamera ? CameraIcon : row.kind === 'audio' ? SpeakerIcon : EyeIcon;
  return (
    <span className={classNames(styles.sign, isCamera && styles.faint)}>
      {row.depth === 0 && <Sign />}
    </span>
  );
}

export function LayerThumbnail({ row }: { readonly row: LayerStackRow }) {
  if (row.kind === 'text') {
    return (
      <span aria-hidden className={styles.thumbnail}>
        Aa
      </span>
    );
  }
  // The kind's colour reaches the stylesheet as a custom property, which React's style type does
  // not know, hence the cast.
  return (
    <span
      aria-hidden
      className={classNames(styles.thumbnail, row.preview !== undefined && styles.hatched)}
      style={{ '--kind': layerKindColors[row.kind] } as React.CSSProperties}
    >
      <span className={styles.swatch} />
    </span>
  );
}
