import { PlaybackBar as SceneBar } from '../../scene/panels/playback/PlaybackBar';
import { selectionKindLabels } from '../../shell/store/selectionKindLabels';
import { useShellUi } from '../../shell/store/shellUi';

export default function PlaybackBar() {
  const selection = useShellUi((shell) => shell.selection);
  const { name, kind } = selection ?? { name: 'The live camera' };
  return <SceneBar liveSubject={kind ? `${name} · ${selectionKindLabels[kind]}` : name} />;
}
