/*
 * Lists the extra inputs of a pass and lets the user add, change and remove them. It keeps no
 * state: each edit builds a new array from `inputs` and hands it to onChange, and the row changes
 * once the parent passes that array back. An input is known by its place in the list, and an asset
 * input names its picture by a source string.
 */
import { Plus, X } from 'lucide-react';
import { fileStem } from '../../../base/paths';
import type { CustomPassState } from '../../../document/manifest/chainPasses';
import type { ProjectAsset } from '../../../document/projectRecord';
import { Button } from '../../../ui/controls/Button';
import { IconButton } from '../../../ui/controls/IconButton';
import { Select } from '../../../ui/controls/Select';
import { TextInput } from '../../../ui/controls/TextInput';
import { icon } from '../../../ui/icons/icon';
import { SectionLabel } from '../../../ui/modal/SectionLabel';
import styles from './CustomPassEditor.module.css';

/**
 * The part of an asset that is needed here, so a caller can pass small objects instead of whole
 * project records.
 */
export type PassPicture = Pick<ProjectAsset, 'id' | 'name' | 'type' | 'manifestKey'>;
type ExtraInputs = CustomPassState['extraInputs'];

interface PassExtraInputsProps {
  readonly inputs: ExtraInputs;
  readonly assets: readonly PassPicture[];
  readonly onChange: (inputs: ExtraInputs) => void;
}

/**
 * Made once, outside the component: a component type created while rendering would be new each
 * time, and React would remount it.
 */
const PlusIcon = icon(Plus, 13);
const RemoveIcon = icon(X, 13);

export function PassExtraInputs({ inputs, assets, onChange }: PassExtraInputsProps) {
  // By its key, a picture is never taken for a model of the same name.
  const sources = assets.map(({ manifestKey, name }) => manifestKey ?? fileStem(name));
  // Appends without touching the given array. A new asset input starts with the first source; with
  // no assets that is undefined, and the drop-down shows its empty choice.
  const add = (input: ExtraInputs[number]) => onChange([...inputs, input]);
  // Copies the array with one entry replaced. `with` throws a RangeError for a place outside the
  // list, so `place` must come from the same `inputs` that are drawn.
  const patch = (place: number, change: Partial<ExtraInputs[number]>) =>
    onChange(inputs.with(place, { ...inputs[place]!, ...change }));
  // Rows have their place as key, since a key made from the uniform name would change with each
  // letter typed and cost the field its focus. The Set drops repeated sources and keeps a stored
  // one that no asset has: sources 'frame', 'frame' with a stored 'lost' offer the empty choice,
  // 'frame' and 'lost'. Picking the empty choice stores undefined, not an empty string.
  return (
    <section className={styles.group}>
      <SectionLabel>Inputs</SectionLabel>
      <div className={styles.row}>
        <Button
          icon={<PlusIcon />}
          onClick={() => add({ type: 'asset', uniformName: 'u_texture', source: sources[0] })}
        >
          asset
        </Button>
        <Button
          icon={<PlusIcon />}
          onClick={() => add({ type: 'depth_mask', uniformName: 'u_depthMask' })}
        >
          occluder
        </Button>
      </div>
      <p className={styles.text}>
        inputImageTexture is always bound. Add an asset to sample artwork (a frame PNG), or occluder
        to get the head depth mask — declaring the latter also switches the face occluder on.
      </p>
      {inputs.length === 0 && <p className={styles.text}>None</p>}
      {inputs.map(({ type, uniformName, source = '' }, place) => (
        <div key={place} className={styles.input}>
          <span className={styles.text}>{type === 'asset' ? 'asset' : 'depth'}</span>
          <TextInput
            mono
            aria-label={`Uniform name of input ${place + 1}`}
            placeholder="uniform name"
            className={styles.field}
            value={uniformName}
            onChange={(event) => patch(place, { uniformName: event.target.value })}
          />
          {type === 'asset' && (
            <Select
              aria-label={`Source of input ${place + 1}`}
              className={styles.field}
              value={source}
              options={['', ...new Set([...sources, ...(source ? [source] : [])])].map((value) => ({
                value,
                label: value || '— asset —',
              }))}
              onChange={(next) => patch(place, { source: next || undefined })}
            />
          )}
          <IconButton
            label="Remove input"
            title="Remove input"
            onClick={() => onChange(inputs.toSpliced(place, 1))}
          >
            <RemoveIcon />
          </IconButton>
        </div>
      ))}
    </section>
  );
}
