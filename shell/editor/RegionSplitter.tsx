/*
 * Turns a region's name into a resize handle bound to the shell store. A table ties each region to
 * its axis, its sign, its bounds and a pair of store members, one to read and one to write. The
 * component looks up its row, subscribes to that size and gives the remaining fields to
 * `Splitter`. `SizedRegion` reads the same size, so a drag reaches the region through the store
 * and the two need no link.
 */
import { type RegionBounds, Splitter } from '../../ui/controls/Splitter';
import {
  layersBounds,
  panelBounds,
  railBounds,
  reactionsBounds,
} from '../../workbench/regionBounds';
import { type ShellUiActions, type ShellUiState, useShellUi } from '../../workbench/shellUi';

interface RegionRow {
  readonly label: string;
  readonly axis: 'x' | 'y';
  /**
   * Sign of growth along the axis: the rail stands before its handle and has 1, the right panel
   * stands after its handle and has -1.
   */
  readonly direction: 1 | -1;
  readonly bounds: RegionBounds;
  /**
   * Intersected with the store's keys, so a member renamed there fails to compile in the table
   * below.
   */
  readonly size: keyof ShellUiState & ('railW' | 'reactionsH' | 'panelW' | 'layersH');
  readonly setter: keyof ShellUiActions &
    ('setRailW' | 'setReactionsH' | 'setPanelW' | 'setLayersH');
}

const regions = {
  rail: {
    label: 'Resize the tool rail',
    axis: 'x',
    direction: 1,
    bounds: railBounds,
    size: 'railW',
    setter: 'setRailW',
  },
  reactions: {
    label: 'Resize the reactions strip',
    axis: 'y',
    direction: -1,
    bounds: reactionsBounds,
    size: 'reactionsH',
    setter: 'setReactionsH',
  },
  panel: {
    label: 'Resize the right panel',
    axis: 'x',
    direction: -1,
    bounds: panelBounds,
    size: 'panelW',
    setter: 'setPanelW',
  },
  layers: {
    label: 'Resize the layer list',
    axis: 'y',
    direction: 1,
    bounds: layersBounds,
    size: 'layersH',
    setter: 'setLayersH',
  },
} as const satisfies Readonly<Record<string, RegionRow>>;

interface RegionSplitterProps {
  readonly region: keyof typeof regions;
  readonly collapsed?: boolean;
}

/** The handle that resizes one region of the shell. */
export function RegionSplitter({ region, collapsed }: RegionSplitterProps) {
  const { size, setter, ...splitter } = regions[region];
  const value = useShellUi((shell) => shell[size]);
  return (
    <Splitter
      {...splitter}
      forRegion={region}
      collapsed={collapsed}
      value={value}
      onChange={useShellUi.getState()[setter]}
    />
  );
}
