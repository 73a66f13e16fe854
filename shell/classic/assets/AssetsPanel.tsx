/*
 * Lists the open project's assets as cards below two import buttons, and lets the author select,
 * hide or remove them there. The list is read from the project store by subscription, so an import
 * or a removal comes back as a new list and no copy is kept here. The selection lives apart from
 * it, in the viewport store, as one asset id that models and sounds share. Clicks reach both
 * stores through getState, since handlers need the state of that moment and no subscription.
 */
import { Eye, EyeOff, Trash2 } from 'lucide-react';
import type { ProjectAsset } from '../../../document/projectRecord';
import { useProjectStore } from '../../../document/store/projectStore';
import { useAssetShown } from '../../../document/store/useAssetShown';
import { useViewportStore } from '../../../scene/viewport/viewportStore';
import { Button } from '../../../ui/controls/Button';
import { IconButton } from '../../../ui/controls/IconButton';
import { icon } from '../../../ui/icons/icon';
import styles from './AssetsPanel.module.css';
import { importAsset, importPngSequence } from './importAsset';

const EyeIcon = icon(Eye, 14);
const EyeOffIcon = icon(EyeOff, 14);
const RemoveIcon = icon(Trash2, 14);

/** Every file of the project; models and sounds can be selected. */
export function AssetsPanel() {
  // The fallback stands outside the selector on purpose: an empty array made inside it would be a
  // new value on each read, which the store would take for a change.
  const assets = useProjectStore(({ project }) => project?.assets) ?? [];
  return (
    <div className={styles.panel}>
      <div className={styles.imports}>
        <Button title="Import a model, texture, LUT, font, audio or script" onClick={importAsset}>
          Import Asset
        </Button>
        <Button title="Import a folder containing PNG sequence frames" onClick={importPngSequence}>
          PNG Sequence
        </Button>
      </div>
      {assets.length === 0 ? (
        <p className={styles.empty}>No assets yet — import above, or drop files anywhere.</p>
      ) : (
        <ul className={styles.cards}>
          {assets.map((asset) => (
            <AssetCard key={asset.id} asset={asset} />
          ))}
        </ul>
      )}
    </div>
  );
}

function AssetCard({ asset }: { readonly asset: ProjectAsset }) {
  const { id, name, type } = asset;
  // The selector yields a boolean, so a new selection changes the result for the card that gains
  // it and the one that loses it, not for the rest.
  const isSelected = useViewportStore((view) => view.selectedModelAssetId === id);
  // This doubles as the visibility that the eye asks for: a hidden model passes true and is shown,
  // a shown one passes false.
  const isHidden = !useAssetShown(asset);
  const isSelectable = type === 'model' || type === 'audio';
  const eyeLabel = isHidden ? 'Show model' : 'Hide model';
  const text = (
    <>
      <span className={styles.name} data-dimmed={isHidden}>
        {name}
      </span>
      <span className={styles.kind}>{describe(asset)}</span>
    </>
  );
  return (
    <li className={styles.card} data-selected={isSelected}>
      {type === 'model' && (
        <IconButton
          label={eyeLabel}
          title={eyeLabel}
          onClick={() => useProjectStore.getState().setAssetVisibility(id, isHidden)}
        >
          {isHidden ? <EyeOffIcon /> : <EyeIcon />}
        </IconButton>
      )}
      {isSelectable ? (
        <button
          type="button"
          title={name}
          aria-pressed={isSelected}
          className={styles.select}
          onClick={() =>
            useViewportStore.getState().setSelectedModelAssetId(isSelected ? null : id)
          }
        >
          {text}
        </button>
      ) : (
        <div title={name} className={styles.plain}>
          {text}
        </div>
      )}
      <IconButton label={`Remove ${name}`} title="Remove asset" onClick={() => remove(asset)}>
        <RemoveIcon />
      </IconButton>
    </li>
  );
}

/**
 * Sequences are measured in frames, other files in rounded kilobytes: 1536 bytes read as 2KB, and
 * a missing size or one below 512 bytes as 0KB.
 */
function describe({ type, frameCount = 0, metadata }: ProjectAsset): string {
  const size =
    type === 'sequence' ? `${frameCount}f` : `${Math.round((metadata.fileSize ?? 0) / 1024)}KB`;
  return `${type} • ${size}`;
}

function remove({ id, name }: ProjectAsset): void {
  if (window.confirm(`Remove "${name}"?`)) useProjectStore.getState().removeAsset(id);
}
