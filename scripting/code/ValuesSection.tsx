/*
 * Shows the parameters that an app can set, unfolds an editor under the chosen one, and lists
 * names that are used without a declaration. Adding and declaring both edit the manifest and then
 * open the row by name; the row itself appears when the new manifest arrives in `code`. State
 * holds names and not declarations, so the rows follow the manifest. The editor reports renames
 * and removals to keep the open name in step.
 */
import { useState } from 'react';
import { describeParameter, parameterTypeLabel } from '../../document/parameters/describeParameter';
import { declareParameterFromUse } from '../../document/parameters/editParameters';
import { describeParameterUses } from '../../document/parameters/indexParameterUses';
import {
  type DeclaredParameter,
  uniqueParameterName,
} from '../../document/parameters/parameterDeclaration';
import { editManifest } from '../../document/store/editManifest';
import { Button } from '../../ui/controls/Button';
import { EmptyState } from '../../ui/controls/EmptyState';
import { IconButton } from '../../ui/controls/IconButton';
import { ListRow } from '../../ui/controls/ListRow';
import { StatusPill } from '../../ui/controls/StatusPill';
import styles from './CodePanel.module.css';
import { PlusIcon } from './codeIcons';
import { addValue } from './newValue';
import { PanelNote, PanelSection } from './PanelSection';
import { ParameterEditor } from './ParameterEditor';
import { RowList } from './RowList';
import type { ProjectCode } from './useProjectCode';

/** The runtime parameters that a host app can set. */
export function ValuesSection({ code }: { readonly code: ProjectCode }) {
  const { declarations, uses } = code;
  // Null means that no row is open. A name with no matching declaration opens nothing, so it may
  // be set before the new row has arrived in the props.
  const [openName, setOpenName] = useState<string | null>(null);
  /** One that was just added, and waits for its real name. */
  const [newName, setNewName] = useState<string | null>(null);
  // Undeclared names count as content, so a filter that only uses names without declaring them
  // gets their cards and not the empty state.
  const isEmpty = declarations.length === 0 && uses.undeclared.length === 0;

  const add = () =>
    editManifest((manifest) => {
      // The name is derived from the manifest being edited, so it is known only inside the
      // callback. That is why state is set here: the open row, the new row and the added entry
      // must carry the same name.
      const name = uniqueParameterName(manifest);
      setOpenName(name);
      // Not cleared later, so a value that still has its generated name gets the focus again when
      // it is reopened. Once renamed, it no longer matches.
      setNewName(name);
      return addValue(manifest, name);
    });
  // The name is already in use in the filter, so the row is opened but not marked as new, and the
  // editor does not select the name to be typed over.
  const declare = (name: string) => {
    editManifest((manifest) => declareParameterFromUse(manifest, name, uses));
    setOpenName(name);
  };

  return (
    <PanelSection
      title="Values your app can set"
      action={
        <IconButton label="Add a value" title="Add a value" onClick={add}>
          <PlusIcon />
        </IconButton>
      }
    >
      {isEmpty && (
        <EmptyState
          title="Nothing is exposed yet"
          hint="Add a value and an app can set it while the filter runs."
        />
      )}
      {declarations.length > 0 && (
        <RowList label="Values your app can set" items={declarations}>
          {(declared, isTabStop, choose) => {
            // A name can occur twice among the declarations, so the row is keyed by the pointer,
            // while the name serves for looking up uses and for the open state.
            const { name } = declared.decl;
            const isOpen = name === openName;
            return (
              <div key={declared.pointer} role="presentation">
                <ValueRow
                  declared={declared}
                  usedBy={describeParameterUses(uses, name)}
                  isOpen={isOpen}
                  isTabStop={isTabStop}
                  onSelect={() => {
                    choose();
                    // Pressing the open row closes it. Opening another replaces the name, and
                    // since the editor exists only under an open row, the former one unmounts
                    // along with any draft in it.
                    setOpenName(isOpen ? null : name);
                  }}
                />
                {isOpen && (
                  <ParameterEditor
                    declared={declared}
                    code={code}
                    isNew={name === newName}
                    onRenamed={setOpenName}
                    onRemoved={() => setOpenName(null)}
                  />
                )}
              </div>
            );
          }}
        </RowList>
      )}
      {uses.undeclared.length > 0 && (
        <>
          <p className={styles.caption}>Used but never declared</p>
          {uses.undeclared.map(({ name, uses: places }) => (
            <div key={name} className={styles.card}>
              <div className={styles.cardTitle}>
                <code>{name}</code>
                <Button variant="quiet" onClick={() => declare(name)}>
                  Declare it
                </Button>
              </div>
              <PanelNote>
                {[...new Set(places.map(({ label }) => label))].join(' · ')} reads this name, and
                nothing declares it — so it works on device but no app can discover it.
              </PanelNote>
            </div>
          ))}
        </>
      )}
      <PanelNote>
        Names are what your developer calls. Renaming one breaks whatever used the old name.
      </PanelNote>
    </PanelSection>
  );
}

interface ValueRowProps {
  readonly declared: DeclaredParameter;
  /**
   * A finished phrase that names the places. Undefined or empty brings up the warning pill
   * instead.
   */
  readonly usedBy: string | undefined;
  readonly isOpen: boolean;
  readonly isTabStop: boolean;
  readonly onSelect: () => void;
}

/**
 * Selected and expanded are one fact here: the row whose editor is unfolded is the selected one.
 * The tab stop is separate, so a closed row can hold it.
 */
function ValueRow({ declared: { decl }, usedBy, isOpen, isTabStop, onSelect }: ValueRowProps) {
  return (
    <ListRow
      tabbable={isTabStop}
      selected={isOpen}
      aria-expanded={isOpen}
      label={
        <span className={styles.rowLabel}>
          <code>{decl.name}</code>
          <StatusPill shape="tag">{parameterTypeLabel(decl)}</StatusPill>
        </span>
      }
      secondary={<code>{describeParameter(decl)}</code>}
      trailing={
        usedBy ? (
          <span title={usedBy} className={styles.usedBy}>
            {usedBy}
          </span>
        ) : (
          <StatusPill tone="warning">nothing uses it</StatusPill>
        )
      }
      onSelect={onSelect}
    />
  );
}
