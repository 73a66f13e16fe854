/*
 * Lets the author find a kind by typing, pick a recent one or browse the list. The query belongs
 * to the parent; on each render it is trimmed, lowercased and turned into the groups that the list
 * shows. Keys pressed in the search field work on those same groups, so Enter takes the first row
 * on screen and the down arrow moves into the list. The script kind is barred on all three routes
 * unless the shell is in Everything mode.
 */
import type { KeyboardEvent } from 'react';
import { Button } from '../../../ui/controls/Button';
import { EmptyState } from '../../../ui/controls/EmptyState';
import { SearchField } from '../../../ui/controls/SearchField';
import { DialogCard } from '../../../ui/modal/DialogCard';
import { useShellUi } from '../../../workbench/shellUi';
import {
  type CatalogueKindId,
  type LayerKindGroup,
  layerKindCatalogue,
  layerKinds,
} from '../layerKinds';
import styles from './AddLayerDialog.module.css';
import { LayerKindList } from './LayerKindList';
import { scriptKindLockedTitle } from './scriptKind';

interface LayerKindStepProps {
  readonly titleId: string;
  readonly noteId: string;
  readonly query: string;
  readonly onSearch: (query: string) => void;
  readonly recent: readonly CatalogueKindId[];
  readonly onClose: () => void;
  readonly onChoose: (kind: CatalogueKindId) => void;
}

/**
 * Kept outside the component so that its identity is stable: React calls a ref callback again when
 * it gets a new function, which would pull the focus back to the field on later renders.
 */
const takeFocus = (search: HTMLInputElement | null) => search?.focus();

/** Every kind of layer, with a search and the kinds chosen last. */
export function LayerKindStep(props: LayerKindStepProps) {
  const { titleId, noteId, query, onSearch, recent, onClose, onChoose } = props;
  const isLocked = useShellUi(({ mode }) => mode !== 'everything');
  // Trimmed but in the author's own case, for the "Nothing matches" title; only the matching uses
  // lowercase.
  const words = query.trim();
  // The texts are lowercased in kindsWith but the query is not, so it has to arrive in lowercase.
  // An empty query matches every kind and gives the whole catalogue.
  const groups = findKinds(words.toLowerCase());

  const leaveSearch = (event: KeyboardEvent<HTMLElement>) => {
    // Undefined when nothing matches, and Enter then does nothing.
    const [first] = groups.flatMap(({ kinds }) => kinds);
    if (event.key === 'ArrowDown') {
      event.preventDefault();
      // The handler sits on the wrapper of the field, so the list is looked up through their
      // shared parent. When nothing matches there is no listbox, and the optional calls let the
      // key pass without effect.
      const list = event.currentTarget.parentElement?.querySelector('[role="listbox"]');
      // Goes to the row that holds the tab stop, which need not be the first one.
      list?.querySelector<HTMLElement>('[tabindex="0"]')?.focus();
    } else if (
      event.key === 'Enter' &&
      words !== '' &&
      first &&
      !(first.id === 'script' && isLocked)
    ) {
      // The key would go on to press the button that opened the dialog.
      event.preventDefault();
      // Reached only with a typed query: without that condition, Enter in the untouched field
      // would add the first kind of the catalogue. A locked script is held back here because the
      // disabled state of its row does not cover this route.
      onChoose(first.id);
    }
  };

  return (
    <DialogCard
      width={540}
      title="Add a layer"
      titleId={titleId}
      subtitle={
        <span id={noteId}>
          Layers stack from the camera up. You can reorder compatible layers within their section.
        </span>
      }
      onClose={onClose}
    >
      {/* biome-ignore lint/a11y/noStaticElementInteractions: the keys are those of the field in it */}
      <div className={styles.search} onKeyDown={leaveSearch}>
        <SearchField
          searchRef={takeFocus}
          label="Search layer kinds"
          placeholder="Search — try “glasses”, “blur”, “lipstick”"
          value={query}
          onChange={onSearch}
        />
      </div>
      {recent.length > 0 && (
        <div className={styles.recent}>
          <span className={styles.caption}>Recent</span>
          {recent.map((id) => {
            // A script chosen earlier stays among the recent kinds after the mode changes, so its
            // button needs the lock too.
            const isOff = id === 'script' && isLocked;
            return (
              <Button
                key={id}
                disabled={isOff}
                title={isOff ? scriptKindLockedTitle : undefined}
                onClick={() => onChoose(id)}
              >
                {layerKinds.find((kind) => kind.id === id)?.label}
              </Button>
            );
          })}
        </div>
      )}
      {groups.length > 0 ? (
        // A new search starts again from its first entry.
        <LayerKindList key={words} groups={groups} isScriptLocked={isLocked} onChoose={onChoose} />
      ) : (
        <EmptyState
          className={styles.nothing}
          title={`Nothing matches “${words}”`}
          hint="Try a shorter word, or clear the search."
          action={
            <Button variant="quiet" onClick={() => onSearch('')}>
              Clear search
            </Button>
          }
        />
      )}
    </DialogCard>
  );
}

/** Words that begin like the query go first: "hat" is no part of "whatever". */
function findKinds(query: string): LayerKindGroup[] {
  // The space put before the text lets its first word match as well. Punctuation is not a word
  // border: "cube" misses ".cube" here and is found by the second pass.
  const byWord = kindsWith((text) => ` ${text}`.includes(` ${query}`));
  // The looser pass runs only when the first found nothing in the whole catalogue, so the two
  // kinds of match never mix. "ing" begins no word, for instance, and so falls through to
  // "looping" and "ring".
  return byWord.length > 0 ? byWord : kindsWith((text) => text.includes(query));
}

/**
 * Tests label, blurb and words one by one, so a query of several words must stand together in one
 * of them. Catalogue order is kept without ranking, and groups left empty are dropped so that no
 * bare heading shows.
 */
function kindsWith(matches: (text: string) => boolean): LayerKindGroup[] {
  return layerKindCatalogue
    .map(({ title, kinds }) => ({
      title,
      kinds: kinds.filter(({ label, blurb, words = '' }) =>
        [label, blurb, words].some((text) => matches(text.toLowerCase())),
      ),
    }))
    .filter(({ kinds }) => kinds.length > 0);
}
