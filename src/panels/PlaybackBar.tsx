import { PlaybackBar as SceneBar } from '../../scene/panels/playback/PlaybackBar';
import { selectionKindLabels } from '../../shell/store/selectionKindLabels';
import { useShellUi } from '../../shell/store/shellUi';
import { useSelectedName } from '../../shell/store/useSelectedName';

export default function PlaybackBar() {
  const kind = useShellUi((shell) => shell.selection?.kind);
  const name = useSelectedName() ?? 'The live camera';
  return <SceneBar liveSubject={kind ? `${name} · ${selectionKindLabels[kind]}` : name} />;
}
