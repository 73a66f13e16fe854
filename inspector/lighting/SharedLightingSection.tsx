/*
 * Edits the lighting that the filter's 3D objects have in common: ambient light, a key and a fill
 * light, and tone mapping. Values are read from the drawn manifest on each render, and every
 * control writes through edit with a function of the current manifest, so nothing is kept in local
 * state. Two parts depend on what the manifest holds: a field for models with lighting of their
 * own shows only while there are some, and the ambient slider changes its hint, or is disabled,
 * according to the reflection settings.
 */
import { isObject, ownMember } from '../../base/json';
import type { FilterManifest } from '../../document/filterManifest';
import { assetFileName, listAssetEntries } from '../../document/manifest/assetKeys';
import {
  changeLight,
  type LightRole,
  readLight,
  type ShownLight,
} from '../../document/manifest/keyAndFill';
import {
  modelsWithLegacyLighting,
  stripLegacyModelLighting,
} from '../../document/manifest/legacyModelLighting';
import {
  lightingDefaults,
  readLighting,
  type ToneMapping,
  updateLighting,
} from '../../document/manifest/lighting';
import { hasReflection } from '../../document/manifest/reflection';
import { InspectorButton } from '../fields/InspectorButton';
import { InspectorVector } from '../fields/InspectorVector';
import { SelectRow } from '../fields/SelectRow';
import { SliderRow } from '../fields/SliderRow';
import type { InspectorContext } from '../inspectorContext';
import { FieldRow } from '../pieces/FieldRow';
import { InspectorSection } from '../pieces/InspectorSection';
import { NoteText } from '../pieces/NoteText';

interface ContextProps {
  readonly ctx: InspectorContext;
}

/**
 * The select's choice is cast to ToneMapping further down; that holds because the options offered
 * all come from this typed list.
 */
const toneMappingOptions: readonly { readonly value: ToneMapping; readonly label: string }[] = [
  { value: 'aces', label: 'ACES (recommended)' },
  { value: 'none', label: 'None' },
  { value: 'reinhard', label: 'Reinhard' },
];

/** The light that all 3D objects of the filter share. */
export function SharedLightingSection({ ctx }: ContextProps) {
  const { manifest, edit } = ctx;
  return (
    <InspectorSection title="3D lighting" keys="lighting">
      <NoteText>
        Light shared by every 3D object, in camera space: it stays put while the head turns.
      </NoteText>
      <OwnLightingField ctx={ctx} />
      <AmbientField ctx={ctx} />
      <LightFields
        ctx={ctx}
        which="key"
        label="Key"
        hint="Intensity of the main directional light. Raise it to see its direction clearly."
      />
      <LightFields
        ctx={ctx}
        which="fill"
        label="Fill"
        hint="A second directional light that softens the side the key does not reach. 0 is off."
      />
      <SelectRow
        label="Tone mapping"
        name="3D tone mapping"
        hint="ACES keeps bright HDR highlights while avoiding harsh clipping."
        value={readLighting(manifest).toneMapping}
        options={toneMappingOptions}
        onChange={(choice) =>
          edit((now) => updateLighting(now, { toneMapping: choice as ToneMapping }))
        }
      />
    </InspectorSection>
  );
}

/** Older filters kept lighting on each model, which wins over the shared one. */
function OwnLightingField({ ctx: { manifest, edit } }: ContextProps) {
  // Looked up anew on each render, so the field disappears by itself once no model has lighting of
  // its own.
  const keys = modelsWithLegacyLighting(manifest);
  if (keys.length === 0) return null;
  const names = keys.map((key) => assetFileName(manifest, key));
  // One model reads "hat.glb sets its own lighting", two read "hat.glb, cup.glb set their own
  // lighting".
  const verb = keys.length === 1 ? 'sets its' : 'set their';
  return (
    <FieldRow
      label="Own lighting"
      hint={`${names.join(', ')} ${verb} own lighting, which wins over these controls.`}
    >
      <InspectorButton onClick={() => edit((now) => stripLegacyModelLighting(now, false))}>
        Use shared lighting
      </InspectorButton>
    </FieldRow>
  );
}

