/*
 * Switches the filter between game and effect, and sums up in three cards what the manifest says
 * about physics, sprites and models anchored to the head. Only the button writes, through the
 * project store; the cards hold strings computed from the manifest on render. The summaries check
 * the shape of what they read, so an absent field turns into a default or a fixed phrase.
 */
import { asObject, finiteOr, isObject } from '../../base/json';
import { pluralize } from '../../base/pluralize';
import type { FilterManifest } from '../../document/filterManifest';
import { isGame } from '../../document/manifest/gameType';
import { useProjectStore } from '../../document/store/projectStore';
import { Button } from '../../ui/controls/Button';
import { StatusPill } from '../../ui/controls/StatusPill';
import styles from './CodePanel.module.css';
import { PanelNote, PanelSection } from './PanelSection';
import { SummaryCard } from './SummaryCard';

export function GameToolsSection({ manifest }: { readonly manifest: FilterManifest }) {
  const isOn = isGame(manifest);
  // The target type and the button's label both follow from `isOn`, so they agree. The store is
  // read at click time, and the section does not subscribe to it.
  const change = () => useProjectStore.getState().setManifestType(isOn ? 'effect' : 'game');
  return (
    <PanelSection
      title="Game tools"
      note="optional"
      tag={<StatusPill tone="warning">Planned</StatusPill>}
    >
      <PanelNote>
        A script runs only when the filter is a game. Physics, sprites and the game world are there
        for those that need them.
      </PanelNote>
      <div className={styles.card}>
        <div className={styles.cardTitle}>
          <b>Run this filter as a game</b>
          <Button variant={isOn ? 'secondary' : 'primary'} onClick={change}>
            {isOn ? 'Make it an effect' : 'Make it a game'}
          </Button>
        </div>
        <PanelNote>
          {isOn
            ? 'The script runs on load. Face tracking and blendshapes are on.'
            : 'Sets type to "game" so the engine starts the Lua runtime. Without this the script ships but never executes.'}
        </PanelNote>
      </div>
      <SummaryCard title="Physics" detail={physicsSummary(manifest)} />
      <SummaryCard title="Sprites and particles" detail={spriteSummary(manifest)} />
      <SummaryCard title="Game world" detail={worldSummary(manifest)} />
    </PanelSection>
  );
}

/**
 * Shared by the two summaries that read limits from the `game` object.
 */
const noGame = 'off — this filter is not a game';

function physicsSummary({ game }: FilterManifest): string {
  if (!isObject(game)) return noGame;
  const { gravity, maxBodies } = game;
  // Uses the second component alone and drops its sign: [0, -9.8] reads as "gravity 9.8". An array
  // whose second entry is not a finite number reads as 0, while no array at all gives the other
  // phrase.
  const pull = Array.isArray(gravity)
    ? `gravity ${Math.abs(finiteOr(gravity[1], 0))}`
    : 'no gravity set';
  // Without a finite maxBodies the card shows 32.
  return `${pull} · up to ${finiteOr(maxBodies, 32)} bodies`;
}

function spriteSummary({ game, assets }: FilterManifest): string {
  if (!isObject(game)) return noGame;
  // Only assets of type `sequence` count as sheets, whether or not a script uses them. The sprite
  // limit falls back to 128.
  const sheets = entriesOf(assets).filter(({ type }) => type === 'sequence').length;
  return `${pluralize(sheets, 'sprite sheet')} · up to ${finiteOr(game.maxSprites, 128)} sprites`;
}

function worldSummary({ assets }: FilterManifest): string {
  // The comparison with true is strict, so an asset without headAnchor, or with another truthy
  // value in `enabled`, is not counted. Unlike the two summaries above, this one does not need a
  // `game` object.
  const models = entriesOf(assets).filter(
    ({ headAnchor }) => asObject(headAnchor).enabled === true,
  ).length;
  return models > 0 ? pluralize(models, 'head-anchored model') : 'nothing is anchored to the head';
}

/**
 * asObject is applied to the map and again to each entry, which lets the callers destructure an
 * entry without checking it first.
 */
const entriesOf = (assets: FilterManifest['assets']) =>
  Object.values(asObject(assets)).map(asObject);
