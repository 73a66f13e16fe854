/*
 * Shows the inputs of a shader as a numbered list that can be added to, reordered and cut down.
 * The order of the slots is the order of the samplers, so moving a slot changes which picture a
 * given sampler index reads. Nothing is stored here: each button reports an id to the parent,
 * which is expected to pass new slots back. Two separate reasons decide whether the menu and the
 * import button are enabled.
 */
import { ChevronDown, ChevronUp, Plus } from 'lucide-react';
import type { ProjectAsset } from '../../document/projectRecord';
import { Button } from '../../ui/controls/Button';
import { IconButton } from '../../ui/controls/IconButton';
import { Menu } from '../../ui/controls/Menu';
import { icon } from '../../ui/icons/icon';
import { assetMedia, mediaNotes } from '../draft/draftAssets';
import type { ShaderInputSlot } from '../draft/shaderDraft';
import styles from './OrderedInputsList.module.css';

interface OrderedInputsListProps {
  readonly slots: readonly ShaderInputSlot[];
  /**
   * Assets offered in the menu. They are shown as given, so a file that is already in a slot can
   * be listed and added again if the parent leaves it in.
   */
  readonly available: readonly ProjectAsset[];
  readonly onAdd: (assetId: string) => void;
  /** Asks for a file from the disk, to be added too. */
  readonly onImport: () => void;
  readonly onRemove: (slotId: string) => void;
  /**
   * Moves a slot by one place: -1 is towards the first sampler, 1 towards the last. The end
   * buttons are disabled, so this component does not ask for a move past either end.
   */
  readonly onMove: (slotId: string, by: 1 | -1) => void;
  readonly limit?: number;
  /**
   * Changes just the sampling call quoted under the list, not the limit, which has to be passed
   * separately.
   */
  readonly isMask?: boolean;
}

const PlusIcon = icon(Plus, 14);
const EarlierIcon = icon(ChevronUp, 14);
const LaterIcon = icon(ChevronDown, 14);
/**
 * Has no full stop, because both places that show it add one.
 */
const noFiles = 'No image or sequence/video files in this project yet';

/** The pictures and clips that a shader reads, in the order of its samplers. */
export function OrderedInputsList(props: OrderedInputsListProps) {
  const { slots, available, onAdd, onImport, onRemove, onMove } = props;
  // With no limit given, the length is compared with infinity, which it never reaches, so the list
  // never counts as full.
  const { limit = Number.POSITIVE_INFINITY, isMask = false } = props;
  // With a limit of 4, three slots leave this undefined and the fourth sets it, which disables
  // both ways of adding.
  const fullReason =
    slots.length >= limit ? `This runtime supports up to ${limit} additional inputs.` : undefined;
  // Concerns the menu alone. Having no files comes before being full, while the import button
  // looks at fullReason by itself, so a project without files can still import its first one.
  const reason = available.length === 0 ? `${noFiles}.` : fullReason;
  // Places count from zero in the code but from one on screen: the row called "input 1" is the one
  // that the shader samples with index 0.
  return (
    <div className={styles.inputs}>
      <div className={styles.add}>
        <Menu
          label="Add an image or sequence/video"
          align="start"
          width={260}
          items={available.map((asset) => ({
            value: asset.id,
            label: asset.name,
            note: mediaNotes[assetMedia(asset)],
          }))}
          onSelect={onAdd}
        >
          <Button
            icon={<PlusIcon />}
            disabled={reason !== undefined}
            disabledReason={reason}
            reasonOnHover
          >
            Add an image or sequence/video
          </Button>
        </Menu>
        <Button
          disabled={fullReason !== undefined}
          disabledReason={fullReason}
          reasonOnHover
          onClick={onImport}
        >
          Import and add
        </Button>
        <span className={styles.state}>
          {available.length === 0 ? `${noFiles}.` : `${slots.length} added`}
        </span>
      </div>
      {slots.length > 0 && (
        <>
          <ol className={styles.slots}>
            {slots.map((slot, place) => (
              <li key={slot.id} className={styles.slot}>
                <span className={styles.place}>input {place + 1}</span>
                <span className={slot.missing ? styles.missing : styles.file}>
                  {slot.fileName}
                  {slot.missing && ' · missing'}
                </span>
                <IconButton
                  label={`Move ${slot.fileName} earlier`}
                  disabled={place === 0}
                  onClick={() => onMove(slot.id, -1)}
                >
                  <EarlierIcon />
                </IconButton>
                <IconButton
                  label={`Move ${slot.fileName} later`}
                  disabled={place === slots.length - 1}
                  onClick={() => onMove(slot.id, 1)}
                >
                  <LaterIcon />
                </IconButton>
                <Button variant="quiet" onClick={() => onRemove(slot.id)}>
                  Remove
                </Button>
              </li>
            ))}
          </ol>
          <p className={styles.order}>
            The order is the sampler order the shader sees —{' '}
            <code>{isMask ? 'sampleMaskInput(0, maskUv)' : 'sampleInput(0, uv)'}</code> is the first
            one.
          </p>
        </>
      )}
    </div>
  );
}
