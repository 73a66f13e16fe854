/*
 * Lets the user pick which detected bone chains of a model swing and tune them all with four
 * shared sliders. The config from the parent is the source of truth while it holds chains: the
 * chains and slider positions are read from it on each render, and every change goes back as a
 * whole new config through onChange. While no chain is on, the slider positions live in local
 * state and go out with the first chain that is enabled. An empty list of chains is reported as
 * null.
 */
import { TriangleAlert, Waves } from 'lucide-react';
import { useState } from 'react';
import { asList, isObject } from '../../../base/json';
import { pluralize } from '../../../base/pluralize';
import type { DetectedSpringChain } from '../../../gltf/springChains';
import { Button } from '../../../ui/controls/Button';
import { Checkbox } from '../../../ui/controls/Checkbox';
import { icon } from '../../../ui/icons/icon';
import { applySpringFeel, readSpringFeel, type SpringFeel, withSpringChains } from '../springFeel';
import {
  type SpringBoneChain,
  type SpringBonesConfig,
  springChainFromDetected,
} from '../springTuning';
import styles from './SpringBonesPanel.module.css';
import { SpringFeelSlider } from './SpringFeelSlider';

interface SpringBonesPanelProps {
  readonly assetName: string;
  readonly detected: readonly DetectedSpringChain[];
  readonly config: SpringBonesConfig | null | undefined;
  /** None removes the model's springs. */
  readonly onChange: (config: SpringBonesConfig | null) => void;
}

const WavesIcon = icon(Waves, 14);
const WarningIcon = icon(TriangleAlert, 14);

/** Skinning in the filter's runtime holds 64 joints; beyond this the rig itself hardly fits beside. */
const manyJoints = 48;

/**
 * Each member is a key of SpringFeel, and "as const" keeps the names literal so that feel[member]
 * type-checks. The ranges for stiffness and damping equal the limits to which tuneSpringChain
 * clamps each joint.
 */
const sliders = [
  {
    member: 'stiffness',
    label: 'Stiffness',
    hint: 'how fast it springs back',
    ...{ min: 0.05, max: 2, step: 0.05 },
  },
  {
    member: 'damping',
    label: 'Damping',
    hint: 'how quickly it settles — raise to kill jitter',
    ...{ min: 0.05, max: 0.95, step: 0.05 },
  },
  {
    member: 'gravity',
    label: 'Gravity',
    hint: 'how much the tip hangs',
    ...{ min: 0, max: 1, step: 0.05 },
  },
  {
    member: 'motion',
    label: 'Motion amount',
    hint: 'how much head movement the chain feels',
    ...{ min: 0, max: 8, step: 0.1 },
  },
] as const;

/**
 * Chooses which of a model's dangling bone chains swing, and how they feel. Give each model a panel
 * with a `key` of its own: while none of its chains is on, the sliders stand here alone.
 */
