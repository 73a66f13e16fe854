/*
 * Lays out the skin sliders in three groups, with a tone picker that appears once foundation is
 * above zero. Each control selects its own piece of the skin state and writes back a copy with one
 * field replaced. The foundation colour is kept apart from the numeric levels throughout: it has
 * no slider, does not count as a change for the reset button, and outlives a reset.
 */
import { Button } from '../../../ui/controls/Button';
import { ColourField } from '../../../ui/controls/ColourField';
import { Field } from '../../../ui/controls/Field';
import { defaultBeautyState, type SkinState } from '../beautyState';
import { BeautyNote, BeautySection } from './BeautySection';
import { BeautySlider } from './BeautySlider';
import { useBeauty, useBeautyEditing } from './beautyEditing';

/**
 * Leaves out the colour, so that a slider can't be bound to a field that is not a level.
 */
type SkinLevel = Exclude<keyof SkinState, 'foundationColour'>;

/**
 * Built once and shared; ResetSkin spreads it into a new object instead of putting it into the
 * state itself.
 */
const untouched = defaultBeautyState().skin;
/**
 * Takes the colour out before the comparison. With all levels at 0 and a tone picked, the skin
 * still counts as untouched; smoothing at 0.1 is enough to change that.
 */
const isUntouched = ({ foundationColour: _, ...levels }: SkinState) =>
  Object.values(levels).every((level) => level === 0);

export function SkinTab() {
  return (
    <>
      <BeautySection
        title="Skin"
        keys="skinSmoothing · skinWhitening · teethWhitening · sharpening"
        action={<ResetSkin />}
      >
        <SkinSlider level="smoothing" label="Smoothing" />
        <SkinSlider level="brightening" label="Brightening" />
        <SkinSlider level="teeth" label="Teeth" />
        <SkinSlider level="sharpening" label="Sharpening" />
      </BeautySection>
      <BeautySection title="Sculpt" keys="contourHighlighter · darkCircleCorrector">
        <SkinSlider
          level="contour"
          label="Contour and highlight"
          hint="Tonal contour and highlight across the cheekbones and nose."
        />
        <SkinSlider
          level="darkCircle"
          label="Dark circles"
          hint="Lifts and evens the under-eye area."
        />
      </BeautySection>
      <BeautySection title="Complexion" keys="foundation · freckles">
        <SkinSlider
          level="foundation"
          label="Foundation"
          hint="Evens the complexion with a tone you pick. iOS host method is still pending."
        />
        <FoundationTone />
        <SkinSlider
          level="freckles"
          label="Freckles"
          hint="Adds soft, natural freckles across the skin."
        />
      </BeautySection>
      <BeautyNote>
        Smoothing and foundation are the heavier stages here — watch the preview meter as you move
        them.
      </BeautyNote>
    </>
  );
}

interface SkinSliderProps {
  readonly level: SkinLevel;
  readonly label: string;
  readonly hint?: string;
}

/**
 * Everything except the level goes on to the slider as it is, so a text added to the props reaches
 * BeautySlider without a change here.
 */
function SkinSlider({ level, ...texts }: SkinSliderProps) {
  const { change } = useBeautyEditing();
  const value = useBeauty(({ skin }) => skin[level]);
  return (
    <BeautySlider
      {...texts}
      value={value}
      onChange={(next) => change((state) => ({ ...state, skin: { ...state.skin, [level]: next } }))}
    />
  );
}

function FoundationTone() {
  const { change } = useBeautyEditing();
  // Selects a boolean instead of the level: moving foundation from 0.2 to 0.6 gives true both
  // times, and this component is not redrawn for it.
  const isOn = useBeauty(({ skin }) => skin.foundation > 0);
  const colour = useBeauty(({ skin }) => skin.foundationColour);
  // Stands after the hooks, which React needs in the same order on each draw. Hiding the field
  // leaves the colour in the state, so the same tone returns with the foundation.
  if (!isOn) return null;
  return (
    <Field label="Foundation tone">
      <ColourField
        label="Foundation tone"
        value={colour}
        onChange={(foundationColour) =>
          change((state) => ({ ...state, skin: { ...state.skin, foundationColour } }))
        }
      />
    </Field>
  );
}

function ResetSkin() {
  const { change } = useBeautyEditing();
  const isOff = useBeauty(({ skin }) => isUntouched(skin));
  const reset = () =>
    change((state) => {
      // Read from the state that change hands in, not from a drawn value, and spread last so that
      // it wins over the default colour.
      const { foundationColour } = state.skin;
      return { ...state, skin: { ...untouched, foundationColour } };
    });
  return (
    <Button
      reasonOnHover
      variant="quiet"
      disabled={isOff}
      disabledReason="Nothing to reset — skin is untouched."
      onClick={reset}
    >
      Reset skin
    </Button>
  );
}
