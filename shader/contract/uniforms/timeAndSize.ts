/*
 * Describes the clock, the size uniforms and the fixed strength value, which need no tracking and
 * no input. Two entries are aliases that repeat the value of another entry in this list, so a
 * change to the original's meaning applies to them as well. The status field marks the ones whose
 * name misleads: iViewport changes its meaning with the attach point, and strength has no manifest
 * key behind it.
 */
import { prose } from '../../../base/prose';
import type { UniformFacts } from '../uniformEntry';

export const timeAndSizeUniforms: readonly UniformFacts[] = [
  {
    name: 'iTime',
    glslType: 'float',
    requires: 'none',
    gate: 'Always bound.',
    firstFrame: 'A value near 0.0, which rises from there.',
    coordinateSystem: 'seconds',
    meaning: prose`
      Seconds since the pipeline became ready. It starts near 0 and rises. Both attach points read
      the same clock, but at different moments of a frame, so a pre-3D and a post-3D pass of one
      frame can differ by under a millisecond.`,
  },
  {
    name: 'time',
    alias: true,
    glslType: 'float',
    requires: 'none',
    gate: 'Always bound.',
    firstFrame: 'The same value as iTime.',
    coordinateSystem: 'seconds',
    meaning: prose`
      Legacy alias of iTime for older shaders that spelled it \`time\`. It carries the value of
      iTime. The name stays valid, but new shaders use iTime.`,
  },
  {
    name: 'iResolution',
    glslType: 'vec2',
    requires: 'none',
    gate: 'Always bound.',
    firstFrame: 'The real output size.',
    coordinateSystem: 'pixels',
    meaning: prose`
      Output size of this pass in pixels. At pre-3D it is the size of the rotated framebuffer, so it
      is already upright on Android's landscape camera feed. At post-3D it is the size of the
      composite framebuffer.`,
  },
  {
    name: 'iChannel0Resolution',
    alias: true,
    glslType: 'vec2',
    requires: 'none',
    gate: 'Always bound.',
    firstFrame: 'The same value as iResolution.',
    coordinateSystem: 'pixels',
    meaning: prose`
      Shadertoy-compatibility alias. It is bound to the value of iResolution at both attach points.
      Despite its name it is not the size of an input texture: never use it to size one.`,
  },
  {
    name: 'iViewport',
    glslType: 'vec2',
    status: 'divergent',
    requires: 'none',
    gate: 'Always bound.',
    firstFrame: 'The real size at that attach point.',
    coordinateSystem: 'pixels',
    meaning: prose`
      SAME NAME, DIFFERENT MEANING AT THE TWO ATTACH POINTS. At pre-3D it is the real GL viewport in
      device pixels; at post-3D it is a copy of iResolution. A shader that is moved from one attach
      point to the other can therefore change its look on high-density screens.`,
    meaningByAttachPoint: {
      pre_3d: prose`
        The real GL viewport: its width and height, read from the GL state just before the pass
        loop. On high-density iOS screens it is the backing-store size and can differ from
        iResolution.`,
      post_3d: prose`
        An exact copy of iResolution. No viewport query happens here, so a shader that uses it for
        device-pixel work reads logical pixels.`,
    },
  },
  {
    name: 'strength',
    glslType: 'float',
    attachPoints: ['pre_3d'],
    status: 'unmapped',
    requires: 'none',
    gate: 'Bound for every pre-3D pass. A manifest uniform of the same name replaces the value.',
    firstFrame: '1.0',
    coordinateSystem: 'unitless',
    meaning: prose`
      Hard-coded to 1.0f. It has no manifest key of its own, so it is not an effect-intensity
      control: declare an ordinary float value under another name for that. Only a pass that
      declares a uniform named strength among its manifest uniforms receives the declared value
      instead. That rule holds for this name alone: packages that declare time, iTime, iResolution,
      u_faceSize, u_landmarkCount or u_leftEyePos without a default still receive the runtime's
      value.`,
  },
];
