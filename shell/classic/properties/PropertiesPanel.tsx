/*
 * Stacks the sections of the properties column and decides which of them appear. Audio playback
 * and the model sections depend on the type of the selected asset, and the game settings on the
 * manifest, while the other sections are there whatever is selected. The sections take care of
 * their own reading and writing. What passes through here is the selected asset, the search text
 * and the key that ties the model sections to one opening of a project.
 */
import { isGame } from '../../../document/manifest/gameType';
import { openingOf } from '../../../document/session/openProject';
import { useProjectStore } from '../../../document/store/projectStore';
import { HeadMotionPanel } from '../../../scene/panels/motion/HeadMotionPanel';
import { GameSettingsPanel } from '../../../scripting/game/GameSettingsPanel';
import { CollapsibleSection } from '../../../ui/controls/CollapsibleSection';
import { setClassicWindow, useClassicWindow } from '../classicWindow';
import { useSelectedAsset } from '../selectedAsset';
import { AudioPlayback } from './AudioPlayback';
import { Background } from './background/Background';
import { ColourLut } from './background/ColourLut';
import { CustomPass } from './CustomPass';
import { FaceMask } from './FaceMask';
import { FilterType } from './FilterType';
import { ModelSections } from './model/ModelSections';
import { PanelSearch } from './PanelSearch';
import styles from './PropertiesPanel.module.css';
import { ShaderSequence } from './ShaderSequence';
import { ViewSettings } from './ViewSettings';

/** Every setting of the filter, and of the selected model or sound. */
export function PropertiesPanel() {
  // The text is held in the window store and not in local state, so it doesn't go when this panel
  // is unmounted.
  const searchQuery = useClassicWindow((store) => store.searchQuery);
  const asset = useSelectedAsset();
  // Serves as the key of `ModelSections`. When it changes, React discards those sections and
  // mounts new ones, so local state from one opening can't show up in the next, even if the
  // selected asset looks the same.
  const opening = useProjectStore(({ project }) => openingOf(project));
  return (
    <div className={styles.panel}>
      <header className={styles.header}>
        <PanelSearch
          placeholder="Search..."
          value={searchQuery}
          onChange={(query) => setClassicWindow({ searchQuery: query })}
        />
      </header>
      <CollapsibleSection title="Filter Type">
        <FilterType />
      </CollapsibleSection>
      {asset?.type === 'audio' && <AudioPlayback asset={asset} />}
      <CollapsibleSection title="View">
        <ViewSettings />
      </CollapsibleSection>
      <CollapsibleSection title="Head Simulation" defaultOpen={false}>
        <HeadMotionPanel />
      </CollapsibleSection>
      <GameSettings />
      {asset?.type === 'model' && <ModelSections key={opening} asset={asset} />}
      <CollapsibleSection title="Face Mask" defaultOpen={false}>
        <FaceMask />
      </CollapsibleSection>
      <CollapsibleSection title="Shader Sequence" defaultOpen={false}>
        <ShaderSequence />
      </CollapsibleSection>
      <CollapsibleSection title="Custom Shader Pass" defaultOpen={false}>
        <CustomPass />
      </CollapsibleSection>
      <CollapsibleSection title="Colour LUT" defaultOpen={false}>
        <ColourLut />
      </CollapsibleSection>
      <CollapsibleSection title="Background" defaultOpen={false}>
        <Background />
      </CollapsibleSection>
    </div>
  );
}

/**
 * Draws the game panel for a game project and nothing otherwise. Without a project `inGame` is
 * false, which React renders as nothing. An empty asset list is still truthy, so a game that has
 * no assets yet gets its panel.
 */
function GameSettings() {
  const inGame = useProjectStore(({ project }) => project !== null && isGame(project.manifest));
  const assets = useProjectStore(({ project }) => project?.assets);
  return inGame && assets && <GameSettingsPanel assets={assets} />;
}
