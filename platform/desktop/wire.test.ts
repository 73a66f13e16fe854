import { expect, test } from 'vitest';
import { PacketReader, writePacket } from './wire';

function cross(value: unknown): unknown {
  const reader = new PacketReader();
  let result: { readonly value: unknown } | null = null;
  writePacket(value, (part) => {
    result = reader.read(typeof part === 'string' ? part : (part.slice().buffer as ArrayBuffer));
  });
  return result!.value;
}

test('values arrive as a structured clone would give them', () => {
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
