import { expect, test, vi } from 'vitest';
import { reviveProjectSnapshot } from './previewWindowMessage';
import { WindowPackages } from './windowPackages';

test('a project comes through with its bytes, whatever form they took on the way', () => {
  const bytes = Uint8Array.of(1, 2);
  const revive = (asset: object) =>
    reviveProjectSnapshot({ name: 'a', assets: [asset] })?.assets[0];
  expect(revive({ id: 'x', data: bytes.buffer })).toEqual({ id: 'x', data: bytes });
  expect(revive({ frames: [new DataView(bytes.buffer), null] })).toEqual({
    data: new Uint8Array(),
    frames: [bytes, new Uint8Array()],
  });
  expect(revive({ frames: 3 })).toMatchObject({ frames: 3 });
  expect(reviveProjectSnapshot({ name: 'a' })).toEqual({ name: 'a', assets: [] });
  expect(reviveProjectSnapshot('text')).toBeNull();
});

test('a preview waits for the first package, but not for ever', async () => {
  vi.useFakeTimers();
  const packages = new WindowPackages();
  const late = packages.next();
  const refusal = expect(late).rejects.toThrow('No filter from the editor yet.');
  await vi.advanceTimersByTimeAsync(15_000);
  await refusal;
  const waiting = packages.next();
  expect(packages.receive(Uint8Array.of(1))).toBe(true);
  expect(await waiting).toEqual(Uint8Array.of(1));
  expect(packages.receive(Uint8Array.of(2))).toBe(false);
  expect(await packages.next()).toEqual(Uint8Array.of(2));
  vi.useRealTimers();
});
