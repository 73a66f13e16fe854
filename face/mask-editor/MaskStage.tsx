/*
 * Lays out the toolbar, the rebuild alert and one or both views of the mask. The chosen view, the
 * face guide and painting in the preview live in the shared store, while the fit, reset and zoom
 * numbers are local to this component. Commands go down to the views as counters, and the zoom
 * comes back up from the flat view through a callback. Controls that belong to a hidden view are
 * hidden with it.
 */
import { useState } from 'react';
import { Button } from '../../ui/controls/Button';
import { useBelowWideBreakpoint, wideBreakpoint } from '../../ui/controls/breakpoints';
import { SegmentedControl } from '../../ui/controls/SegmentedControl';
import { useMaskEditor } from '../mask/maskEditor';
import type { MaskView } from '../mask/maskEditorState';
import type { ArtworkRequest } from './MaskAssetChooser';
import { MaskFaceView } from './MaskFaceView';
import { MaskRebuildPanel } from './MaskRebuildPanel';
import styles from './MaskStage.module.css';
import { MaskUvView } from './MaskUvView';

interface MaskStageProps {
  /**
   * Opens the choice of artwork. From here it is called with a "replace" request for the layer
   * that the rebuild alert names.
   */
  readonly onChooseArtwork: (request: ArtworkRequest) => void;
}

export function MaskStage({ onChooseArtwork }: MaskStageProps) {
  // Counts presses of Fit. The flat view fits itself whenever the number differs from the last
  // one, so 0 to 1 and 1 to 2 both ask for the same thing and the value itself means nothing.
  const [fits, setFits] = useState(0);
  // The same kind of counter, handed to the face view by Reset view.
  const [resets, setResets] = useState(0);
  // Percent as last told by the flat view, which owns the real scale. It starts at 100 to agree
  // with that view's starting scale of 1, and setting it here would change the label but not the
  // picture.
  const [zoom, setZoom] = useState(100);
  const isNarrow = useBelowWideBreakpoint();
  // The stored choice, which may differ from what is shown: "both" in a narrow window is shown as
  // "face", so the flat view isn't mounted and Fit and the percentage go away. Use the derived
  // value below for layout, not this one.
  const view = useMaskEditor((editor) => editor.view);
  const faceGuide = useMaskEditor((editor) => editor.faceGuide);
  const alsoPaintInPreview = useMaskEditor((editor) => editor.alsoPaintInPreview);
  const { setView, setFaceGuide, setAlsoPaintInPreview } = useMaskEditor.getState();
  // The choice itself stays, for when the window is wide again.
  const shown = isNarrow && view === 'both' ? 'face' : view;

  return (
    <div className={styles.stage}>
      <div className={styles.toolbar}>
        <SegmentedControl
          aria-label="Which view"
          value={shown}
          onChange={(value) => setView(value as MaskView)}
          items={[
            { value: 'both', label: 'Side by side', disabled: isNarrow },
            { value: 'face', label: 'On the face' },
            { value: 'uv', label: 'Flat UV' },
          ]}
        />
        {shown !== 'face' && (
          <>
            <Button variant="quiet" onClick={() => setFits(fits + 1)}>
              Fit
            </Button>
            <span className={styles.zoom}>{zoom}%</span>
          </>
        )}
        {shown !== 'uv' && (
          <Button variant="quiet" onClick={() => setResets(resets + 1)}>
            Reset view
          </Button>
        )}
        <span className={styles.keys}>
          <kbd>Space</kbd> or middle-drag pan <kbd>Alt</kbd> orbit <kbd>Wheel</kbd> zoom
        </span>
        <span className={styles.toggles}>
          {isNarrow && (
            <span className={styles.hint}>
              Side by side needs more than {wideBreakpoint}px of width
            </span>
          )}
          {shown !== 'face' && (
            <Button
              variant="quiet"
              aria-pressed={faceGuide}
              onClick={() => setFaceGuide(!faceGuide)}
            >
              {faceGuide ? 'Face guide on' : 'Face guide off'}
            </Button>
          )}
          <Button
            variant="quiet"
            aria-pressed={alsoPaintInPreview}
            title="Strokes made here also land in the main preview while it is running"
            onClick={() => setAlsoPaintInPreview(!alsoPaintInPreview)}
          >
            Also paint in the main preview
          </Button>
        </span>
      </div>
      <MaskRebuildPanel onReplace={(layerId) => onChooseArtwork({ kind: 'replace', layerId })} />
      <div className={styles.views}>
        {shown !== 'uv' && <MaskFaceView resetNonce={resets} />}
        {shown !== 'face' && <MaskUvView fitNonce={fits} onZoom={setZoom} />}
      </div>
    </div>
  );
}
