/*
 * Draws the lighting panel from two stores: the project store holds the manifest with its lights,
 * and the editor store holds what is open, selected or being dragged. Every change to the filter
 * goes through editManifest, which feeds the manifest back into the panel, so no light is copied
 * into component state. A click on a light only moves the selection. The settings below the list
 * then follow that selection, or the first light when the selected id matches none.
 */
import { ChevronDown } from 'lucide-react';
import type { SyntheticEvent } from 'react';
import { unitRgbToHex } from '../../../base/colour';
import { asObject, ownMember, vec3Or } from '../../../base/json';
import type { FilterManifest } from '../../../document/filterManifest';
import {
  addLight,
  type LightRecord,
  listLights,
  maxLights,
  readLighting,
  updateLighting,
} from '../../../document/manifest/lighting';
import { editManifest } from '../../../document/store/editManifest';
import { useProjectStore } from '../../../document/store/projectStore';
import { Button } from '../../../ui/controls/Button';
import { Slider } from '../../../ui/controls/Slider';
import { icon } from '../../../ui/icons/icon';
import styles from './LightingEditor.module.css';
import { LightingFieldRow } from './LightingFieldRow';
import { LightSettings } from './LightSettings';
import { lightLabel } from './lightLabels';
import { useLightsEditorStore } from './lightsEditorStore';

/**
 * Made once at module level: a component created during render would have a new identity each
 * time, and React would remount it.
 */
const ChevronIcon = icon(ChevronDown, 14);
/**
 * A light counts as lit only when it is enabled and its intensity is above 0. With intensities 1.2
 * (enabled), 0 (enabled) and 2 (disabled) the header reads "1 / 3 lit", and the last two show
 * "off".
 */
const isLit = ({ enabled, intensity }: LightRecord) => enabled && intensity > 0;
/**
 * Stops presses and wheel turns inside the panel from bubbling to handlers of the elements around
 * it, so that using the panel doesn't also work whatever lies behind it.
 */
const keepToPanel = (event: SyntheticEvent) => event.stopPropagation();

/** Lists the filter's lights over the 3D stage and edits the chosen one. */
export function LightingEditor() {
  const manifest = useProjectStore(({ project }) => project?.manifest);
  const isOpen = useLightsEditorStore((editor) => editor.panelOpen);
  // Must stay below the hooks, since React needs the same hooks to run in each render, with or
  // without a project.
  if (!manifest) return null;
  const lights = listLights(manifest);
  return (
    <section
      aria-label="3D lighting"
      className={styles.panel}
      data-open={isOpen}
      onPointerDown={keepToPanel}
    >
      <button
        type="button"
        aria-expanded={isOpen}
        aria-label={`${isOpen ? 'Collapse' : 'Expand'} 3D lighting`}
        className={styles.header}
        onClick={() => useLightsEditorStore.getState().setPanelOpen(!isOpen)}
      >
        <span className={styles.title}>3D lighting</span>
        <span className={styles.count}>
          {lights.filter(isLit).length} / {lights.length} lit
        </span>
        <ChevronIcon className={styles.chevron} />
      </button>
      {isOpen && (
        <div className={styles.body} onWheel={keepToPanel}>
          <p className={styles.hint}>
            Drag a handle around the head to aim a light — round the back for a rim light. It stays
            fixed to the camera while the head turns.
          </p>
          <Lights lights={lights} />
          <Ambient manifest={manifest} />
        </div>
      )}
    </section>
  );
}

function Lights({ lights }: { readonly lights: readonly LightRecord[] }) {
  const selectedId = useLightsEditorStore((editor) => editor.selectedId);
  // Directions of lights in mid-drag, by light id. An entry here wins over the stored direction in
  // the settings below, so the numbers follow the handle before the manifest changes.
  const preview = useLightsEditorStore((editor) => editor.preview);
  // The stored id may name a light that isn't in this manifest, so the first light stands in. With
  // no lights at all this is undefined and the settings aren't drawn.
  const selected = lights.find(({ id }) => id === selectedId) ?? lights[0];
  // Uses >= so that a manifest that already holds more than the maximum also blocks adding.
  const isFull = lights.length >= maxLights;
  const add = () => {
    editManifest(addLight);
    // Read again from the store because the lights prop still holds the list from before the edit.
    // The last entry is taken to be the new light, so this relies on addLight appending.
    const { project } = useProjectStore.getState();
    const added = project && listLights(project.manifest).at(-1);
    if (added) useLightsEditorStore.getState().select(added.id);
  };
  return (
    <>
      <ul className={styles.lights}>
        {lights.map((light, index) => (
          <li key={light.id}>
            <button
              type="button"
              aria-pressed={light === selected}
              data-off={!isLit(light)}
              className={styles.light}
              onClick={() => useLightsEditorStore.getState().select(light.id)}
            >
              <span
                className={styles.swatch}
                style={{ background: unitRgbToHex(light.color[0], light.color[1], light.color[2]) }}
              />
              <span className={styles.name}>{lightLabel(light, index)}</span>
              <span className={styles.value}>
                {isLit(light) ? light.intensity.toFixed(2) : 'off'}
              </span>
            </button>
          </li>
        ))}
      </ul>
      <Button disabled={isFull} onClick={add}>
        {isFull ? `Max ${maxLights} lights` : '+ Add light'}
      </Button>
      <hr className={styles.divider} />
      {selected && (
        <LightSettings
          light={selected}
          direction={vec3Or(ownMember(preview, selected.id), selected.direction)}
          canRemove={lights.length > 1}
        />
      )}
    </>
  );
}

function Ambient({ manifest }: { readonly manifest: FilterManifest }) {
  // The slider clamps this to 0–2 for display only: a stored 3 is drawn as 2 and stays 3 in the
  // manifest until the slider is moved.
  const { ambientIntensity } = readLighting(manifest);
  // Only a literal true counts, so a missing or odd value leaves the slider usable. While it is
  // on, the slider is disabled and the note says why, but the stored intensity is kept.
  const hasEnvironmentLight = asObject(manifest.reflection).iblEnabled === true;
  return (
    <LightingFieldRow
      label="Ambient"
      note={
        hasEnvironmentLight
          ? 'Environment lighting (IBL) supplies the even light while it is on.'
          : undefined
      }
    >
      <Slider
        aria-label="Ambient light intensity"
        className={styles.slider}
        disabled={hasEnvironmentLight}
        max={2}
        step={0.05}
        value={Math.min(Math.max(ambientIntensity, 0), 2)}
        format={(value) => value.toFixed(2)}
        onChange={(value) =>
          editManifest((current) => updateLighting(current, { ambientIntensity: value }))
        }
      />
    </LightingFieldRow>
  );
}
