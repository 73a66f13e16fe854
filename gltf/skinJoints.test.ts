/*
 * Checks that joint names come out alike from a GLB and from plain JSON text, and that an
 * unreadable GLB yields an exact message. The inputs are built in memory, some of them damaged on
 * purpose.
 */
import { describe, expect, it, vi } from 'vitest';
import { parseGlbJsonChunk } from './glbJson';
import { listSkinJoints, readRigBones } from './skinJoints';
import { buildGlb } from './testing/buildGlb';

/**
 * Joint 2 occurs in both skins and is listed once, joint 9 has no node and is dropped, and nodes
 * without a usable name get their index: Joint_1, Joint_3.
 */
const rig = {
  nodes: [{ name: 'Hips' }, {}, { name: 'Head' }, { name: 5 }],
  skins: [{ joints: [2, 1] }, { joints: [0, 2, 3, 9] }],
};

describe('the bones of a rig', () => {
  it('are named once, in skin order, from a GLB or from text', () => {
    const bones = ['Head', 'Joint_1', 'Hips', 'Joint_3'];
    const text = new TextEncoder().encode(JSON.stringify(rig));
    expect(listSkinJoints(buildGlb(rig), 'vrm')).toEqual({ bones, error: null, hasSkins: true });
    expect(readRigBones(text, 'GLTF')).toEqual(bones);
    expect(readRigBones(text, 'glb')).toEqual(bones);
    expect(readRigBones(buildGlb({}), 'glb')).toBeUndefined();
  });
});

describe('a GLB that cannot be read', () => {
  const glb = buildGlb({ asset: {} });
  const binaryFirst = glb.slice();
  // Offset 16 holds the type of the first chunk, after the 12-byte header and the chunk's 4-byte
  // length.
  binaryFirst.set(new TextEncoder().encode('BIN!'), 16);

  it.each([
    [new Uint8Array(5), 'File is 5 bytes — too short to be a GLB.'],
    [new Uint8Array(20).fill(65), 'Not a GLB: header magic is "AAAA", expected "glTF".'],
    [binaryFirst, 'GLB first chunk is "BIN!", expected "JSON".'],
    [glb.subarray(0, -1), 'GLB JSON chunk claims 12 bytes but the file ends early — truncated.'],
  ])('says why (%#)', (bytes, error) => {
    expect(parseGlbJsonChunk(bytes)).toEqual({ json: null, error });
  });

  it('reports broken JSON to the console as well', () => {
    const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
    // Text is written as it stands, so this JSON really breaks off. The pattern leaves the
    // engine's own wording open.
    expect(listSkinJoints(buildGlb('{"a'), 'glb').error).toMatch(
      /^GLB JSON chunk is not valid JSON: ./,
    );
    expect(warn.mock.calls[0]?.[0]).toBe('[GLTF Parser] Failed to parse GLB JSON chunk');
    warn.mockRestore();
  });
});