export function SpringBonesPanel({ assetName, detected, config, onChange }: SpringBonesPanelProps) {
  // Entries that are no objects are dropped here, so they neither count as chains nor return in
  // the next report.
  const chains = asList(config?.chains).filter((chain): chain is SpringBoneChain =>
    isObject(chain),
  );
  // The initial read happens on mount only; later configs reach the sliders through the next line,
  // as long as they hold chains.
  const [nextFeel, setNextFeel] = useState(() => readSpringFeel(config));
  // Remembered positions come before those worked out from the joints, which clamping can distort.
  // At stiffness 2 an ear's root would get 1 × 2 / 0.8 = 2.5 and is cut to 2, which alone would
  // read back as 1.6.
  const feel = chains.length > 0 ? readSpringFeel(config) : nextFeel;
  // Only an explicit false means off; a block without the field counts as on.
  const areOff = config?.enabled === false && chains.length > 0;
  const joints = chains.reduce((sum, chain) => sum + asList(chain.joints).length, 0);

  // Saves the feel locally as well, because unticking the last chain reports null and the
  // positions would otherwise be lost with the config. Any report that still has chains also sets
  // enabled to true.
  const report = (next: readonly SpringBoneChain[], withFeel = feel) => {
    setNextFeel(withFeel);
    onChange(withSpringChains(config, next, withFeel));
  };
  // Starts from the detected bones, not from a stored chain, so joint fields such as hitRadius are
  // not carried over. "Enable all" replaces the whole list with chains made this way.
  const enabled = (chain: DetectedSpringChain) =>
    applySpringFeel(springChainFromDetected(chain), feel);

  // Retunes the stored chains in place of rebuilding them, which keeps their other joint fields
  // and their limits. Motion alters no joint; it is only written to the config.
  const changeFeel = (next: SpringFeel) => {
    if (chains.length === 0) return setNextFeel(next);
    // The new feel is passed explicitly, since the default would be the one from before the
    // change.
    report(
      chains.map((chain) => applySpringFeel(chain, next)),
      next,
    );
  };

  // Reports null directly and leaves the local feel alone, so the sliders then show the last
  // reported or locally set positions, or those read on mount.
  const clear = () => {
    const what = pluralize(chains.length, 'spring chain');
    const loss = 'Per-joint stiffness, damping and limits are discarded. This cannot be undone.';
    if (window.confirm(`Clear ${what}?\n\n${loss}`)) onChange(null);
  };

  // The name is the only link between a detected chain and a stored one: it decides whether a row
  // is ticked and which chains unticking removes. The joint count includes chains that are
  // switched off.
  return (
    <section className={styles.panel}>
      <h3 className={styles.title}>
        <WavesIcon />
        Spring Bones
        <span className={styles.asset}>— {assetName}</span>
      </h3>
      {detected.length === 0 ? (
        <NoChains />
      ) : (
        <>
          <div className={styles.bar}>
            <Button onClick={() => report(detected.map(enabled))}>
              Enable all ({detected.length})
            </Button>
            {chains.length > 0 && (
              <Button variant="quiet" onClick={clear}>
                Clear
              </Button>
            )}
            <span className={styles.count}>
              {areOff ? 'all off' : `${chains.length} on`} · {joints} joints
            </span>
          </div>
          {areOff && (
            <p className={styles.warning}>
              This model's springs are off: the ticked chains are set up, but none of them swings.
              Enable all turns them on, and so does any change here.
            </p>
          )}
          {joints > manyJoints && (
            <p className={styles.warning}>
              {joints} joints. The renderer's skinning shader caps at 64 per model — combined with a
              character rig this will exceed it, and the overflow is silent (the model renders with
              stale skin data).
            </p>
          )}
          <ul className={styles.chains}>
            {detected.map((chain, i) => (
              <ChainRow
                key={i}
                chain={chain}
                checked={chains.some(({ name }) => name === chain.name)}
                onChange={(checked) =>
                  report(
                    checked
                      ? [...chains, enabled(chain)]
                      : chains.filter(({ name }) => name !== chain.name),
                  )
                }
              />
            ))}
          </ul>
          <div className={styles.sliders}>
            {sliders.map(({ member, ...slider }) => (
              <SpringFeelSlider
                key={member}
                {...slider}
                value={feel[member]}
                onChange={(value) => changeFeel({ ...feel, [member]: value })}
              />
            ))}
          </div>
          <p className={styles.note}>
            Tune on device — there is no preview here on purpose. This editor's renderer and the
            runtime's own solver differ, so a preview would not match; and values tuned against
            smooth canned motion behave differently once a real, tracked head drives them.
          </p>
        </>
      )}
    </section>
  );
}

/**
 * ChainRow looks its tooltip up here by the chain's confidence, so a new confidence level needs an
 * entry too.
 */
const confidenceNotes = {
  high: 'Matched by bone name — very likely intended',
  low: 'Matched by hierarchy shape only — check this is really a dangle',
} as const;

interface ChainRowProps {
  readonly chain: DetectedSpringChain;
  readonly checked: boolean;
  readonly onChange: (checked: boolean) => void;
}

/**
 * Holds no state: the tick follows the config, so it changes only once the parent passes the
 * reported one back.
 */
function ChainRow({ chain, checked, onChange }: ChainRowProps) {
  return (
    <li className={styles.chain}>
      <Checkbox checked={checked} onChange={onChange} label={chain.name} />
      <span className={styles.bones}>{chain.bones.length}b</span>
      <span
        className={styles.reason}
        data-confidence={chain.confidence}
        title={confidenceNotes[chain.confidence]}
      >
        {chain.reason}
      </span>
    </li>
  );
}

/**
 * Stands in for all the controls when nothing was detected, even if the config still holds chains.
 */
const NoChains = () => (
  <div className={styles.warning}>
    <WarningIcon className={styles.warningIcon} />
    <p>
      No dangling bone chains found in this model. Spring bones need an armature: rig hair or ears
      in Blender with about 3 bones a strand, name them <code>Spring_*</code> or <code>Hair_*</code>
      , and export the GLB again.
    </p>
  </div>
);
