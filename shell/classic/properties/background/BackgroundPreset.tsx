/*
 * Turns a few choices about paint, fill and softness into the shader of the `custom` background
 * mode. The choices live in the project as `presetOptions`, not in local state. A change stores
 * them at once through `change`, along with the shader text that belongs to them, while `generate`
 * switches the mode on and replaces the text in the shader box. Both end in a single
 * `writeSegmentation` call, so options and text are stored together.
 */
import {
  type BackgroundSegmentationConfig,
  backdropShader,
  customBackdropShader,
  presetOptionsOf,
} from '../../../../document/manifest/backdrop';
import {
  buildSegmentationShader,
  describeSegmentation,
  type SegmentationOptions,
} from '../../../../shader/colour/segmentationShader';
import { Button } from '../../../../ui/controls/Button';
import { Field } from '../../../../ui/controls/Field';
import { SegmentedControl } from '../../../../ui/controls/SegmentedControl';
import styles from '../section.module.css';
import { FillControl } from './FillControl';
import { StrengthSlider } from './StrengthSlider';
import { writeSegmentation } from './segmentation';

/**
 * The target also decides which fill controls are drawn: `silhouette` hides those of the
 * background, `background` hides those of the silhouette, and `both` shows the two sets.
 */
const targets = [
  { value: 'background', label: 'Background' },
  { value: 'silhouette', label: 'Silhouette' },
  { value: 'both', label: 'Both' },
];

/** Writes a background shader from a few choices. */
export function BackgroundPreset({ config }: { readonly config: BackgroundSegmentationConfig }) {
  // Worked out from the settings on each render, so the controls follow a change to the project
  // made elsewhere.
  const preset = presetOptionsOf(config);
  const { target } = preset;
  // Built on each render and not just on a click, because `usesImage` also decides on the notes
  // and on whether the button can be pressed.
  const { shader, usesImage, fullFrame } = buildSegmentationShader(preset);
  // Blocks generating only when the shader reads an image and none is set. A paint that needs no
  // image isn't held up by a missing one.
  const lacksImage = usesImage && !config.backgroundImage;
  // Lays one changed choice over the current ones: `{ target: 'both' }` replaces the target and
  // keeps colours, opacities and softness.
  const change = (patch: Partial<SegmentationOptions>) => {
    const presetOptions = { ...preset, ...patch };
    // What the box shows would no longer be known as generated. A combination follows at once.
    const shown = { ...config, customShader: customBackdropShader(config) };
    // The text is settled in two steps. `shown` holds what the box displays under the old options,
    // and that text is then looked at again under the new ones. Passing the new options in the
    // first step would lose the text that the user has in front of them.
    writeSegmentation({
      presetOptions,
      customShader: customBackdropShader({ ...shown, presetOptions }),
    });
  };
  // Unlike `change`, this sets the mode, turns segmentation on and replaces the shader, so edits
  // made by hand in the box are lost.
  const generate = () => {
    const background = {
      enabled: true,
      mode: 'custom',
      fullFrame,
      customShader: shader,
      presetOptions: preset,
    } as const;
    // A grade that was combined with the paint stays, and belongs into the box.
    const customShader = backdropShader({ ...config, ...background });
    // `background` carries the plain paint shader as input for `backdropShader`. The later
    // `customShader` overrides it in the patch, so what gets stored is the text with any combined
    // grade worked in.
    writeSegmentation({ ...background, customShader });
  };

  return (
    <details className={styles.wide}>
      <summary className={styles.summary}>
        Preset — colour / image the background or silhouette
      </summary>
      <div className={styles.stack}>
        <Field label="Paint" layout="stacked">
          <SegmentedControl
            aria-label="Paint"
            value={target}
            items={targets}
            onChange={(next) => change({ target: next as SegmentationOptions['target'] })}
          />
        </Field>
        <p className={styles.note}>{describeSegmentation(preset)}</p>
        {target !== 'silhouette' && (
          <FillControl
            caption="Background"
            fill={preset.backgroundFill}
            colour={preset.backgroundColor}
            opacity={preset.backgroundOpacity}
            hint="1.00 replaces it; lower tints it."
            onFill={(backgroundFill) => change({ backgroundFill })}
            onColour={(backgroundColor) => change({ backgroundColor })}
            onOpacity={(backgroundOpacity) => change({ backgroundOpacity })}
          />
        )}
        {target !== 'background' && (
          <FillControl
            caption="Silhouette"
            fill={preset.silhouetteFill}
            colour={preset.silhouetteColor}
            opacity={preset.silhouetteOpacity}
            hint="1.00 is a flat cut-out; lower tints the person."
            onFill={(silhouetteFill) => change({ silhouetteFill })}
            onColour={(silhouetteColor) => change({ silhouetteColor })}
            onOpacity={(silhouetteOpacity) => change({ silhouetteOpacity })}
          />
        )}
        <StrengthSlider
          caption="Edge softness"
          max={0.49}
          value={preset.edgeSoftness}
          onChange={(edgeSoftness) => change({ edgeSoftness })}
        />
        {usesImage && (
          <p className={styles.note}>
            Uses the <b>Background image</b> asset — set it in the <i>replace</i> mode field, or
            pick one before generating.
          </p>
        )}
        {lacksImage && (
          <p className={styles.warning}>
            No image assigned — the shader would sample an unbound texture and render black.
          </p>
        )}
        <Button variant="primary" disabled={lacksImage} onClick={generate}>
          Generate into shader below
        </Button>
        <p className={styles.note}>
          Overwrites the shader box. Segmentation stays on (the shader reads the mask), and the
          filter is marked as compositing its own background so it receives the real camera frame
          instead of a blacked-out one.
        </p>
      </div>
    </details>
  );
}
