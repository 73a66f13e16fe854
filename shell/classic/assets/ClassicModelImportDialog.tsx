/*
 * Shows what a model holds and asks which parts of it to keep. An inspection made beforehand feeds
 * the chips, the texts and the question of which options apply at all; the ticks are held in local
 * state. What applies and what is ticked are joined twice, once for the checkboxes and once for
 * the answer, so that the caller gets what the author saw. The dialog imports nothing itself and
 * leaves closing to its parent.
 */
import { useState } from 'react';
import { pluralize } from '../../../base/pluralize';
import type { ModelInspection } from '../../../gltf/inspectGlbModel';
import type { ModelImportOptions } from '../../../import/assets/modelImportRequests';
import { Button } from '../../../ui/controls/Button';
import { Checkbox } from '../../../ui/controls/Checkbox';
import { classNames } from '../../../ui/controls/classNames';
import { ModalOverlay } from '../../../ui/modal/ModalOverlay';
import { useFieldId } from '../../../ui/modal/useFieldId';
import styles from './ClassicModelImportDialog.module.css';

/**
 * Recentring is not asked about here, so whoever takes the answer has to add `recenterOrigin` to
 * get full import options.
 */
type ClassicImportOptions = Omit<ModelImportOptions, 'recenterOrigin'>;

/**
 * The parent owns `open`. An undefined `inspection` keeps the dialog away even while `open` is
 * true, as there would be nothing to ask about.
 */
interface ClassicModelImportDialogProps {
  readonly open: boolean;
  readonly fileName: string;
  readonly inspection: ModelInspection | undefined;
  readonly onCancel: () => void;
  readonly onConfirm: (options: ClassicImportOptions) => void;
}

/**
 * Handed to the overlay as its close handler, so a request to close from there changes nothing.
 * The author has to answer with Cancel or Import.
 */
const stayOpen = () => undefined;

/** The classic editor's question about what to keep of a model. */
export function ClassicModelImportDialog(props: ClassicModelImportDialogProps) {
  const { open, fileName, inspection, onCancel, onConfirm } = props;
  const titleId = useFieldId();
  // The ticks start out set even for parts that the model lacks, and `isPossible` masks them
  // later. The state lasts as long as the component, so the next model needs a new key to start
  // afresh.
  const [choices, setChoices] = useState<ClassicImportOptions>({
    convertVrmNames: true,
    includeBlendshapes: true,
    includeAnimation: true,
  });
  // This return has to stay below the hooks: React needs the same hooks in the same order on each
  // render, open or not.
  if (!open || !inspection) return null;
  const { isVrm, vrmExpressionCount, morphCount, animationCount } = inspection;
  const { springChains, springChainNames } = inspection;
  // Typed by the keys of the options, so an option added to the type fails to compile until it is
  // said here when it applies.
  const isPossible: Readonly<Record<keyof ClassicImportOptions, boolean>> = {
    convertVrmNames: isVrm,
    includeBlendshapes: morphCount > 0,
    includeAnimation: animationCount > 0,
  };
  // Builds the shared checkbox props of an option. With a `morphCount` of 0, `includeBlendshapes`
  // is shown unticked and disabled although its stored choice is still true.
  const row = (option: keyof ClassicImportOptions) => ({
    checked: isPossible[option] && choices[option],
    disabled: !isPossible[option],
    onChange: (isChosen: boolean) => setChoices({ ...choices, [option]: isChosen }),
  });
  // Import masks each choice with `isPossible` again. The state may still say true for a disabled
  // row, and without the mask a model without clips would be confirmed with `includeAnimation:
  // true`.
  return (
    <ModalOverlay onClose={stayOpen} labelledBy={titleId} className={styles.veil}>
      <div className={styles.panel}>
        <header>
          <h2 id={titleId} className={styles.title}>
            Import 3D Model
          </h2>
          <p className={styles.subtitle}>{fileName}</p>
        </header>
        <ModelFacts inspection={inspection} />
        {isVrm && (
          <OptionRow
            {...row('convertVrmNames')}
            title="Convert VRM blendshape names"
            subtitle={`Bake ${vrmExpressionCount} VRM expressions into named morph targets (maps a/o/blink → jawOpen/mouthFunnel/eyeBlink…) so sliders + face tracking drive them.`}
          />
        )}
        <OptionRow
          {...row('includeBlendshapes')}
          title="Include blendshapes"
          subtitle={
            morphCount > 0
              ? `Keep the ${morphCount} morph targets for expression / face-tracking.`
              : 'This model has no morph targets.'
          }
        />
        <OptionRow
          {...row('includeAnimation')}
          title="Include animation"
          subtitle={
            animationCount > 0
              ? `Keep ${pluralize(animationCount, 'animation clip')}.`
              : 'This model has no animation clips.'
          }
        />
        <p className={styles.subtitle}>
          {springChains > 0
            ? `Spring bones: ${pluralize(springChains, 'chain')} found (${springChainNames.join(', ')}). Enable them in the Spring Bones panel.`
            : 'Spring bones: none detected.'}
        </p>
        <footer className={styles.actions}>
          <Button onClick={onCancel}>Cancel</Button>
          <Button
            variant="primary"
            onClick={() =>
              onConfirm({
                convertVrmNames: isPossible.convertVrmNames && choices.convertVrmNames,
                includeBlendshapes: isPossible.includeBlendshapes && choices.includeBlendshapes,
                includeAnimation: isPossible.includeAnimation && choices.includeAnimation,
              })
            }
          >
            Import
          </Button>
        </footer>
      </div>
    </ModalOverlay>
  );
}

