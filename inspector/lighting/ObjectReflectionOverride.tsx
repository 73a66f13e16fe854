/*
 * Lets one model either follow the filter's reflection or carry its own. Whether it has its own is
 * read from entry, while the amounts are read and written through pointer, so both must stand for
 * the same model. With an override the sliders edit the model; without one they show the filter's
 * amounts, disabled, above a note that spells them out.
 */
import type { JsonObject } from '../../base/json';
import type { ManifestPointer } from '../../document/filterManifest';
import {
  hasReflection,
  readModelReflection,
  readReflection,
  reflectionDefaults,
  setModelReflectionOverride,
  updateModelReflection,
} from '../../document/manifest/reflection';
import { SwitchRow } from '../fields/SwitchRow';
import type { InspectorContext } from '../inspectorContext';
import { InspectorSection } from '../pieces/InspectorSection';
import { NoteText } from '../pieces/NoteText';
import { ReflectionSliders } from './ReflectionSliders';

interface ObjectReflectionOverrideProps {
  readonly ctx: InspectorContext;
  readonly pointer: ManifestPointer;
  readonly entry: JsonObject;
}

/** One model's own reflection, in place of the filter's. */
export function ObjectReflectionOverride({ ctx, pointer, entry }: ObjectReflectionOverrideProps) {
  const { manifest, edit } = ctx;
  // The switch has no state of its own. Turning it edits the manifest, and the entry that comes
  // back decides which of the two branches shows.
  const isOwn = hasReflection(entry);
  return (
    <InspectorSection title="Reflection" keys="reflection">
      <SwitchRow
        label="Override global"
        name="Override global reflection"
        hint="Off follows the filter’s Reflection; on gives this object its own shine."
        checked={isOwn}
        onChange={(isOn) => edit((now) => setModelReflectionOverride(now, pointer, isOn))}
      />
      {isOwn ? (
        <ReflectionSliders
          {...readModelReflection(manifest, pointer)}
          onChange={(patch) => edit((now) => updateModelReflection(now, pointer, patch))}
        />
      ) : (
        <InheritedReflection ctx={ctx} />
      )}
    </InspectorSection>
  );
}

/**
 * The sliders get no onChange here, so nothing in this branch can write to the filter's
 * reflection.
 */
function InheritedReflection({ ctx }: Pick<ObjectReflectionOverrideProps, 'ctx'>) {
  const reflection = readReflection(ctx.manifest);
  // The order comes from the nesting: first the filter's shine and live amounts, then the same two
  // from the defaults. Each becomes text with two decimals, so 0.5 reads "0.50".
  const [shine, live, defaultShine, defaultLive] = [reflection, reflectionDefaults]
    .flatMap(({ matcapStrength, envReflect }) => [matcapStrength, envReflect])
    .map((amount) => amount.toFixed(2));
  return (
    <>
      <ReflectionSliders {...reflection} disabled />
      <NoteText>
        {`Inherited from the filter’s Reflection (shine ${shine}, live ${live}; defaults ${defaultShine} / ${defaultLive}).`}
      </NoteText>
    </>
  );
}
