/*
 * Ends the wizard with the create button and with whatever stands in its way. A missing project or
 * missing mask artwork disables the button and gives the reason, while missing resources show a
 * callout above it and don't block it here.
 */
import { Button } from '../../ui/controls/Button';
import { ErrorCallout } from '../../ui/modal/ErrorCallout';
import type { EditDraft } from '../draft/draftEdits';
import { missingRequirementMessage } from '../draft/requirements';
import type { ShaderDraft, ShaderResource } from '../draft/shaderDraft';
import { glslIdentifiers } from '../header/glslText';
import styles from './ShaderWizard.module.css';

interface CreateFooterProps {
  readonly draft: ShaderDraft;
  /** What the starter turned out to lack. */
  readonly missing: readonly ShaderResource[];
  readonly hasProject: boolean;
  readonly hasArtwork: boolean;
  readonly onEdit: EditDraft;
  readonly onCreate: () => void;
}

export function CreateFooter(props: CreateFooterProps) {
  const { draft, missing, hasProject, hasArtwork, onEdit, onCreate } = props;
  const isMask = draft.attach === 'mask';
  // Artwork is demanded just when a mask shader's code uses the identifier `sampleMask`; a mask
  // that draws its own shape can be created without any.
  const drawsArtwork = isMask && glslIdentifiers(draft.code.join('\n')).has('sampleMask');
  // The missing project is named first, so a user who lacks both is told one thing at a time.
  const reason = !hasProject
    ? 'Open or create a project first.'
    : drawsArtwork && !hasArtwork
      ? 'Choose mask artwork, or paint a Face mask first.'
      : undefined;
  // Switches on all the missing resources in one edit and leaves the others as they are. The
  // button for it is withheld when `img` is among them.
  const turnOn = () =>
    onEdit((current) => ({
      ...current,
      resources: { ...current.resources, ...Object.fromEntries(missing.map((key) => [key, true])) },
    }));
  return (
    <div className={styles.create}>
      {missing.length > 0 && (
        <ErrorCallout
          text={missingRequirementMessage(missing)}
          action={!missing.includes('img') && <Button onClick={turnOn}>Turn it back on</Button>}
        />
      )}
      <div className={styles.createRow}>
        <p className={styles.footNote}>
          {isMask
            ? 'It saves straight to the Face Mask layer, and the preview compiles what will ship.'
            : 'These show up as sliders on the layer, and your app can set them too.'}
        </p>
        <Button
          variant="primary"
          disabled={reason !== undefined}
          disabledReason={reason}
          onClick={onCreate}
        >
          Create and open
        </Button>
      </div>
    </div>
  );
}
