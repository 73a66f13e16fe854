/*
 * Lists the mask's layers with the settings of the active one below, or offers two ways to start
 * when there are none. The document and the active layer's id come from the mask editor's store,
 * and a paint layer is added there directly. Artwork needs a picture first, so that wish goes up
 * to the parent, which opens the chooser.
 */
import { Button } from '../../ui/controls/Button';
import { IconButton } from '../../ui/controls/IconButton';
import { useRovingRows } from '../../ui/controls/rovingRows';
import { StatusPill } from '../../ui/controls/StatusPill';
import { findMaskLayer, maskLayersTopFirst } from '../mask/maskDocument';
import { useMaskEditor } from '../mask/maskEditor';
import type { ArtworkRequest } from './MaskAssetChooser';
import styles from './MaskContents.module.css';
import { MaskLayerRow } from './MaskLayerRow';
import { MaskLayerSettings } from './MaskLayerSettings';
import { MaskBrushIcon, MaskImageIcon } from './maskIcons';
import { useSuccessorFocus } from './useSuccessorFocus';

/**
 * Also the props of the column around the list, which passes them on unchanged.
 */
export interface MaskContentsProps {
  /**
   * Called with an artwork request for a new layer, or with a replace request that carries the
   * active layer's id.
   */
  readonly onChooseArtwork: (request: ArtworkRequest) => void;
  /**
   * Handed on to the settings, where the base layer offers it.
   */
  readonly onLeave: () => void;
}

/** The layers, and the settings of the one that is chosen. */
export function MaskContentsList({ onChooseArtwork, onLeave }: MaskContentsProps) {
  const doc = useMaskEditor((editor) => editor.doc);
  const activeLayerId = useMaskEditor((editor) => editor.activeLayerId);
  // Read without subscribing: the action is called, not shown, so it needs no render of its own.
  const { addPaintLayer } = useMaskEditor.getState();
  const layers = maskLayersTopFirst(doc);
  // When no layer has the active id, no row is marked and the settings stay away.
  const active = findMaskLayer(doc, activeLayerId);
  // Only the key handling is taken from here. The tab stop follows the active layer instead.
  const rows = useRovingRows({ count: layers.length });
  // Finds the layer by identity, so both lookups must return the document's own objects: a copy
  // would give -1 and leave no row for the Tab key. With the second of three rows active this is
  // 1.
  const tabStop = active ? layers.indexOf(active) : 0;

  // The button that added the first layer goes with it, and one that removed a layer with that one.
  const contents = useSuccessorFocus(layers.length);

  return (
    <>
      <header className={styles.head}>
        <h3 className={styles.title}>Mask contents</h3>
        <IconButton
          label="Add a paint layer"
          title="Add a paint layer"
          onClick={() => addPaintLayer()}
        >
          <MaskBrushIcon size={15} />
        </IconButton>
        <IconButton
          label="Add artwork — image or video"
          title="Add artwork — image or video"
          onClick={() => onChooseArtwork({ kind: 'artwork' })}
        >
          <MaskImageIcon size={15} />
        </IconButton>
      </header>
      {layers.length > 0 ? (
        <>
          <div
            ref={contents}
            role="listbox"
            tabIndex={-1}
            aria-label="Mask contents"
            className={styles.list}
            onKeyDown={rows.handleKey}
          >
            {layers.map((layer, index) => (
              <MaskLayerRow
                key={layer.id}
                layer={layer}
                isActive={layer === active}
                isTabStop={index === tabStop}
              />
            ))}
          </div>
          <p className={styles.note}>
            Paint and artwork layers live together. Studio composites them top-down and builds the
            one texture the SDK reads.
          </p>
          {active && (
            <MaskLayerSettings
              layer={active}
              onReplace={() => onChooseArtwork({ kind: 'replace', layerId: active.id })}
              onLeave={onLeave}
            />
          )}
        </>
      ) : (
        <div ref={contents} className={styles.empty}>
          <StatusPill shape="tag">Nothing here yet</StatusPill>
          <p className={styles.emptyText}>
            Choose a square transparent image or video, then position it on the face UV — or start
            painting.
          </p>
          <Button variant="primary" onClick={() => addPaintLayer()}>
            Start painting
          </Button>
          <Button onClick={() => onChooseArtwork({ kind: 'artwork' })}>Choose a file</Button>
        </div>
      )}
    </>
  );
}
