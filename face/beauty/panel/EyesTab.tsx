/*
 * Edits the coloured lenses: on or off, colour and strength. The values come from the eyes part of
 * the shared beauty state, and edits return there as small patches. The switch and the clear
 * button change the same flag, which also unlocks the other controls. Colours committed in the
 * picker are remembered through the props that the panel passes in.
 */
import { Button } from '../../../ui/controls/Button';
import { ColourField } from '../../../ui/controls/ColourField';
import { Field } from '../../../ui/controls/Field';
import { Switch } from '../../../ui/controls/Switch';
import type { BeautyState } from '../beautyState';
import styles from './BeautyPanel.module.css';
import { BeautyNote, BeautySection } from './BeautySection';
import { BeautySlider } from './BeautySlider';
import { useBeauty, useBeautyEditing } from './beautyEditing';
import type { RecentColours } from './useRecentColours';

export function EyesTab({ recents, remember }: RecentColours) {
  const { change } = useBeautyEditing();
  const { enabled, colour, intensity } = useBeauty((state) => state.eyes);
  // Merges the patch into the state that change supplies, not into the values of this render.
  // Clearing the lenses thus flips only the flag: colour "#3f7fb5" and strength 0.5 stay in the
  // resulting state.
  const set = (eyes: Partial<BeautyState['eyes']>) =>
    change((state) => ({ ...state, eyes: { ...state.eyes, ...eyes } }));
  // The picker reports through two callbacks: onChange updates the lens, while onCommit just adds
  // to the recent colours.
  return (
    <>
      <BeautySection
        title="Eye lenses"
        keys="eyeColor"
        action={
          <Button
            reasonOnHover
            variant="quiet"
            disabled={!enabled}
            disabledReason="No lens is on."
            onClick={() => set({ enabled: false })}
          >
            Clear lenses
          </Button>
        }
      >
        <Field label="Lenses" hint="setEyeColor / removeEyeColoring">
          <Switch
            aria-label="Eye lenses"
            aria-labelledby={undefined}
            checked={enabled}
            onChange={(isOn) => set({ enabled: isOn })}
          />
        </Field>
        <Field label="Colour">
          <ColourField
            label="Eye lens colour"
            value={colour}
            onChange={(next) => set({ colour: next })}
            onCommit={remember}
            recents={recents}
            disabled={!enabled}
          />
        </Field>
        <BeautySlider
          label="Strength"
          hint="setEyeColorIntensity"
          value={intensity}
          onChange={(next) => set({ intensity: next })}
          disabled={!enabled}
        />
      </BeautySection>
      <div className={styles.box}>
        <strong>Lenses save into the package</strong>
        <p>
          Colour and strength are written as <code>metadata.beauty.eyeColor</code> and applied by
          every host: iOS, Android, web and desktop. What the preview shows is what an app shows
          that loads the <code>.kelvra</code> package.
        </p>
      </div>
      <BeautyNote>
        Lenses need both eyes in view. They switch off on their own when the face turns away.
      </BeautyNote>
    </>
  );
}
