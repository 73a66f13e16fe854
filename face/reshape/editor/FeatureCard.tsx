/*
 * Shows one reshape feature with its name, intensity, stroke count and actions. What it displays
 * comes from the props, and every change goes to the editor's store under the feature's id, so the
 * card changes once its parent renders it with the new feature.
 */
import { type MouseEvent, useRef } from 'react';
import { pluralize } from '../../../base/pluralize';
import { Button } from '../../../ui/controls/Button';
import { Slider } from '../../../ui/controls/Slider';
import { Tooltip } from '../../../ui/controls/Tooltip';
import { useFocusHandover } from '../../../ui/focusHandover';
import type { Reshape2dFeature } from '../reshape2dAsset';
import { useReshape2dEditor } from '../reshapeEditor';
import styles from './FeatureCard.module.css';
import { FeatureName } from './FeatureName';

interface FeatureCardProps {
  readonly feature: Reshape2dFeature;
  /**
   * The place in the list, counted from 1. It is for display; edits go by the feature's id.
   */
  readonly number: number;
  /**
   * When false, data-active becomes undefined and React leaves the attribute out, so a style can
   * test for its mere presence.
   */
  readonly isActive: boolean;
}

/**
 * Clicks on the action buttons would otherwise bubble up to the card and select the feature as
 * well, even one that Delete has just removed.
 */
const stay = (event: MouseEvent) => event.stopPropagation();

/** One feature; a click on the card makes it the one that new strokes go to. */
export function FeatureCard({ feature, number, isActive }: FeatureCardProps) {
  const { id, name, intensity, symmetric, strokes } = feature;
  // Read without subscribing, since the card uses nothing but the store's actions. A value shown
  // from here would go stale.
  const editor = useReshape2dEditor.getState();
  const card = useRef<HTMLLIElement>(null);
  useFocusHandover(card);
  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents: the feature's name does the same for the keyboard
    <li
      ref={card}
      className={styles.card}
      data-active={isActive || undefined}
      onClick={() => editor.selectFeature(id)}
    >
      <div className={styles.line}>
        <span className={styles.number}>{number}</span>
        <FeatureName
          name={name}
          isActive={isActive}
          onRename={(typed) => editor.renameFeature(id, typed)}
        />
        <span className={styles.intensity}>{Math.round(intensity)}</span>
      </div>
      <Slider
        aria-label={`${name} intensity`}
        max={100}
        step={1}
        value={intensity}
        onChange={(value) => editor.setIntensity(id, value)}
        className={styles.slider}
      />
      <div className={styles.line}>
        <span className={styles.strokes}>{pluralize(strokes.length, 'stroke')}</span>
        {/* biome-ignore lint/a11y/noStaticElementInteractions: only keeps the buttons' clicks to them */}
        {/* biome-ignore lint/a11y/useKeyWithClickEvents: likewise */}
        <span className={styles.actions} onClick={stay}>
          <Tooltip text="Mirror strokes across the symmetry line">
            <Button
              variant="quiet"
              aria-pressed={symmetric}
              onClick={() => editor.setSymmetric(id, !symmetric)}
            >
              {symmetric ? 'Symmetric' : 'Free'}
            </Button>
          </Tooltip>
          <Button
            variant="quiet"
            disabled={strokes.length === 0}
            onClick={() => editor.clearFeature(id)}
          >
            Clear
          </Button>
          <Button variant="quiet" onClick={() => editor.removeFeature(id)}>
            Delete
          </Button>
        </span>
      </div>
    </li>
  );
}
