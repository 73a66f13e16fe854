import { currentOpening } from '../../document/session/openProject';
import { editManifest } from '../../document/store/editManifest';
import { useProjectStore } from '../../document/store/projectStore';
import { toast } from '../../ui/notices/toast';
import { useShellUi } from '../../workbench/shellUi';
import { fontForNewText } from '../assets/fonts';
import { addText, selectedTextGroup } from './textLayers';

/** Adds a text, inside the text group that is selected; gives the id of its row. */
export async function addTextLayer(): Promise<string | undefined> {
  const opening = currentOpening();
  const font = await fontForNewText('The bundled font could not be loaded');
  const { project } = useProjectStore.getState();
  if (!font || !project || currentOpening() !== opening) return undefined;
  const group = selectedTextGroup(project.manifest, useShellUi.getState().selection?.id);
  const { id, manifest } = addText(project.manifest, font, group);
  editManifest(() => manifest);
  toast.success(
    group === undefined ? 'Added a text layer' : 'Added text to the layer',
    'Change the words and where they sit in the layer settings.',
  );
  // The group stays selected, so that the next text joins it, too.
  return group === undefined ? `layer:${id}` : undefined;
}
