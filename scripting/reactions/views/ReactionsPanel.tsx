/*
 * Shows the panel of project reactions: a header that is always there, and below it either the
 * list or an empty state, unless the panel is collapsed. Entries and the count of layer reactions
 * come from hooks, the collapsed flag from the shell store, and whether the add sheet is open from
 * local state. The outer component only keys the inner one by the project's opening, so local
 * state never carries over from one opening to the next.
 */
import { ChevronDown, ChevronUp, Plus } from 'lucide-react';
import { useState } from 'react';
import { openingOf } from '../../../document/session/openProject';
import { useProjectStore } from '../../../document/store/projectStore';
import { Button } from '../../../ui/controls/Button';
import { EmptyState } from '../../../ui/controls/EmptyState';
import { IconButton } from '../../../ui/controls/IconButton';
import { StatusPill } from '../../../ui/controls/StatusPill';
import { icon } from '../../../ui/icons/icon';
import { useShellUi } from '../../../workbench/shellUi';
import type { ReactionEntry } from '../reactionEntry';
import { useLayerReactionCount, useReactions } from '../useReactions';
import { AddReactionSheet } from './AddReactionSheet';
import { ReactionList } from './ReactionList';
import styles from './ReactionsPanel.module.css';

/**
 * The icon components are made once, outside of render. Made inside, each render would yield a new
 * component type and React would remount the icon.
 */
const PlusIcon = icon(Plus, 13);
const FoldIcon = icon(ChevronDown, 15);
const UnfoldIcon = icon(ChevronUp, 15);

/** The strip under the stage: everything that reacts, and what never will. */
export function ReactionsPanel() {
  // When this value changes, the key changes and React remounts everything below, which closes the
  // add sheet and drops the list's tab stop and failure text.
  const opening = useProjectStore(({ project }) => openingOf(project));
  return <OpenReactions key={opening} />;
}

/**
 * The add sheet stands outside the collapse check, so a reaction can also be added while only the
 * header shows. With no entries, the empty state has two texts: one points to the media layers if
 * they hold reactions, the other says how to get a first one.
 */
function OpenReactions() {
  const entries = useReactions();
  // Layer reactions aren't among the entries, so an empty list alone doesn't prove that nothing
  // reacts.
  const hasMore = useLayerReactionCount() > 0;
  // Kept in the shell store, not in local state, so it survives the remount when another project
  // opens.
  const isCollapsed = useShellUi((shell) => shell.reactionsCollapsed);
  const [isAdding, setAdding] = useState(false);
  // One element serves two places, the header and the empty state, and both buttons open the same
  // sheet.
  const add = <AddReactionButton onClick={() => setAdding(true)} />;

  return (
    <section aria-label="Reactions in this project" className={styles.panel}>
      <ReactionsHeader entries={entries} hasMore={hasMore} isCollapsed={isCollapsed} add={add} />
      {!isCollapsed &&
        (entries.length === 0 ? (
          <div className={styles.empty}>
            <EmptyState
              title={hasMore ? 'Only media layers react' : 'No reactions yet'}
              hint={
                hasMore
                  ? layerReactionsHint
                  : 'Configure a shader trigger, material reveal, animation, or script event and it will appear here.'
              }
              action={add}
            />
          </div>
        ) : (
          <ReactionList entries={entries} note={hasMore ? layerReactionsHint : undefined} />
        ))}
      {isAdding && <AddReactionSheet onClose={() => setAdding(false)} />}
    </section>
  );
}

const layerReactionsHint =
  'Media layers keep their reactions in their own settings: select the layer to see them.';

function AddReactionButton({ onClick }: { readonly onClick: () => void }) {
  // Selects a boolean instead of the project, so edits to the project don't render the button
  // again.
  const hasProject = useProjectStore(({ project }) => project !== null);
  return (
    <Button
      icon={<PlusIcon />}
      disabled={!hasProject}
      disabledReason={hasProject ? undefined : 'Open a project first.'}
      className={styles.add}
      onClick={onClick}
    >
      Add reaction
    </Button>
  );
}

interface ReactionsHeaderProps {
  readonly entries: readonly ReactionEntry[];
  /** Reactions exist that the list leaves to their layers. */
  readonly hasMore: boolean;
  readonly isCollapsed: boolean;
  readonly add: React.ReactNode;
}

/**
 * Stays visible when the panel is collapsed, and so does the count of reactions that won't fire.
 * The hint has three outcomes: how to edit when there are entries, a plain denial when nothing
 * reacts at all, and nothing when only layers hold reactions.
 */
function ReactionsHeader({ entries, hasMore, isCollapsed, add }: ReactionsHeaderProps) {
  const mode = useShellUi((shell) => shell.mode);
  // Automatic entries are left out even when unhealthy. Two broken configured entries and one
  // broken automatic one give 2.
  const dead = entries.filter(({ automatic, health }) => !automatic && !health.ok).length;
  return (
    <header className={styles.header}>
      <h2 className={styles.title}>Reactions in this project</h2>
      {mode === 'everything' && (
        <span className={styles.caption}>summary · configured on objects, shaders and scripts</span>
      )}
      {dead > 0 && <StatusPill tone="error">{dead} will not fire</StatusPill>}
      <span className={styles.hint}>
        {entries.length > 0
          ? 'Select a reaction to edit it where it is configured.'
          : !hasMore && 'Nothing reacts to anything yet.'}
      </span>
      <IconButton
        label={isCollapsed ? 'Show the reactions' : 'Collapse the reactions to a bar'}
        selected={!isCollapsed}
        className={styles.fold}
        onClick={() => useShellUi.getState().setReactionsCollapsed(!isCollapsed)}
      >
        {isCollapsed ? <UnfoldIcon /> : <FoldIcon />}
      </IconButton>
      {add}
    </header>
  );
}
