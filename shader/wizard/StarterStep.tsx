/*
 * Asks for the shader's name and a starter to build on. Name and starter live in one choice object
 * owned by the parent; each change hands back a whole new choice, and the file path shown is
 * derived from it on every render. The offered starters depend on the placement, which is fixed by
 * the time this step is shown. Next and the Enter key both lead to onNext.
 */
import { Button } from '../../ui/controls/Button';
import { Field } from '../../ui/controls/Field';
import { TextInput } from '../../ui/controls/TextInput';
import { BackButton } from '../../ui/modal/BackButton';
import { ContextRow } from '../../ui/modal/ContextRow';
import { DialogCard } from '../../ui/modal/DialogCard';
import { RadioCard } from '../../ui/modal/RadioCard';
import { SectionLabel } from '../../ui/modal/SectionLabel';
import { shaderFilePath } from '../draft/draftNames';
import { SHADER_PLACEMENTS } from '../draft/placements';
import { startersForPlacement } from '../starters/starterShaders';
import styles from './ShaderWizard.module.css';
import { chosenFile, type WizardChoice, withStarter } from './wizardChoice';

interface StarterStepProps {
  readonly titleId: string;
  readonly onClose: () => void;
  /** The place was settled before the wizard opened. */
  readonly isLocked: boolean;
  /**
   * Its starter has to be the very object that startersForPlacement offers, because the selected
   * card is found by identity; a copy with the same id would leave every card unselected.
   */
  readonly choice: WizardChoice;
  /**
   * Expects a complete choice, not just the changed part. Typing a name also sets isNameEdited,
   * which marks the name as the author's own, so that picking another starter need not replace it.
   */
  readonly onChange: (choice: WizardChoice) => void;
  /**
   * Can be reached just when the place is not locked; otherwise the step count is plain text
   * instead of a back button, as there is no earlier step.
   */
  readonly onBack: () => void;
  /**
   * Enter in the name field calls this too, except while an input method is composing, where Enter
   * confirms the characters and must not leave the step.
   */
  readonly onNext: () => void;
}

export function StarterStep(props: StarterStepProps) {
  const { titleId, onClose, isLocked, choice, onChange, onBack, onNext } = props;
  // The name is kept as typed and the file is worked out from the choice: "My Glow!" stays in the
  // field while the path reads shaders/my_glow.frag.
  const { placement, starter, name } = choice;
  const { dot, context } = SHADER_PLACEMENTS[placement];
  return (
    <DialogCard
      width={620}
      eyebrow={isLocked ? 'Step 1 of 2' : <BackButton onClick={onBack}>Step 2 of 3</BackButton>}
      title="Name it, and pick a starting point"
      titleId={titleId}
      onClose={onClose}
      scrollBody
      footer={
        <>
          <p className={styles.footNote}>
            Files live beside your project. You can rename them later.
          </p>
          <Button variant="primary" onClick={onNext}>
            Next
          </Button>
        </>
      }
    >
      <div className={styles.body}>
        <ContextRow dot={dot} locked={isLocked}>
          {context}
        </ContextRow>
        <Field label="Called">
          <TextInput
            autoFocus
            className={styles.name}
            value={name}
            onChange={(event) =>
              onChange({ ...choice, name: event.target.value, isNameEdited: true })
            }
            onKeyDown={(event) =>
              event.key === 'Enter' && !event.nativeEvent.isComposing && onNext()
            }
          />
        </Field>
        <Field label="File">
          <code className={styles.file}>{shaderFilePath({ file: chosenFile(choice) })}</code>
        </Field>
        <SectionLabel>Start from</SectionLabel>
        <div role="radiogroup" aria-label="Start from" className={styles.starters}>
          {startersForPlacement(placement).map((offered) => (
            <RadioCard
              key={offered.id}
              name="shader-starter"
              selected={offered === starter}
              onSelect={() => onChange(withStarter(choice, offered))}
              title={offered.name}
              body={offered.blurb}
            />
          ))}
        </div>
        {placement === 'mask' && (
          <p className={styles.text}>
            These are written for the mask contract. Studio picks still or animated sampling for
            you.
          </p>
        )}
      </div>
    </DialogCard>
  );
}
