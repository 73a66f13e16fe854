/*
 * Renders the lower dock of the classic editor, with tabs for animation, blendshapes and spring
 * bones. The shared window state holds the chosen tab, the height and whether the dock is open,
 * while the selected model decides which tabs can be offered. The two model-related tabs read
 * their settings from the project manifest, and spring changes go back through `applySpringBones`.
 * Inside a docking layout the dock gives up its own splitter, toggle and height.
 */
import { asObject } from '../../../base/json';
import { findModelEntry } from '../../../document/manifest/modelEntries';
import { readSpringBones } from '../../../document/manifest/springBones';
import type { ProjectAsset } from '../../../document/projectRecord';
import { openingOf } from '../../../document/session/openProject';
import { useProjectStore } from '../../../document/store/projectStore';
import type { DetectedSpringChain } from '../../../gltf/springChains';
import type { SpringBonesConfig } from '../../../scene/models/springTuning';
import { SpringBonesPanel } from '../../../scene/models/views/SpringBonesPanel';
import { BlendshapeClipTransport } from '../../../scene/panels/blendshapes/BlendshapeClipTransport';
import { BlendshapeFlowColumns } from '../../../scene/panels/blendshapes/BlendshapeFlowColumns';
import { AnimationList } from '../../../scene/panels/playback/AnimationList';
import { AnimationTimeline } from '../../../scene/panels/playback/AnimationTimeline';
import { readMorphBindings } from '../../../scene/rig/morphBindings';
import { Button } from '../../../ui/controls/Button';
import { type RegionBounds, Splitter } from '../../../ui/controls/Splitter';
import { Tabs } from '../../../ui/controls/Tabs';
import {
  type BottomTab,
  setClassicWindow,
  showBottomTab,
  useClassicWindow,
} from '../classicWindow';
import { readModel } from '../properties/model/modelReadings';
import { applySpringBones } from '../properties/model/modelSettings';
import { useSelectedModel } from '../selectedAsset';
import styles from './BottomDock.module.css';

/**
 * Heights for the splitter, which are also the limits that `setHeight` enforces.
 */
export const bottomBounds: RegionBounds = { min: 100, max: 500, initial: 200 };

/**
 * Clamps before storing, so the window state stays in bounds whatever the splitter sends: 620 is
 * stored as 500 and 40 as 100.
 */
const setHeight = (height: number) =>
  setClassicWindow({
    bottomHeight: Math.min(Math.max(height, bottomBounds.min), bottomBounds.max),
  });

/** Animation, face takes and springs of the models. */
export function BottomDock({ isDocked }: { readonly isDocked: boolean }) {
  const model = useSelectedModel();
  const chosen = useClassicWindow((store) => store.bottomTab);
  // A docked panel counts as shown whatever the stored flag says. The flag itself is left alone
  // and applies again once the dock stands by itself.
  const isShown = useClassicWindow((store) => store.bottomShown) || isDocked;
  const height = useClassicWindow((store) => store.bottomHeight);
  // A take that has just come in shows without a model, too.
  const hasShapes = model !== undefined || chosen === 'blendshapes';
  // Falls back for display without touching the stored choice, so the Spring Bones tab comes back
  // by itself when a model is selected again.
  const tab = chosen === 'springbones' && !model ? 'animation' : chosen;
  return (
    <section aria-label="Animation and blendshapes" className={styles.dock} data-docked={isDocked}>
      {!isDocked && isShown && (
        <Splitter
          axis="y"
          direction={-1}
          value={height}
          bounds={bottomBounds}
          onChange={setHeight}
          label="Resize the bottom dock"
          forRegion="classic-bottom"
        />
      )}
      <div className={styles.bar}>
        <Tabs
          aria-label="Bottom dock"
          className={styles.tabs}
          value={isShown ? tab : ''}
          onChange={(next) => showBottomTab(next as BottomTab)}
          items={[
            { value: 'animation', label: 'Animation' },
            ...(hasShapes ? [{ value: 'blendshapes', label: 'Blendshapes' }] : []),
            ...(model ? [{ value: 'springbones', label: 'Spring Bones' }] : []),
          ]}
        />
        {!isDocked && (
          <Button
            variant="quiet"
            aria-expanded={isShown}
            onClick={() => setClassicWindow({ bottomShown: !isShown })}
          >
            {isShown ? '▼ Hide' : '▲ Show'}
          </Button>
        )}
      </div>
      {isShown && (
        <div className={styles.content} style={isDocked ? undefined : { height }}>
          {tab === 'animation' && <Animation />}
          {tab === 'blendshapes' && <Blendshapes model={model} />}
          {tab === 'springbones' && model && <SpringBones model={model} />}
        </div>
      )}
    </section>
  );
}

const Animation = () => (
  <div className={styles.animation}>
    <AnimationList />
    <AnimationTimeline />
  </div>
);

/**
 * Works without a model, since the blendshapes tab can be open with nothing selected. The clip
 * transport takes no model at all.
 */
function Blendshapes({ model }: { readonly model: ProjectAsset | undefined }) {
  // The chain of `&&` stops at a missing model or project, so the manifest is searched when both
  // are there.
  const stored = useProjectStore(
    ({ project }) => model && project && findModelEntry(project.manifest, model)?.entry.blendshapes,
  );
  return (
    <div className={styles.padded}>
      <BlendshapeClipTransport />
      <BlendshapeFlowColumns
        morphNames={readModel(model).morphs.value}
        bindings={readMorphBindings(asObject(stored))}
      />
    </div>
  );
}

/**
 * Needs a model, unlike the blendshapes tab; the dock checks for one before it renders this.
 */
function SpringBones({ model }: { readonly model: ProjectAsset }) {
  // Without a project the settings are read from an empty manifest. The empty object is made
  // outside the selector, so it doesn't look like a store change.
  const manifest = useProjectStore(({ project }) => project?.manifest) ?? {};
  // Part of the panel's key together with the model id. Another model, or the same id in a newly
  // opened project, mounts a new panel, so no local state of the old one carries over.
  const opening = useProjectStore(({ project }) => openingOf(project));
  // A model that can't be read would otherwise look just like one without chains, so the error is
  // shown above the panel.
  const { error } = readModel(model).rig;
  return (
    <div className={styles.padded}>
      {error && (
        <p role="alert" className={styles.error}>
          No chains are listed because this model could not be read — not because it has none.{' '}
          {error}
        </p>
      )}
      <SpringBonesPanel
        key={`${opening} ${model.id}`}
        assetName={model.name}
        detected={(model.springChainsDetected ?? []) as readonly DetectedSpringChain[]}
        config={readSpringBones(manifest, model) as SpringBonesConfig | undefined}
        onChange={(config) => applySpringBones(model, config)}
      />
    </div>
  );
}
