/*
 * Lists the filter's Lua scripts with their lint errors and marks the one that starts with the
 * filter. That script is looked up once per render; the rows are compared with it, and its source
 * feeds the card of text slots. Choosing a row asks for the script editor through a request store,
 * so no source is edited here. The only state is whether the API listing is unfolded.
 */
import { TriangleAlert } from 'lucide-react';
import { useState } from 'react';
import { fileBaseName } from '../../base/paths';
import { pluralize } from '../../base/pluralize';
import { isGame } from '../../document/manifest/gameType';
import type { ScriptFile } from '../../document/parameters/parameterUse';
import { findGameScript } from '../../document/rules/gameScript';
import { addScript } from '../../import/add-layer/addScript';
import { Button } from '../../ui/controls/Button';
import { EmptyState } from '../../ui/controls/EmptyState';
import { IconButton } from '../../ui/controls/IconButton';
import { ListRow } from '../../ui/controls/ListRow';
import { StatusPill } from '../../ui/controls/StatusPill';
import { icon } from '../../ui/icons/icon';
import { useScriptEditorRequest } from '../editor/scriptEditorRequest';
import type { LuaLintIssue } from '../lua/lintLuaGameScript';
import { FromTemplateButton } from '../lua/views/FromTemplateButton';
import { useScriptProblems } from '../lua/views/useScriptProblems';
import styles from './CodePanel.module.css';
import { PlusIcon } from './codeIcons';
import { GameTextBox } from './GameTextBox';
import { LuaApiListing } from './LuaApiListing';
import { lineCount } from './lineCount';
import { PanelNote, PanelSection } from './PanelSection';
import { RowList } from './RowList';
import type { ProjectCode } from './useProjectCode';

const ProblemIcon = icon(TriangleAlert, 12);

export function ScriptsSection({
  code: { manifest, assets, files },
}: {
  readonly code: ProjectCode;
}) {
  const [showsApi, setShowsApi] = useState(false);
  // A file counts as a script only if the asset with the same id has the type `script`; its
  // extension plays no part.
  const scripts = files.filter(({ id }) =>
    assets.some((asset) => asset.id === id && asset.type === 'script'),
  );
  // Undefined for an effect, and then no row is marked as running and the card of text slots is
  // absent. The rows compare by reference, so the mark depends on this being an element of
  // `scripts`.
  const running = isGame(manifest) ? findGameScript(manifest, scripts) : undefined;

  return (
    <PanelSection
      title="Scripts"
      note="ordinary Lua — runs when the filter is a game"
      action={
        <IconButton label="New script" title="Add a Lua script to this filter" onClick={addScript}>
          <PlusIcon />
        </IconButton>
      }
    >
      {scripts.length === 0 ? (
        <EmptyState
          title="No scripts"
          hint="Add one with the + above, or import a .lua file from the Files tab."
        />
      ) : (
        <RowList label="Scripts" items={scripts}>
          {(script, isTabStop, choose) => (
            <ScriptRow
              key={script.id}
              script={script}
              manifest={manifest}
              runs={script === running}
              isTabStop={isTabStop}
              onSelect={() => {
                // Moves the list's tab stop to this row before the editor is asked for, so that
                // Tab later comes back to the row last used.
                choose();
                useScriptEditorRequest.getState().openEditor(script.id);
              }}
            />
          )}
        </RowList>
      )}
      {running && <GameTextBox manifest={manifest} script={running.text} />}
      <div className={styles.buttons}>
        <FromTemplateButton />
        <Button onClick={() => setShowsApi(!showsApi)} aria-expanded={showsApi}>
          {showsApi ? 'Hide the Lua API' : 'Lua API'}
        </Button>
        <Button
          disabled
          disabledReason="Scripts start with the filter, in the preview and on the device. Nothing here can start one."
        >
          Run again
        </Button>
      </div>
      {showsApi && <LuaApiListing />}
      <PanelNote>
        Only <code>game.script</code> is executed, in the preview and on the device. A run state
        here would be a guess, so the badge says what the manifest says instead.
      </PanelNote>
    </PanelSection>
  );
}

interface ScriptRowProps {
  readonly script: ScriptFile;
  readonly manifest: ProjectCode['manifest'];
  /**
   * False for each row when the filter is not a game, whatever the script contains.
   */
  readonly runs: boolean;
  readonly isTabStop: boolean;
  readonly onSelect: () => void;
}

function ScriptRow({ script, manifest, runs, isTabStop, onSelect }: ScriptRowProps) {
  const { path, text } = script;
  // The hook runs once per row, which is why a row is a component: called from the list's render
  // callback, the number of hooks would change with the number of scripts. Issues below the
  // severity `error` are dropped here, so a script with warnings alone shows no problem.
  const errors = useScriptProblems(text, manifest).filter(({ severity }) => severity === 'error');
  return (
    <div role="presentation">
      <ListRow
        tabbable={isTabStop}
        label={<code>{fileBaseName(path)}</code>}
        secondary={`${runs ? 'Starts the filter' : 'Ships, but nothing runs it'} · ${lineCount(text)}`}
        trailing={<RunState problems={errors.length} runs={runs} />}
        onSelect={onSelect}
      />
      {errors.slice(0, 2).map((problem, index) => (
        <Problem key={index} problem={problem} />
      ))}
    </div>
  );
}

function RunState({ problems, runs }: { readonly problems: number; readonly runs: boolean }) {
  // Errors take precedence over the run state: the running script with 3 errors shows "3 problems"
  // in place of "runs on start", while the line under its name still says that it starts the
  // filter. The number covers all errors, though the row spells out two at most.
  if (problems > 0) return <StatusPill tone="error">{pluralize(problems, 'problem')}</StatusPill>;
  return runs ? (
    <StatusPill tone="good">runs on start</StatusPill>
  ) : (
    <StatusPill>never runs</StatusPill>
  );
}

/**
 * An issue can come without a line, and then the message stands alone. The test is against
 * undefined, so a line of 0 would still be printed.
 */
function Problem({ problem: { line, message } }: { readonly problem: LuaLintIssue }) {
  return (
    <p className={styles.problem}>
      <ProblemIcon />
      <span>
        {line !== undefined && `line ${line} — `}
        {message}
      </span>
    </p>
  );
}