/**
 * Sums the inspection up as chips. Apart from the mesh count, a chip appears when its part is
 * there, so a plain model isn't listed as a row of zeros.
 */
function ModelFacts({ inspection }: { readonly inspection: ModelInspection }) {
  const { meshCount, morphCount, isVrm, vrmExpressionCount, animationCount, springChains } =
    inspection;
  // Counts are tested for zero, so one morph target, expression, clip or spring chain is enough to
  // keep the "static model" chip away.
  const isStatic = !morphCount && !vrmExpressionCount && !animationCount && !springChains;
  return (
    <div className={styles.facts}>
      <ModelFactChip label={pluralize(meshCount, 'mesh', 'meshes')} />
      {morphCount > 0 && <ModelFactChip accent label={`${morphCount} blendshapes`} />}
      {isVrm && <ModelFactChip accent label={`VRM · ${vrmExpressionCount} expressions`} />}
      {animationCount > 0 && <ModelFactChip label={pluralize(animationCount, 'animation')} />}
      {springChains > 0 && <ModelFactChip accent label={pluralize(springChains, 'spring chain')} />}
      {isStatic && <ModelFactChip label="static model" />}
    </div>
  );
}

interface ModelFactChipProps {
  readonly label: string;
  readonly accent?: boolean;
}

/**
 * A false `accent` reaches `classNames` as a value in place of a class name, so a chip can be
 * plain without a second branch.
 */
export const ModelFactChip = ({ label, accent = false }: ModelFactChipProps) => (
  <span className={classNames(styles.fact, accent && styles.accent)}>{label}</span>
);

/**
 * The last three fields are what `row` returns, which lets the dialog spread its result and add
 * the two texts.
 */
interface OptionRowProps {
  readonly title: string;
  readonly subtitle: string;
  readonly checked: boolean;
  readonly disabled: boolean;
  readonly onChange: (isChosen: boolean) => void;
}

/**
 * Whatever is not text goes on to the checkbox as it is, so a field added to the props would reach
 * `Checkbox` too unless it is taken out here.
 */
const OptionRow = ({ title, subtitle, ...choice }: OptionRowProps) => (
  <Checkbox
    {...choice}
    className={styles.option}
    label={
      <span className={styles.text}>
        <span>{title}</span>
        <span className={styles.subtitle}>{subtitle}</span>
      </span>
    }
  />
);
