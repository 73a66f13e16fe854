/*
 * Sends values through writePacket and PacketReader within one process and compares what comes out
 * with what went in.
 */
import { createHash, randomBytes } from 'node:crypto';
import { expect, test } from 'vitest';
import { PacketReader, writePacket } from './wire';

function cross(value: unknown): unknown {
  const reader = new PacketReader();
  let result: { readonly value: unknown } | null = null;
  // Sending is synchronous, so when writePacket returns, `result` holds the reader's answer to the
  // last message; the answers before it are null.
  writePacket(value, (part) => {
    result = reader.read(part);
  });
  return result!.value;
}

test('big byte data crosses in pieces, none of them long enough to hold up a page', () => {
  // The first array travels as four pieces of 1,048,576 bytes and one of 805,696, while the empty
  // one has no piece at all.
  const value = [randomBytes(5_000_000), new Uint8Array(), new Uint8Array([1])];
  const lengths: number[] = [];
  writePacket(value, (piece) => lengths.push(piece.length));
  expect(Math.max(...lengths)).toBeLessThan(2_000_000);
  const digest = (bytes: Uint8Array) => createHash('sha1').update(bytes).digest('hex');
  expect((cross(value) as Uint8Array[]).map(digest)).toEqual(value.map(digest));
});

test('values arrive as a structured clone would give them', () => {
  // `tagged` looks like one of pack's own markers and has to come back as plain data, not as part
  // 7.
  const value = {
    bytes: new Uint8Array([0, 128, 255]),
    floats: new Float32Array([0.5, -1]),
    list: [undefined, null, Number.NaN, Number.POSITIVE_INFINITY, 'text with space'],
    when: new Date(5),
    map: new Map([['10', new Uint8Array([1])]]),
    tagged: { $: 'bytes', at: 7 },
    constructor: 'own member',
  };
  expect(cross(value)).toEqual(value);
  expect(cross(undefined)).toBeUndefined();
  expect(() => cross({ call: () => 1 })).toThrow('could not be cloned');
});
