import { nonEmptyStringOr } from '../../base/json';
import type { ChainPass } from '../../document/filterManifest';
import { floatNames } from '../../document/manifest/chainPasses';
import { getAtPointer } from '../../document/manifest/pointer';
import type { EditorProps } from '../inspectorContext';
import { OverlayPlacementSection } from '../passes/OverlayPlacementSection';
import { hasOverlayPlacement } from '../passes/overlayPlacement';
import { PassReactionsSection } from '../passes/PassReactionsSection';
import { setPassValue, tweakableValuesOf } from '../passes/passValues';
import { UniformControl } from '../passes/UniformControl';
import { InspectorBody } from '../pieces/InspectorBody';
import { InspectorHeader } from '../pieces/InspectorHeader';
import { InspectorSection } from '../pieces/InspectorSection';
import { NoteText } from '../pieces/NoteText';

/** A shader of the chain: its values, and the reactions that drive them. */
export function ShaderPassInspector({ row, ctx }: EditorProps) {
  const pointer = row.source.path;
  const pass = getAtPointer(ctx.manifest, pointer) as ChainPass | undefined;
  if (!pass) {
    return (
      <InspectorBody>
        <InspectorHeader title={row.title} detail="Shader pass missing" />
        <NoteText>The selected pass no longer exists in the manifest.</NoteText>
      </InspectorBody>
    );
  }
  const values = tweakableValuesOf(pass);
  return (
    <InspectorBody>
      <InspectorHeader title={row.title} detail={nonEmptyStringOr(pass.shaderFile, pass.id)} />
      {hasOverlayPlacement(pass) && (
        <OverlayPlacementSection pass={pass} passPointer={pointer} edit={ctx.edit} />
      )}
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
    </InspectorBody>
  );
}

function noValuesText(floats: readonly string[]): string {
  return floats.length > 0
    ? `This pass declares ${floats.join(' · ')}, but none of them can be edited here.`
    : 'This pass declares no values. Add them in the shader editor.';
}
