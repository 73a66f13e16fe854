import type { ShaderResources } from '../draft/shaderDraft';
import type { EditedShader } from './editedShader';
import { passInputsOf } from './fileInputs';

/** What the shader's pass and the filter have switched on for it. */
export function shaderResources(shader: EditedShader): ShaderResources {
  const { manifest, entry } = shader;
  // The mask's surface has none of them, whatever the rest of the filter asks for.
  if (entry.attach === 'mask') return {};
  const flags = manifest.metadata ?? {};
  const inputs = passInputsOf(shader);
  const reads = (wanted: string) => inputs.some(({ type }) => type === wanted);
  const person = flags.backgroundSegmentationRequired === true;
  const hist = flags.temporalEffectsRequired === true;
  return {
    img: reads('asset'),
    vid: reads('sequence'),
    fb: entry.pass?.enableFeedback === true || reads('feedback'),
    depth: reads('depth_mask'),
    person,
    face: flags.faceTrackingRequired === true,
    hand: flags.handTrackingRequired === true,
    hist,
    histMask: hist && person,
    trig: (entry.pass?.triggers?.length ?? 0) > 0,
    hair: flags.hairSegmentationRequired === true,
  };
}
