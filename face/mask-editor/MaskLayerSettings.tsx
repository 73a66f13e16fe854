/*
 * Edits the blend and the opacity of the active layer and offers the buttons that fit its kind.
 * The plain changes are written to the mask editor's store as patches. Clearing and deleting only
 * raise a question there, which the confirm dialogs put to the author. Replacing a picture and
 * leaving the editor are left to the parent.
 */
import { Button } from '../../ui/controls/Button';
import { Field } from '../../ui/controls/Field';
import { Menu } from '../../ui/controls/Menu';
import { Select } from '../../ui/controls/Select';
import {
  canMoveMaskLayer,
  type FaceMaskLayer,
  type MaskBlend,
  maskBlendModes,
} from '../mask/maskDocument';
import { useMaskEditor } from '../mask/maskEditor';
import { ValueSlider } from './inspector/ValueSlider';
import styles from './MaskContents.module.css';
import { MaskMenuIcon } from './maskIcons';
import { maskBlendLabels, maskKindLabels } from './maskLabels';

/**
 * Made once for all layers, in the order of the mode list.
 */
const blendOptions = maskBlendModes.map((value) => ({ value, label: maskBlendLabels[value] }));

interface MaskLayerSettingsProps {
  readonly layer: FaceMaskLayer;
  /**
   * Used only by layers that are neither base nor paint.
   */
  readonly onReplace: () => void;
  /**
   * Used only by the base layer, whose texture is changed outside this editor.
   */
  readonly onLeave: () => void;
}

export function MaskLayerSettings({ layer, onReplace, onLeave }: MaskLayerSettingsProps) {
  const { patchLayer, askClear, makeEditableCopyOfBase } = useMaskEditor.getState();
  // Blend and opacity are offered for the base layer too; the kind matters only for the buttons
  // below them. The cast on the blend holds because the options are built from the list of blend
  // modes and offer nothing else.
  return (
    <section aria-label={`Settings of ${layer.name}`} className={styles.settings}>
      <header className={styles.settingsHead}>
        <h4 className={styles.layerName}>{layer.name}</h4>
        <span className={styles.kind}>{maskKindLabels[layer.kind]}</span>
      </header>
      <Field label="Blend">
        <Select
          aria-label={`Blend mode for ${layer.name}`}
          aria-labelledby={undefined}
          value={layer.blend}
          options={blendOptions}
          onChange={(blend) => patchLayer(layer.id, { blend: blend as MaskBlend })}
        />
      </Field>
      <ValueSlider
        label="Opacity"
        name={`Opacity of ${layer.name}`}
        value={layer.opacity}
        onChange={(opacity) => patchLayer(layer.id, { opacity }, 'opacity')}
      />
      {layer.kind === 'base' ? (
        <>
          <p className={styles.note}>
            This came in with the old project. It stays pinned at the bottom and isn’t edited here —
            replacing or removing the texture happens in the layer’s own settings.
          </p>
          <div className={styles.buttons}>
            <Button onClick={makeEditableCopyOfBase}>Make an editable copy</Button>
            <Button variant="quiet" onClick={onLeave}>
              Change in layer settings
            </Button>
          </div>
        </>
      ) : (
        <div className={styles.buttons}>
          {layer.kind === 'paint' ? (
            <Button onClick={() => askClear(layer.id)}>Clear this layer</Button>
          ) : (
            <Button onClick={onReplace}>Replace</Button>
          )}
          <MoreMenu layer={layer} />
        </div>
      )}
    </section>
  );
}

/**
 * The actions for a paint or artwork layer. The base layer is never given this menu, as it stays
 * pinned at the bottom.
 */
function MoreMenu({ layer: { id, name } }: { readonly layer: FaceMaskLayer }) {
  // Subscribes to the document because the two move items depend on the layer's place in it, which
  // can change while the layer itself stays the same.
  const doc = useMaskEditor((editor) => editor.doc);
  const { duplicateLayer, moveLayer, askDelete } = useMaskEditor.getState();
  // The keys must match the values of the menu items, since a value without an entry here does
  // nothing. A step of 1 goes towards the top and -1 towards the bottom, the same signs that the
  // check for the disabled state gets.
  const actions: Readonly<Record<string, () => void>> = {
    duplicate: () => duplicateLayer(id),
    up: () => moveLayer(id, 1),
    down: () => moveLayer(id, -1),
    delete: () => askDelete(id),
  };
  return (
    <Menu
      label={`More for ${name}`}
      align="start"
      width={200}
      items={[
        { value: 'duplicate', label: 'Duplicate' },
        { value: 'up', label: 'Move up', disabled: !canMoveMaskLayer(doc, id, 1) },
        { value: 'down', label: 'Move down', disabled: !canMoveMaskLayer(doc, id, -1) },
        { kind: 'separator' },
        { value: 'delete', label: 'Delete', tone: 'danger' },
      ]}
      onSelect={(action) => actions[action]?.()}
    >
      <Button variant="quiet">
        More <MaskMenuIcon />
      </Button>
    </Menu>
  );
}
