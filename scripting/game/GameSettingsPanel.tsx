/*
 * Edits the game block of the open project in four sections: script, simulation, sandbox limits
 * and text layers. Values are read from the manifest in the project store, and most controls write
 * back through setGame, which sends just the fields that changed; the text layers have their own
 * store action. The store then hands down the new manifest, so no control here keeps a copy of a
 * value. Stored values may be absent or malformed, so they are read with fallbacks.
 */
import { asObject, finiteOr, isObject, stringOr } from '../../base/json';
import type { GameBlock } from '../../document/filterManifest';
import { textFilesOf } from '../../document/parameters/textFiles';
import type { ProjectAsset } from '../../document/projectRecord';
import { findGameScript } from '../../document/rules/gameScript';
import { useProjectStore } from '../../document/store/projectStore';
import { Button } from '../../ui/controls/Button';
import { Checkbox } from '../../ui/controls/Checkbox';
import { CollapsibleSection } from '../../ui/controls/CollapsibleSection';
import { Field } from '../../ui/controls/Field';
import { Select } from '../../ui/controls/Select';
import { useScriptEditorRequest } from '../editor/scriptEditorRequest';
import { WarningNote } from '../triggers/views/Notes';
import styles from './GamePanels.module.css';
import { GameTextSlots } from './GameTextSlots';
import { GameSlider, type GameSliderRow, sandboxRows, simulationRows } from './gameSliders';

/** How a game runs: its script, its simulation and the limits of both. */
export function GameSettingsPanel({ assets }: { readonly assets: readonly ProjectAsset[] }) {
  const manifest = useProjectStore(({ project }) => project?.manifest);
  const game = manifest?.game;
  // A filter without a game block has nothing to set here, so the whole panel stays empty.
  if (!manifest || !isObject(game)) return null;
  return (
    <>
      <CollapsibleSection title="Game Script">
        <ScriptSettings game={game} assets={assets} />
      </CollapsibleSection>
      <CollapsibleSection title="Simulation" defaultOpen={false}>
        <Sliders rows={simulationRows} game={game} />
        <Gravity game={game} />
        <p className={styles.note}>
          Gravity is in game-world units per second squared, not metres — it is whatever scale the
          package authored its bodies in.
        </p>
      </CollapsibleSection>
      <CollapsibleSection title="Sandbox Limits" defaultOpen={false}>
        <Sliders rows={sandboxRows} game={game} />
        <p className={styles.note}>
          Exceeding either limit halts the script and pauses the game rather than dropping frames —
          raise them only if a callback genuinely needs the headroom.
        </p>
      </CollapsibleSection>
      <CollapsibleSection title="UI Text Layers" defaultOpen={false}>
        <GameTextSlots layers={manifest.layers} ui={asObject(game.ui)} />
      </CollapsibleSection>
    </>
  );
}

/**
 * Takes the changed fields alone, so callers need not repeat the rest of the block. The action is
 * fetched at the time of the call, so no component has to subscribe for it.
 */
const setGame = (patch: Partial<GameBlock>) => useProjectStore.getState().setGameConfig(patch);

interface GameProps {
  readonly game: GameBlock;
}

/**
 * Tells apart the script that is found among the assets and the name that the manifest gives. When
 * the name has no match, it is still shown, together with a warning.
 */
function ScriptSettings({
  game,
  assets,
}: GameProps & { readonly assets: readonly ProjectAsset[] }) {
  const scripts = textFilesOf(assets, 'script');
  const running = findGameScript({ game }, scripts);
  const named = stringOr(game.script);
  // The path of the script that was found wins over the stored name. If the manifest names 'a.lua'
  // and no script is found, the value stays 'a.lua'.
  const value = running?.path ?? named;
  // Audio counts as on unless the manifest says false outright, so a missing field means on.
  const isAudioOn = game.audioEnabled !== false;
  // The options have to contain the current value, whichever case applies: the 'none' entry exists
  // just while the value is empty, and a name without a file gets an entry of its own. Choosing
  // the current value again writes nothing. With no script found, the edit button passes no id,
  // which opens the editor on whichever script it shows.
  return (
    <div className={styles.settings}>
      <Field label="Script" layout="stacked">
        <Select
          value={value}
          onChange={(script) => script !== value && setGame({ script })}
          options={[
            ...(value === '' ? [{ value: '', label: '— none —' }] : []),
            ...scripts.map(({ path }) => ({ value: path, label: path })),
            ...(!running && named ? [{ value: named, label: named }] : []),
          ]}
        />
      </Field>
      {!running && named && (
        <WarningNote>
          <span>
            No <code>{named}</code> in this project. Import the .lua file or the package will fail
            to start.
          </span>
        </WarningNote>
      )}
      <Button onClick={() => useScriptEditorRequest.getState().openEditor(running?.id)}>
        Edit script
      </Button>
      <Checkbox
        label="Audio enabled"
        checked={isAudioOn}
        onChange={(audioEnabled) => setGame({ audioEnabled })}
      />
    </div>
  );
}

/**
 * The field of a row serves as React key, as the place to read from and as the one field to write,
 * so it must be unique within the rows.
 */
function Sliders({ rows, game }: GameProps & { readonly rows: readonly GameSliderRow[] }) {
  return rows.map((row) => (
    <GameSlider
      key={row.field}
      row={row}
      stored={game[row.field]}
      onChange={(value) => setGame({ [row.field]: value })}
    />
  ));
}

/**
 * Stands in for missing axes, in the order X, Y.
 */
const usualGravity = [0, -9.8] as const;

function Gravity({ game }: GameProps) {
  // Each axis falls back by itself: a stored [3] gives [3, -9.8], and anything that is not an
  // array gives [0, -9.8].
  const gravity = usualGravity.map((usual, axis) =>
    finiteOr(Array.isArray(game.gravity) ? game.gravity[axis] : undefined, usual),
  ) as [number, number];
  // Both sliders share the field 'gravity', so the name of the axis has to be the key. A change
  // writes the whole pair, with the other axis filled in: from [0, -9.8], setting X to 2 stores
  // [2, -9.8]. with() returns a copy and leaves the array of this render alone.
  return ['X', 'Y'].map((name, axis) => (
    <GameSlider
      key={name}
      row={{
        field: 'gravity',
        label: `Gravity ${name}`,
        fallback: 0,
        min: -20,
        max: 20,
        step: 0.05,
      }}
      stored={gravity[axis]}
      onChange={(value) => setGame({ gravity: gravity.with(axis, value) as [number, number] })}
    />
  ));
}
