import { openingOf } from '../document/session/openProject';
import { useProjectStore } from '../document/store/projectStore';
import { useInspectedRow } from '../layers/inspectedRow';
import { EmptyState } from '../ui/controls/EmptyState';
import { EditorForRow } from './EditorForRow';
import { useInspectorContext } from './inspectorContext';
import { InspectorBody } from './pieces/InspectorBody';

interface InspectorPanelProps {
  /** Shows this row in place of the selected one. */
  readonly rowId?: string;
}

/** The settings of the selected layer. */
export function InspectorPanel({ rowId }: InspectorPanelProps) {
  const ctx = useInspectorContext();
  const row = useInspectedRow(rowId);
  const opening = useProjectStore(({ project }) => openingOf(project));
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
