/*
 * Connects the export dialog to the project store and to the open flag in the window store. The
 * dialog stays mounted while closed, and a change of `opening` remounts it, which resets its tab
 * and its exporting state.
 */
import { openingOf } from '../../../document/session/openProject';
import { useProjectStore } from '../../../document/store/projectStore';
import { setClassicWindow, useClassicWindow } from '../classicWindow';
import { exportFilter } from '../file/exportFilter';
import { ExportPackageDialog } from './ExportPackageDialog';

const setOpen = (exportDialogOpen: boolean) => setClassicWindow({ exportDialogOpen });

export function ExportPackage() {
  const isOpen = useClassicWindow((store) => store.exportDialogOpen);
  const opening = useProjectStore(({ project }) => openingOf(project));
  // Edits behind a closed dialog are none of its business.
  const project = useProjectStore((store) => (isOpen ? store.project : null));
  return (
    opening && (
      <ExportPackageDialog
        key={opening}
        open={isOpen}
        project={project}
        onOpenChange={setOpen}
        onExport={exportFilter}
      />
    )
  );
}
