/*
 * Shows the settings of the preview and writes each change straight to the preview source store,
 * so there is no button to confirm and nothing to undo on closing. Values picked from a list pass
 * through a handler that looks them up among the known options first; the safe area switch calls
 * its setter directly. A new face model also restarts the preview through the callback that the
 * owner of the dialog passes in.
 */
import type { ReactNode } from 'react';
import { usePreviewSource } from '../../engine/previewSource';
import { Select } from '../../ui/controls/Select';
import { Switch } from '../../ui/controls/Switch';
import { DialogCard } from '../../ui/modal/DialogCard';
import { ModalOverlay } from '../../ui/modal/ModalOverlay';
import { SectionLabel } from '../../ui/modal/SectionLabel';
import { useFieldId } from '../../ui/modal/useFieldId';
import { faceModelOptions, targetAspectOptions } from '../preferences/preferenceOptions';
import styles from './PreferencesDialog.module.css';

interface PreferencesDialogProps {
  readonly onClose: () => void;
  /** Restarts the engine preview if it runs. */
  readonly restartPreview: () => void;
}

/** Settings of this machine. Each applies and is stored as it is changed. */
export function PreferencesDialog({ onClose, restartPreview }: PreferencesDialogProps) {
  // Links the overlay's label to the card's title, so both must get the same id.
  const titleId = useFieldId();
  // Called without a selector, so the dialog renders again on a change to the store and the
  // controls show the stored values.
  const { targetAspect, safeArea, meshQuality } = usePreviewSource();
  // The setters are read from the store's current state, which needs no subscription.
  const { setTargetAspect, setSafeArea, setMeshQuality } = usePreviewSource.getState();

  const chooseModel = (value: string) => {
    // The select hands over a plain string. Taking the value from the matching option narrows it
    // to the type the setter wants, and a string that matches none gives undefined.
    const next = faceModelOptions.find((option) => option.value === value)?.value;
    // Choosing the current model again ends here, which spares a needless restart.
    if (!next || next === meshQuality) return;
    setMeshQuality(next);
    // Comes after the setter, so that the new model is already in the store when the preview
    // starts again.
    restartPreview();
  };
  const chooseAspect = (value: string) => {
    // The same lookup as for the model; an unknown value leaves the stored aspect as it is.
    const next = targetAspectOptions.find((option) => option.value === value)?.value;
    if (next) setTargetAspect(next);
  };

  return (
    <ModalOverlay onClose={onClose} labelledBy={titleId}>
      <DialogCard
        width={460}
        title="Preferences"
        titleId={titleId}
        subtitle="These apply to this machine. They are not part of the filter and do not ship with it."
        closeLabel="Close"
        onClose={onClose}
        scrollBody
      >
        <section className={styles.group}>
          <SectionLabel>Preview shape</SectionLabel>
          <Preference
            label="Target aspect"
            note="Renders the preview at this shape instead of the camera's, so you can check the filter at the aspects it will actually ship to. Nothing here is written to the package — an effect declares no shape, it has to work at all of them. Changing this restarts the preview."
          >
            <Select
              aria-label="Target aspect"
              value={targetAspect}
              options={targetAspectOptions}
              onChange={chooseAspect}
            />
          </Preference>
          <Preference
            label="Safe area"
            note="Marks the region every target aspect keeps. Content inside it survives a reframe; content outside can be cropped away."
          >
            <Switch aria-label="Show the safe area" checked={safeArea} onChange={setSafeArea} />
          </Preference>
        </section>
        <section className={styles.group}>
          <SectionLabel>Face tracking</SectionLabel>
          <Preference
            label="Model"
            note="Both give the same 478 landmarks. Accurate is the model the iOS and Android SDKs run, so it is also the honest choice when checking how an effect will look on a phone. Changing this restarts the preview."
          >
            <Select
              aria-label="Face tracking model"
              value={meshQuality}
              options={faceModelOptions}
              onChange={chooseModel}
            />
          </Preference>
        </section>
      </DialogCard>
    </ModalOverlay>
  );
}

interface PreferenceProps {
  readonly label: string;
  readonly note: string;
  readonly children: ReactNode;
}

/**
 * Lays out one setting with its text beside its control. The label is a plain paragraph with no
 * link to the control, so the control passed as children must bring an accessible name itself, as
 * the ones above do with aria-label.
 */
function Preference({ label, note, children }: PreferenceProps) {
  return (
    <div className={styles.preference}>
      <div className={styles.text}>
        <p className={styles.label}>{label}</p>
        <p className={styles.note}>{note}</p>
      </div>
      <div className={styles.control}>{children}</div>
    </div>
  );
}
