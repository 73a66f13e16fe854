/*
 * Edits the reflection that belongs to the filter as a whole: three switches, the amounts and the
 * environment. The controls show what readReflection finds in the drawn manifest, and each change
 * goes back as a small patch through edit and updateReflection. Models with a reflection of their
 * own are edited elsewhere.
 */
import { readReflection, updateReflection } from '../../document/manifest/reflection';
import { SwitchRow } from '../fields/SwitchRow';
import type { InspectorContext } from '../inspectorContext';
import { InspectorSection } from '../pieces/InspectorSection';
import { NoteText } from '../pieces/NoteText';
import { EnvironmentPicker } from './EnvironmentPicker';
import { ReflectionSliders } from './ReflectionSliders';

/**
 * Each flag is both the member read for the switch and the key of the patch it writes. The const
 * assertion keeps the flags as literal types, which lets reflection[flag] type-check.
 */
const switches = [
  {
    flag: 'iblEnabled',
    label: 'Environment lighting (IBL)',
    name: 'IBL enabled',
    hint: 'Reflect the baked environment. This is what makes metal look like metal and tints glass. Turn off for a flat, unlit look.',
  },
  {
    flag: 'matcapEnabled',
    label: 'Metallic shine',
    name: 'Metallic shine enabled',
    hint: 'A polished-metal highlight sphere on top of the environment. Off for plastics/matte; on for chrome/gold.',
  },
  {
    flag: 'liveReflectEnabled',
    label: 'Live camera reflection',
    name: 'Live reflection enabled',
    hint: 'Blend the real camera view into the reflection so the object sits in the room.',
  },
] as const;

/** What the filter's shiny surfaces mirror. */
export function ReflectionSection({ ctx }: { readonly ctx: InspectorContext }) {
  // The manifest is for showing only. Changes are worked out from the now that edit passes in, so
  // a second quick change builds on the first instead of undoing it.
  const { manifest, assets, edit } = ctx;
  // A new environment is written in one patch with both of its files. For a built-in one the files
  // are undefined, and they are still named in the patch so that the previous import's files are
  // not left beside the new name.
  const reflection = readReflection(manifest);
  return (
    <InspectorSection title="Reflection" keys="reflection">
      <NoteText>
        How every metal / glass surface in this filter reflects its environment. An individual
        object can override it under its own Materials.
      </NoteText>
      {switches.map(({ flag, ...field }) => (
        <SwitchRow
          key={flag}
          {...field}
          checked={reflection[flag]}
          onChange={(isOn) => edit((now) => updateReflection(now, { [flag]: isOn }))}
        />
      ))}
      <ReflectionSliders
        {...reflection}
        onChange={(patch) => edit((now) => updateReflection(now, patch))}
      />
      <EnvironmentPicker
        environment={reflection.environment}
        diffuseFile={reflection.environmentDiffuseFile}
        specularFile={reflection.environmentSpecularFile}
        assets={assets}
        onChange={(environment, files) =>
          edit((now) =>
            updateReflection(now, {
              environment,
              environmentDiffuseFile: files?.diffuse,
              environmentSpecularFile: files?.specular,
            }),
          )
        }
      />
    </InspectorSection>
  );
}
