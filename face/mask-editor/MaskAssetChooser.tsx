/*
 * Lets the author pick one of the project's images and routes the pick by the kind of the request:
 * a new artwork layer, another picture for an existing layer, or a stamp for the brush. The rows
 * come from the project store. Choosing one closes the dialog first, and the loading goes on in a
 * plain function that needs nothing from the component. That function works on the mask editor's
 * store directly.
 */
import { useMemo } from 'react';
import type { ProjectAsset } from '../../document/projectRecord';
import { useProjectStore } from '../../document/store/projectStore';
import { ListRow } from '../../ui/controls/ListRow';
import { useRovingRows } from '../../ui/controls/rovingRows';
import { DialogCard } from '../../ui/modal/DialogCard';
import { ModalOverlay } from '../../ui/modal/ModalOverlay';
import { loadBrushStamp } from '../mask/brushTips';
import { useMaskEditor } from '../mask/maskEditor';
import { loadCachedImage, maskImageLayerKey } from '../mask/maskImages';
import { listMaskArtwork } from '../mask/maskTexture';
import styles from './MaskAssetChooser.module.css';

/** What a picture of the project is chosen for. */
export type ArtworkRequest =
  { readonly kind: 'artwork' | 'stamp' } | { readonly kind: 'replace'; readonly layerId: string };

/**
 * Keyed by every kind of request, so a new kind doesn't compile until it has a title.
 */
const titles: Readonly<Record<ArtworkRequest['kind'], string>> = {
  artwork: 'Choose artwork',
  replace: 'Choose a replacement',
  stamp: 'Choose a stamp',
};

/** Gives the first row the focus, which the dialog would else give to its close button. */
const takeFocus = (row: HTMLElement | null) => row?.focus();

interface MaskAssetChooserProps {
  readonly request: ArtworkRequest;
  readonly onClose: () => void;
}

export function MaskAssetChooser({ request, onClose }: MaskAssetChooserProps) {
  const project = useProjectStore((store) => store.project);
  // Without a project the list is empty, and the dialog shows its hint in place of rows.
  const assets = useMemo(() => (project ? listMaskArtwork(project) : []), [project]);
  const { tabStop, setTabStop, handleKey } = useRovingRows({ count: assets.length });
  const title = titles[request.kind];

  const choose = (asset: ProjectAsset) => {
    // Closing comes first, so the dialog doesn't wait for the decoding. The request and the asset
    // travel on as arguments.
    onClose();
    void use(request, asset);
  };
  // Sizes are rounded to whole KB with a floor of 1: 2600 bytes show as 3 KB, 300 bytes or missing
  // data as 1 KB.
  return (
    <ModalOverlay onClose={onClose} labelledBy="mask-asset-chooser">
      <DialogCard
        title={title}
        titleId="mask-asset-chooser"
        width={420}
        scrollBody
        onClose={onClose}
      >
        {assets.length > 0 ? (
          <div
            role="listbox"
            tabIndex={-1}
            aria-label={title}
            className={styles.list}
            onKeyDown={handleKey}
          >
            {assets.map((asset, index) => (
              <ListRow
                key={asset.id}
                ref={index === 0 ? takeFocus : undefined}
                label={asset.name}
                secondary={`${Math.max(1, Math.round((asset.data?.length ?? 0) / 1024))} KB`}
                tabbable={index === tabStop}
                onFocus={() => setTabStop(index)}
                onSelect={() => choose(asset)}
              />
            ))}
          </div>
        ) : (
          <p className={styles.none}>
            This project has no images yet. Add one in Files and it appears here.
          </p>
        )}
      </DialogCard>
    </ModalOverlay>
  );
}

async function use(request: ArtworkRequest, { id, name, data, metadata }: ProjectAsset) {
  const { addArtworkLayer, patchLayer, setBrush } = useMaskEditor.getState();
  // A picture that can't be decoded becomes a layer all the same: the build says what is wrong.
  const bytes = data ?? new Uint8Array();
  if (request.kind === 'stamp') {
    // The brush keeps its present stamp when the load reports failure.
    if (await loadBrushStamp(id, bytes, metadata.mimeType)) setBrush({ stampId: id });
    return;
  }
  await loadCachedImage(maskImageLayerKey({ assetId: id }), bytes, metadata.mimeType);
  // The editor may have closed during the wait, so this reads the store afresh.
  if (!useMaskEditor.getState().isReady) return;
  // A replacement hands over only the asset and its name, and leaves the layer's blend and opacity
  // out of the patch.
  if (request.kind === 'artwork') addArtworkLayer(id, name);
  else if (request.kind === 'replace') patchLayer(request.layerId, { assetId: id, name });
}
