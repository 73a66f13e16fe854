/*
 * Draws the controls through which a shader's files are connected: a card for an input that exists
 * and a row for adding another. Both offer the candidates they are given and turn the chosen id
 * back into its asset before they call the parent. Neither keeps any state, so a choice shows only
 * once the parent passes new props.
 */
import type { ReactNode } from 'react';
import type { ProjectAsset } from '../../../document/projectRecord';
import { Button } from '../../../ui/controls/Button';
import { Menu } from '../../../ui/controls/Menu';
import { Select } from '../../../ui/controls/Select';
import { StatusPill } from '../../../ui/controls/StatusPill';
import { assetMedia, mediaNotes } from '../../draft/draftAssets';
import styles from './ShaderSidePanel.module.css';

/**
 * Colour tables are named before the media is looked at, so they aren't labelled as plain
 * pictures.
 */
export const noteOfAsset = (asset: ProjectAsset) =>
  asset.type === 'lut' ? 'LUT' : mediaNotes[assetMedia(asset)];

interface InputCardProps {
  readonly name: string;
  /** What is connected, in a word. */
  readonly state: string | undefined;
  /** Says so when nothing is. */
  readonly missing: string;
  readonly candidates: readonly ProjectAsset[];
  /**
   * Undefined where no file is connected; the select then has no value and shows the placeholder.
   */
  readonly connectedId: string | undefined;
  readonly label: string;
  readonly placeholder: string;
  readonly onConnect: (asset: ProjectAsset) => void;
  /**
   * Extra controls of the caller, drawn below the select.
   */
  readonly children?: ReactNode;
}

/** One sampler and the file behind it. */
export function InputCard(props: InputCardProps) {
  const { name, state, missing, candidates, connectedId, label, placeholder, onConnect } = props;
  return (
    <div className={styles.card}>
      <div className={styles.head}>
        <span className={styles.name}>{name}</span>
        {state ? (
          <StatusPill shape="tag">{state}</StatusPill>
        ) : (
          <StatusPill tone="warning">{missing}</StatusPill>
        )}
      </div>
      <Select
        className={styles.select}
        aria-label={label}
        placeholder={placeholder}
        value={connectedId}
        options={candidates.map((asset) => ({
          value: asset.id,
          label: asset.name,
          note: noteOfAsset(asset),
        }))}
        onChange={(id) => {
          const asset = candidates.find((candidate) => candidate.id === id);
          // Choosing the file that is already connected does nothing, which spares the project an
          // edit without effect.
          if (asset && id !== connectedId) onConnect(asset);
        }}
      />
      {props.children}
    </div>
  );
}

interface AddInputProps {
  readonly label: string;
  readonly candidates: readonly ProjectAsset[];
  /** Why no file in the project can be added. */
  readonly existingReason?: string;
  /**
   * Separate from the reason above, because a project without files can still import one, while a
   * full list stops both.
   */
  readonly importReason?: string;
  readonly onAdd: (asset: ProjectAsset) => void;
  readonly onImport: () => void;
}

/**
 * A button is disabled by any reason other than undefined, even an empty one, so callers must
 * leave the reason out when adding is allowed.
 */
export function AddInput(props: AddInputProps) {
  const { label, candidates, existingReason, importReason, onAdd, onImport } = props;
  return (
    <div className={styles.row}>
      <Menu
        label={label}
        align="start"
        width={260}
        items={candidates.map((asset) => ({
          value: asset.id,
          label: asset.name,
          note: noteOfAsset(asset),
        }))}
        onSelect={(id) => {
          const asset = candidates.find((candidate) => candidate.id === id);
          if (asset) onAdd(asset);
        }}
      >
        <Button disabled={existingReason !== undefined} disabledReason={existingReason}>
          Add existing
        </Button>
      </Menu>
      <Button
        disabled={importReason !== undefined}
        disabledReason={importReason}
        onClick={onImport}
      >
        Import and add
      </Button>
    </div>
  );
}