/**
 * The hint, and disabled where it applies, come from ambientState. The stored intensity is still
 * shown while the slider is disabled, so the author sees what would count with IBL off.
 */
function AmbientField({ ctx: { manifest, edit } }: ContextProps) {
  return (
    <SliderRow
      label="Ambient"
      name="Ambient light intensity"
      max={2}
      step={0.05}
      {...ambientState(manifest)}
      value={readLighting(manifest).ambientIntensity}
      onChange={(ambientIntensity) => edit((now) => updateLighting(now, { ambientIntensity }))}
    />
  );
}

/** What the manifest says counts here, not what readers assume where it says nothing. */
function ambientState(manifest: FilterManifest): { hint: string; disabled?: boolean } {
  // Any reflection object counts as stated, even an empty one.
  const isStated = isObject(manifest.reflection);
  // This is compared with true and with false, so there is a third case: a flag that is missing or
  // holds something else. Treating that case as either of the others would show the wrong hint.
  const iblEnabled = ownMember(manifest.reflection, 'iblEnabled');
  if (iblEnabled === true) {
    return {
      hint: 'Environment lighting (IBL) is on and supplies the even light instead. Change IBL intensity under Reflection, or turn IBL off to use Ambient.',
      disabled: true,
    };
  }
  // Without a reflection for the filter, a single model that has its own is enough. With no
  // manifest.reflection and one such model, the hint about metallic and glass models shows; with {
  // iblEnabled: false } the plain hint shows, whatever the models have.
  const isReflecting =
    isStated || listAssetEntries(manifest).some(([, entry]) => hasReflection(entry));
  return {
    hint:
      iblEnabled !== false && isReflecting
        ? 'Even light on matte models. Metallic and glass models take theirs from the environment (IBL) while reflection is on.'
        : 'Even light on all surfaces. Raise this to recover shadow detail.',
  };
}

/**
 * The label is only text for the author; which is what picks the light that is read and changed.
 */
interface LightFieldsProps extends ContextProps {
  readonly which: LightRole;
  readonly label: string;
  readonly hint: string;
}

function LightFields({ ctx, which, label, hint }: LightFieldsProps) {
  const { manifest, edit } = ctx;
  const light = readLight(manifest, which);
  return (
    <>
      <SliderRow
        label={`${label} light`}
        name={`${label} light intensity`}
        hint={light ? hint : 'This filter has one light only. Add another in the 3D scene first.'}
        disabled={!light}
        max={4}
        step={0.05}
        value={light?.intensity ?? 0}
        onChange={(intensity) => edit((now) => changeLight(now, which, { intensity }))}
      />
      <LightDirectionControl
        label={`${label} direction`}
        disabled={!light}
        direction={light?.direction ?? lightingDefaults.fillDirection}
        onChange={(direction) => edit((now) => changeLight(now, which, { direction }))}
      />
    </>
  );
}

/**
 * The direction is passed whole in both directions, never as a single axis.
 */
interface LightDirectionControlProps {
  readonly label: string;
  readonly direction: ShownLight['direction'];
  readonly onChange: (direction: ShownLight['direction']) => void;
  readonly disabled?: boolean;
}

/**
 * Editing one axis reports a full new direction: [0.5, 1, 0] with Y set to 0.8 becomes [0.5, 0.8,
 * 0]. The numbers are passed on as typed, without being scaled to length 1 here, so the other axes
 * do not move under the author's hands.
 */
export function LightDirectionControl(props: LightDirectionControlProps) {
  const { label, direction, onChange, disabled } = props;
  return (
    <FieldRow
      label={label}
      hint="Direction toward the light, seen from the camera: +X right, +Y up, +Z toward the viewer. A negative Z lights the back. The renderer normalizes it."
    >
      <InspectorVector
        label={label}
        step={0.05}
        disabled={disabled}
        value={direction}
        onChange={onChange}
      />
    </FieldRow>
  );
}
