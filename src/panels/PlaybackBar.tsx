/*
 * Tells the scene's playback bar what is live: the selected name followed by its kind's label, or
 * the name alone while nothing is selected.
 */
import { PlaybackBar as SceneBar } from '../../scene/panels/playback/PlaybackBar';
import { selectionKindLabels } from '../../workbench/selectionKindLabels';
import { useShellUi } from '../../workbench/shellUi';
import { useSelectedName } from '../../workbench/useSelectedName';

export default function PlaybackBar() {
  const kind = useShellUi((shell) => shell.selection?.kind);
  const name = useSelectedName() ?? 'The live camera';
  return <SceneBar liveSubject={kind ? `${name} · ${selectionKindLabels[kind]}` : name} />;
}
