/*
 * Shows the dialog, side sheet, progress and toast pieces, each started by its own button. One
 * state value says which modal is up, and the callbacks handed to the modals move it: from the
 * dialog on to the sheet, from the sheet back to the dialog, and from the dialog to nothing. The
 * rows inside the dialog keep their own choices in Live, so these last only while the dialog is
 * mounted. Progress and toasts bypass that state and go straight to the notice functions.
 */
import { useState } from 'react';
import { Button } from '../controls/Button';
import { AlwaysIncludedRow } from '../modal/AlwaysIncludedRow';
import { ApiEntryRow } from '../modal/ApiEntryRow';
import { CheckboxRow } from '../modal/CheckboxRow';
import { ContextRow } from '../modal/ContextRow';
import { DialogCard } from '../modal/DialogCard';
import { ErrorCallout } from '../modal/ErrorCallout';
import { InfoCallout } from '../modal/InfoCallout';
import { ModalOverlay } from '../modal/ModalOverlay';
import { RadioCard } from '../modal/RadioCard';
import { SectionLabel } from '../modal/SectionLabel';
import { SideSheet } from '../modal/SideSheet';
import { ToneBadge } from '../modal/ToneBadge';
import { useFieldId } from '../modal/useFieldId';
import { beginProgressTask } from '../notices/taskProgress';
import { toast } from '../notices/toast';
import { Live, Samples } from './Samples';

/**
 * Each entry is id, dot colour, title and text, in the order in which DialogRows takes it apart.
 * The first id is also the initial choice there, so renaming it means changing both places.
 */
const places = [
  ['face', 'var(--t-beauty)', 'On the face', 'Paints on the skin and follows every move.'],
  ['screen', 'var(--accent)', 'Over the whole picture', 'Sees the finished frame, last of all.'],
] as const;

/**
 * Both radio cards need the same name and a common radiogroup element, since the arrow keys look
 * for neighbours by these. The first two checkboxes share one boolean, the second showing its
 * opposite: at the start Hair cut-out is on and Head pose off, and ticking Head pose calls
 * set(false), which swaps them. Depth is disabled and stays unticked.
 */
function DialogRows() {
  return (
    <div style={{ display: 'grid', gap: 14 }}>
      <ContextRow dot="var(--t-beauty)" locked>
        Runs on the face mask
      </ContextRow>
      <Live<string> initial="face">
        {(chosen, choose) => (
          <div role="radiogroup" aria-label="Place" style={{ display: 'grid', gap: 8 }}>
            {places.map(([id, dot, title, body]) => (
              <RadioCard
                key={id}
                name="place"
                selected={chosen === id}
                onSelect={() => choose(id)}
                dot={dot}
                title={title}
                body={body}
              />
            ))}
          </div>
        )}
      </Live>
      <div>
        <SectionLabel aside="what the shader may read">Inputs</SectionLabel>
        <AlwaysIncludedRow label="The camera picture" note="always there" />
        <Live initial={true}>
          {(on, set) => (
            <>
              <CheckboxRow checked={on} onChange={set} label="Hair cut-out" note="one texture" />
              <CheckboxRow
                checked={!on}
                onChange={(next) => set(!next)}
                label="Head pose"
                note="three angles"
                badge={<ToneBadge tone="gate">Newer SDK</ToneBadge>}
              />
              <CheckboxRow checked={false} onChange={set} label="Depth" disabled />
            </>
          )}
        </Live>
      </div>
      <ErrorCallout
        text="The shader reads the hair cut-out, which is off."
        action={<Button>Turn it back on</Button>}
      />
      <InfoCallout>Values can be added later, too.</InfoCallout>
    </div>
  );
}

function SampleDialog({ onClose, onNext }: { onClose: () => void; onNext: () => void }) {
  // The same id goes to the overlay, as the name of the modal, and to the card, which puts it on
  // its heading. If the two differed, the dialog would lose its accessible name.
  const titleId = useFieldId();
  return (
    <ModalOverlay onClose={onClose} labelledBy={titleId}>
      <DialogCard
        width={520}
        eyebrow="Step 1 of 3"
        title="New shader"
        titleId={titleId}
        subtitle="Choose where it runs and what it reads. The header is written for you."
        onClose={onClose}
        scrollBody
        footer={
          <>
            <Button variant="quiet" onClick={onClose}>
              Cancel
            </Button>
            <Button variant="primary" onClick={onNext}>
              Open the sheet
            </Button>
          </>
        }
      >
        <DialogRows />
      </DialogCard>
    </ModalOverlay>
  );
}

/**
 * Opened over the dialog, so its onClose leads one step back and doesn't close everything. The
 * title id is shared between overlay and sheet, as in the dialog.
 */
function SampleSheet({ onClose }: { onClose: () => void }) {
  const titleId = useFieldId();
  return (
    <ModalOverlay align="right" onClose={onClose} labelledBy={titleId}>
      <SideSheet
        title="What a shader can call"
        titleId={titleId}
        subtitle="glow.frag"
        onClose={onClose}
      >
        <SectionLabel>Helpers</SectionLabel>
        <ApiEntryRow
          signature="vec3 blend(vec3 base, vec3 top, float amount)"
          note="Mixes two colours."
          tag="vec3"
        />
        <ApiEntryRow signature="vec3 headAngles" note="Pitch, yaw and roll." badge="Newer SDK" />
      </SideSheet>
    </ModalOverlay>
  );
}

async function showProgress() {
  // The steps must run in this order: the task exists first, its stage is awaited, and only then
  // does the timer start that ends it 2.5 seconds later.
  const task = beginProgressTask('Saving project');
  await task.stage('Writing file', 0.6);
  // The function is handed over without its object, so done has to work without task as its this.
  setTimeout(task.done, 2500);
}

export function ModalSamples() {
  // Null means that no modal is up. The value 'sheet' stands for the sheet with the dialog still
  // beneath it, not for the sheet alone.
  const [open, setOpen] = useState<'dialog' | 'sheet' | null>(null);
  const close = () => setOpen(null);
  // Pairs of button label and action. The label is also the React key, so no two may be the same.
  // showProgress returns a promise, which the void type lets the button ignore.
  const samples: readonly (readonly [string, () => void])[] = [
    ['Open a dialog', () => setOpen('dialog')],
    ['Show progress', showProgress],
    ['Tell', () => toast.info('Repaired 2 undeclared assets', 'Added to the manifest on open.')],
    ['Succeed', () => toast.success('Project saved', 'Filters/golden-hour.kelvraproj')],
    ['Fail', () => toast.error('The project could not be saved', 'The disk is full.')],
  ];
  // The dialog is rendered for either open value, so it stays mounted under the sheet and its
  // choices are still there on the way back. The sheet comes after it in the tree and gets an
  // overlay of its own.
  return (
    <Samples title="Dialogs and notices">
      {samples.map(([label, show]) => (
        <Button key={label} onClick={show}>
          {label}
        </Button>
      ))}
      {open && <SampleDialog onClose={close} onNext={() => setOpen('sheet')} />}
      {open === 'sheet' && <SampleSheet onClose={() => setOpen('dialog')} />}
    </Samples>
  );
}
