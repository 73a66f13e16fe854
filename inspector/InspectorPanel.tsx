import { openingOf } from '../document/session/openProject';
import { currentLayerStack } from '../document/stack/currentLayerStack';
import { useProjectStore } from '../document/store/projectStore';
import { useBeautySelection } from '../face/beauty/beautySelection';
import { EmptyState } from '../ui/controls/EmptyState';
import { useShellUi } from '../workbench/shellUi';
import { EditorForRow } from './EditorForRow';
import { findInspectedRow, keptBeautyRow } from './inspectedRow';
import { useInspectorContext } from './inspectorContext';
import { InspectorBody } from './pieces/InspectorBody';

interface InspectorPanelProps {
  /** Shows this row in place of the selected one. */
  readonly rowId?: string;
}

/** The settings of the selected layer. */
export function InspectorPanel({ rowId }: InspectorPanelProps) {
  const ctx = useInspectorContext();
  const selectedId = useShellUi(({ selection }) => selection?.id);
  const isBeautyKept = useBeautySelection(({ isKept }) => isKept);
  const opening = useProjectStore(({ project }) => openingOf(project));
  const selectedAssetId = useProjectStore((store) => store.selectedAssetId);
  if (!ctx) {
    return (
      <InspectorBody>
        <EmptyState
          title="No project open"
          hint="Open or create a filter and its layers appear here."
        />
      </InspectorBody>
    );
  }
  const { manifest, assets } = ctx;
  const wantedId = rowId ?? selectedId;
  const row =
    findInspectedRow(
      currentLayerStack(manifest, assets),
      wantedId,
      manifest,
      assets.find(({ id }) => id === selectedAssetId),
    ) ?? (isBeautyKept ? keptBeautyRow(wantedId) : undefined);
  if (!row) {
    return (
      <InspectorBody>
        <EmptyState
          title="Nothing selected"
          hint="Pick a layer above and its settings appear here."
        />
      </InspectorBody>
    );
  }
  // Fields start afresh with each row: nothing typed for one layer may reach another, nor one of the
  // same id in the next project.
  return <EditorForRow key={`${opening} ${row.id}`} row={row} ctx={ctx} />;
}
