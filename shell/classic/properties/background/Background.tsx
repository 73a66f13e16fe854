/*
 * Edits the segmentation settings of the project. `useSegmentation` supplies the current settings,
 * the mode picks which controls are drawn, and each control writes a patch with just the members
 * it changes through `writeSegmentation`. The edge sliders go with every mode but `custom`, which
 * has an editor of its own. Missing settings are replaced by fallbacks for display, and drawing
 * them doesn't write them.
 */
import { finiteOr, stringOr } from '../../../../base/json';
import type { BackgroundSegmentationConfig } from '../../../../document/manifest/backdrop';
import type { ProjectAsset } from '../../../../document/projectRecord';
import { useProjectStore } from '../../../../document/store/projectStore';
import { Checkbox } from '../../../../ui/controls/Checkbox';
import { ControlSlider } from '../../../../ui/controls/ControlSlider';
import { Field } from '../../../../ui/controls/Field';
import { Select } from '../../../../ui/controls/Select';
import { assetsOfType, packageReference, pictureOptions } from '../pictureAssets';
import styles from '../section.module.css';
import { CustomBackground } from './CustomBackground';
import { useSegmentation, writeSegmentation } from './segmentation';

/**
 * The setting itself may be missing, but a choice in the list may not, hence `NonNullable`.
 */
type Mode = NonNullable<BackgroundSegmentationConfig['mode']>;

const modes: readonly { readonly value: Mode; readonly label: string }[] = [
  { value: 'blur', label: 'Blur' },
  { value: 'replace', label: 'Replace (Image)' },
  { value: 'replaceSequence', label: 'Replace (Sequence)' },
  { value: 'custom', label: 'Custom' },
];

/** What is drawn behind the person. */
export function Background() {
  // The one source for all the controls below. They keep no copies, so a change made elsewhere,
  // such as by a shader generator, shows up here as well.
  const config = useSegmentation();
  const assets = useProjectStore(({ project }) => project?.assets) ?? [];
  const sequences = assetsOfType(assets, 'sequence');
  // A project that names no mode is treated as blur, here and in `enable`, without the mode being
  // written.
  const mode = config.mode ?? 'blur';
  // Nothing but a stored `true` counts as on, so a missing setting leaves the controls hidden.
  const isEnabled = config.enabled === true;

  // Turning segmentation on in sequence mode also chooses a sequence if none is stored, so there
  // is something to draw at once. With sequences A and B and no stored reference, the patch holds
  // `enabled: true` and the reference to A. If the project has no sequence, or one is already
  // stored, the patch holds `enabled` alone.
  const enable = (enabled: boolean) => {
    const [first] = sequences;
    const lacksClip = enabled && mode === 'replaceSequence' && !config.backgroundSequence;
    // Spreading a falsy value or undefined adds no member, so a stored reference is never
    // overwritten with an empty one here.
    writeSegmentation({
      enabled,
      ...(lacksClip && first && { backgroundSequence: packageReference(first) }),
    });
  };

  return (
    <div className={styles.stack}>
      <div className={styles.row}>
        <span className={styles.caption}>Portrait segmentation</span>
        <Checkbox label="Enable" checked={isEnabled} onChange={enable} />
      </div>
      {isEnabled && (
        <>
          <Field label="Mode">
            <Select
              value={mode}
              options={modes}
              onChange={(chosen) => writeSegmentation({ mode: chosen as Mode })}
            />
          </Field>
          {mode === 'blur' && (
            <div className={styles.wide}>
              <ControlSlider
                label="Blur Strength"
                value={finiteOr(config.blurStrength, 15)}
                min={1}
                max={50}
                step={1}
                onChange={(blurStrength) => writeSegmentation({ blurStrength })}
              />
            </div>
          )}
          {mode === 'replace' && (
            <PictureChoice
              label="Background Image"
              hint="Import an image as background"
              assets={assetsOfType(assets, 'texture', 'image')}
              stored={stringOr(config.backgroundImage)}
              onChange={(backgroundImage) => writeSegmentation({ backgroundImage })}
            />
          )}
          {mode === 'replaceSequence' && (
            <PictureChoice
              label="Background Sequence"
              hint="Import a PNG sequence as background"
              assets={sequences}
              stored={stringOr(config.backgroundSequence)}
              onChange={(backgroundSequence) => writeSegmentation({ backgroundSequence })}
            />
          )}
          {mode === 'custom' ? <CustomBackground config={config} /> : <Edges config={config} />}
        </>
      )}
    </div>
  );
}

/**
 * What the image mode and the sequence mode have in common. They differ in their texts, in the
 * assets offered and in the setting that `onChange` writes.
 */
interface PictureChoiceProps {
  readonly label: string;
  readonly hint: string;
  readonly assets: readonly ProjectAsset[];
  readonly stored: string;
  /**
   * Undefined means that no picture is chosen.
   */
  readonly onChange: (reference: string | undefined) => void;
}

/**
 * Without a fitting asset the hint takes the place of the list, whatever `stored` holds. Otherwise
 * `pictureOptions` works out the value and options for the list. An empty choice is turned into
 * undefined before it is handed on, so that the setting doesn't end up as an empty string.
 */
function PictureChoice({ label, hint, assets, stored, onChange }: PictureChoiceProps) {
  const choice = pictureOptions({ none: 'Select...', assets, stored });
  return (
    <Field label={label} layout="stacked">
      {assets.length === 0 ? (
        <p className={styles.hint}>{hint}</p>
      ) : (
        <Select
          {...choice}
          className={styles.wide}
          onChange={(reference) => onChange(reference || undefined)}
        />
      )}
    </Field>
  );
}

/**
 * `member` is both the setting that is read and the one that is written, and `as const` keeps it a
 * literal, so `config[member]` stays typed. `usual` is the fallback for display.
 */
const edgeSliders = [
  { member: 'edgeSoftness', label: 'Edge Softness', usual: 0.15 },
  { member: 'hairDetail', label: 'Hair Detail', usual: 0.7 },
] as const;

/**
 * Moving a slider patches its own setting alone, as in `{ hairDetail: 0.4 }`. The result is a bare
 * array of elements, which is why each one needs a key.
 */
const Edges = ({ config }: { readonly config: BackgroundSegmentationConfig }) =>
  edgeSliders.map(({ member, label, usual }) => (
    <div key={member} className={styles.wide}>
      <ControlSlider
        label={label}
        value={finiteOr(config[member], usual)}
        min={0}
        max={1}
        step={0.1}
        onChange={(value) => writeSegmentation({ [member]: value })}
      />
    </div>
  ));
