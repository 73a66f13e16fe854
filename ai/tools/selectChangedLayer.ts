import { getAtPointer } from '../../document/manifest/pointer';
import type { ProjectRecord } from '../../document/projectRecord';
import { openingOf } from '../../document/session/openProject';
import { currentLayerStack } from '../../document/stack/currentLayerStack';
import { buildLayerStack } from '../../document/stack/layerStack';
import type { LayerStackRow } from '../../document/stack/layerStackRow';
import { endUndoStep } from '../../document/store/projectStore';
import { toShellSelection } from '../../layers/shellSelection';
import { handOverTypedText } from '../../ui/typedText';
import { useShellUi } from '../../workbench/shellUi';
import { openProject } from './openFilter';

/** Shows the author which layer a tool has added or changed since. */
export function selectChangedLayer(before: ProjectRecord | null): void {
  const after = openProject();
  if (!before || !after || after.manifest === before.manifest) return;
  if (openingOf(before) !== openingOf(after)) return;
  const valueIn = ({ manifest }: ProjectRecord, { source }: LayerStackRow) =>
    source.path && getAtPointer(manifest, source.path);
  const earlier = new Map(
    buildLayerStack(before.manifest, before.assets).map((row) => [row.id, valueIn(before, row)]),
  );
  const rows = currentLayerStack(after.manifest, after.assets).filter(
    ({ childCount }) => childCount === undefined,
  );
  // Parts that an edit left alone are the same objects as before.
  const row =
    rows.find(({ id }) => !earlier.has(id)) ??
    rows.find((each) => earlier.get(each.id) !== valueIn(after, each));
  if (!row) return;
  const { selection, select } = useShellUi.getState();
  if (selection?.id !== row.id) {
    // The field that its author types in goes with the layer that was selected.
    endUndoStep();
    handOverTypedText();
  }
  select(toShellSelection(row, after.manifest));
}
