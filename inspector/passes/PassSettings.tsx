/*
 * Puts the reactions of a pass above the controls for the values that can be set by hand. The
 * values come from tweakableValuesOf, and a change goes back through setPassValue, which finds the
 * uniform by name because the filtered list doesn't keep the manifest's positions.
 */
import type { ChainPass, ManifestPointer } from '../../document/filterManifest';
import { floatNames } from '../../document/manifest/chainPasses';
import type { InspectorContext } from '../inspectorContext';
import { InspectorSection } from '../pieces/InspectorSection';
import { NoteText } from '../pieces/NoteText';
import { PassReactionsSection } from './PassReactionsSection';
import { setPassValue, tweakableValuesOf } from './passValues';
import { UniformControl } from './UniformControl';

interface PassSettingsProps {
  readonly pass: ChainPass;
  readonly pointer: ManifestPointer;
  readonly ctx: InspectorContext;
}

/** The values that a pass's shader declares, and the reactions that drive them. */
export function PassSettings({ pass, pointer, ctx }: PassSettingsProps) {
  const values = tweakableValuesOf(pass);
  return (
    <>
      <PassReactionsSection pass={pass} pointer={pointer} ctx={ctx} />
      <InspectorSection title="Tweakable values" keys="uniforms">
        {values.map((uniform, index) => (
          <UniformControl
            key={index}
            uniform={uniform}
            onChange={(value) => ctx.edit((now) => setPassValue(now, pointer, uniform.name, value))}
          />
        ))}
        {values.length === 0 && <NoteText>{noValuesText(floatNames(pass.uniforms))}</NoteText>}
      </InspectorSection>
    </>
  );
}

/**
 * Called only when no control is shown. Declared floats are named, such as "a · b", so that the
 * author can tell values without a control here from a pass that declares none.
 */
function noValuesText(floats: readonly string[]): string {
  return floats.length > 0
    ? `This pass declares ${floats.join(' · ')}, but none of them can be edited here.`
    : 'This pass declares no values. Add them in the shader editor.';
}
