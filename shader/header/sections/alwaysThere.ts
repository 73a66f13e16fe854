/*
 * Writes the declarations that don't depend on what a pass asks for. Each group is a comment, then
 * the binding, then the short name or function over it, in that order because GLSL needs a name
 * declared before its use. Calls go straight to the HeaderBuilder, which records types and symbols
 * along the way.
 */
import { uniformSummary } from '../../contract/contractLookups';
import { findContractUniform, isEmittableAt, shaderContract } from '../../contract/shaderContract';
import type { HeaderBuilder } from '../headerBuilder';

/** What every full-frame pass has: its coordinate, clock, size and input picture. */
export function writeAlwaysThere(header: HeaderBuilder): void {
  const { attachPoint } = header;
  const { varying, scene_input: scene } = shaderContract.conventions;

  header.section('Always there');
  header.comment(
    `${varying.symbol} is the pass's own UV, 0..1 across the output. "uv" is a macro for it, so no local may be named uv.`,
  );
  header.line(`${varying.glslType} ${varying.symbol};`);
  // The preprocessor replaces uv in everything below, so a parameter called uv would be renamed
  // too. The accessors take p instead.
  header.macro('uv', 'vec2', varying.symbol);

  header.line('');
  header.comment(uniformSummary('iTime'));
  header.bind('iTime');
  header.macro('time', 'float', 'iTime');

  header.line('');
  header.comment(uniformSummary('iResolution'));
  header.bind('iResolution');
  header.macro('frameSize', 'vec2', 'iResolution');

  const viewport = findContractUniform('iViewport')?.meaningByAttachPoint;
  // Needs a known meaning as well as a binding here. Ruling out face_mask also narrows the type,
  // so that attachPoint can index the meanings.
  if (viewport && attachPoint !== 'face_mask' && isEmittableAt('iViewport', attachPoint)) {
    header.line('');
    header.comment(`iViewport AT THIS ATTACH POINT (${attachPoint}): ${viewport[attachPoint]}`);
    header.bind('iViewport');
    // bind() declares a uniform without listing it as a symbol. iViewport has no macro over it, so
    // it is listed by hand.
    header.emit({ symbol: 'iViewport', glslType: 'vec2', kind: 'uniform', backedBy: [] });
  }

  header.line('');
  header.comment(
    attachPoint === 'pre_3d'
      ? "The previous stage's output — the camera picture for the first pass."
      : 'The finished AR composite: camera, face mask and 3D, already combined.',
  );
  header.uniform(scene.glslType, scene.symbol);
  header.accessor('vec4 sampleScene(vec2 p)', `texture(${scene.symbol}, p)`, scene.symbol);
}
