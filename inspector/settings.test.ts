/*
 * Checks what the inspector reads from a filter manifest and what it writes back. The sound cases
 * send a manifest through buildLayerStack, soundOf, readSoundSettings and writeSoundSettings, with
 * the settings kept in a different place from case to case. The backdrop cases spread patches over
 * the settings they were built from and look at the shader that results. The last test compares a
 * whole layer stack with the editor kinds that kindOf gives.
 */
import { expect, test } from 'vitest';
import type { FilterManifest } from '../document/filterManifest';
import { backdropShader, gradedShader } from '../document/manifest/backdrop';
import { buildLayerStack } from '../document/stack/layerStack';
import { patchForColour, patchForMode, patchForSoftness } from './backdrop/backdropSettings';
import { kindOf } from './editorKind';
import { readSoundSettings, soundOf, writeSoundSettings } from './soundSettings';

/**
 * The shown values come in the order in which readSoundSettings builds them: autoplay, loop,
 * volume. The edit sets only the volume, so whatever else stands in the result was kept or
 * inherited.
 */
function soundIn(audio: object | undefined, entry: object | undefined = {}) {
  const assets = entry && { boom: { type: 'audio', file: 'boom.wav', ...entry } };
  const manifest = { assets, audio } as unknown as FilterManifest;
  const row = buildLayerStack(manifest).find(({ group }) => group === 'sound')!;
  const sound = soundOf(row);
  const edited = writeSoundSettings(manifest, sound, { volume: 0.5 });
  return {
    shown: Object.values(readSoundSettings(manifest, sound)),
    audio: edited.audio,
    entry: edited.assets?.boom,
  };
}

test('a sound’s settings are shown and written where the filter keeps them', () => {
  const track = { asset: 'boom', loop: true };
  expect(soundIn({ tracks: [track] })).toMatchObject({
    shown: [true, true, 1],
    audio: { tracks: [{ ...track, volume: 0.5 }] },
  });
  expect(soundIn({ tracks: ['boom'] })).toMatchObject({
    shown: [true, false, 1],
    audio: { tracks: [{ asset: 'boom', volume: 0.5 }] },
  });
  // The bare key takes autoplay and loop from the audio block, and the edit copies both into the
  // new track object. Without that copy the track would read as autoplaying, because a track
  // object with no autoplay counts as on.
  expect(soundIn({ tracks: ['boom'], autoplay: false, loop: true })).toMatchObject({
    shown: [false, true, 1],
    audio: { tracks: [{ asset: 'boom', autoplay: false, loop: true, volume: 0.5 }] },
  });
  // In the single form the block itself holds the settings, and a volume of 2 is read as it
  // stands.
  expect(soundIn({ track: 'boom', volume: 2 })).toMatchObject({
    shown: [true, false, 2],
    audio: { track: 'boom', volume: 0.5 },
  });
  // With no track the asset entry holds the settings, and a missing autoplay counts as off.
  expect(soundIn(undefined, { loop: true })).toMatchObject({
    shown: [false, true, 1],
    audio: undefined,
    entry: { loop: true, volume: 0.5 },
  });
  expect(soundIn({ tracks: [track] }, undefined).shown).toEqual([true, true, 1]);
});

test('only a generated backdrop shader follows the softness', () => {
  const colour = patchForColour({ fullFrame: true }, '#112233');
  expect(colour).not.toHaveProperty('fullFrame');
  const softer = { ...colour, ...patchForSoftness(colour, 0.3) };
  expect(softer.customShader).toContain('0.3');
  // Going back to 0.15 yields the very shader that the colour began with, so a generated shader is
  // still recognised after its softness has changed.
  expect(patchForSoftness(softer, 0.15).customShader).toBe(colour.customShader);
  const table = { ...colour, lutAsset: 'warm.cube', lutOptions: {} };
  const graded = { ...table, lutCombine: true, customShader: gradedShader(table) };
  // The new softness has to reach the backdrop part inside the graded shader.
  expect(backdropShader({ ...graded, ...patchForSoftness(graded, 0.3) })).toContain('0.3000');
  // A shader of the author's own stays untouched: the patch holds the number alone.
  expect(patchForSoftness({ ...colour, customShader: 'mine' }, 0.3)).toEqual({ edgeSoftness: 0.3 });
  const kept = { ...graded, keptShader: { customShader: 'mine' } };
  expect(backdropShader({ ...kept, ...patchForMode(kept, 'shader', {}) })).toBe('mine');
  expect(patchForMode({ backgroundImage: 'lost' }, 'image', { image: 'sky' })).toMatchObject({
    mode: 'replace',
    backgroundImage: 'lost',
  });
});

test('every row gets its editor', () => {
  // This input makes grade a LUT pass although a sequence comes first; clip has the sequence alone
  // and is a video.
  const lutInput = { type: 'asset', source: 'warm' };
  const manifest = {
    metadata: {
      backgroundSegmentation: {},
      hair: {},
      handUVRequired: true,
      faceMask: {},
      studioGroups: { hud: { kind: 'text' } },
    },
    assets: { warm: { type: 'lut' }, hat: { type: 'model3d' }, boom: { type: 'audio' } },
    layers: [{ id: 'text', type: 'text' }, { id: 'media', type: 'media' }, { id: 'art' }],
    chain: {
      passes: [
        { id: 'grade', inputs: [{ type: 'sequence', source: 'clip' }, lutInput] },
        { id: 'clip', inputs: [{ type: 'sequence', source: 'clip' }] },
        { id: 'glow' },
        { id: 'glow' },
      ],
    },
  } as unknown as FilterManifest;
  const rows = buildLayerStack(manifest);
  // An extra row fails here as a missing one does. Two passes share the id glow, so without the
  // suffix #1 the object would keep just one of them.
  expect(Object.fromEntries(rows.map((row) => [row.id, kindOf(manifest, row)]))).toEqual({
    'group:hud': 'textGroup',
    'layer:text': 'text',
    'layer:media': 'media',
    models: 'modelLayer',
    'asset:hat': 'modelObject',
    'meta:handSurface': 'handSurface',
    'meta:faceMask': 'elsewhere',
    'meta:hair': 'hair',
    'layer:art': 'elsewhere',
    'pass:grade': 'lut',
    'pass:clip': 'video',
    'pass:glow': 'shader',
    'pass:glow#1': 'shader',
    'meta:backgroundSegmentation': 'backdrop',
    'asset:boom': 'audio',
    camera: 'elsewhere',
  });
});
