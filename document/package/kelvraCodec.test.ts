/*
 * Tests the package codec against independent tools: Node's cipher and fflate open what it writes
 * and make what it reads. Further cases count the bytes that successive packages encrypt and
 * decrypt again, swap the platform's cipher for a missing or failing one, and feed in damaged
 * packages. Stubbed globals are undone after each test, so a replaced crypto object or key does
 * not reach the next one.
 */
import { createCipheriv, createDecipheriv } from 'node:crypto';
import { strToU8, unzipSync, zipSync } from 'fflate';
import { afterEach, describe, expect, it, vi } from 'vitest';
import type { FilterManifest } from '../filterManifest';
import {
  decryptKelvraPackage,
  encryptKelvraPackage,
  PackageReader,
  SuccessivePackages,
  validateManifest,
} from './kelvraCodec';
import { packageKey } from './packageKey';

const manifest = { name: 'Küsse', chain: { passes: [{ id: 'p' }] } };
/**
 * Big enough that the codec needs several encrypt calls. Values above 255 wrap, so i = 100 gives
 * 3100 >> 3 = 387, stored as 131.
 */
const large = new Uint8Array(9_000_001).map((_, i) => (i * 31) >> 3);
/**
 * Two files are views that start inside the large buffer, so taking the buffer behind a view would
 * give wrong bytes. The paths are unsorted: assets/9 comes last and must stay there.
 */
const contents = {
  manifest,
  assets: new Map([
    ['assets/10', new Uint8Array([1])],
    ['assets/rain/frame000001.png', large.subarray(3)],
    ['scripts/main.lua', new Uint8Array()],
    ['assets/9', large.subarray(1, 30)],
  ]),
};

/** Reads the package with Node's own cipher, which shares nothing with the codec. */
function archiveOf(bytes: Uint8Array): Uint8Array {
  // Bytes 0 to 4 hold the signature and version, 5 to 20 the initialisation vector, and the
  // ciphertext starts at 21.
  const decipher = createDecipheriv('aes-256-cbc', packageKey(), bytes.subarray(5, 21));
  return Buffer.concat([decipher.update(bytes.subarray(21)), decipher.final()]);
}

/**
 * The counterpart to archiveOf: wraps any bytes as a package, so that tests can break the archive
 * while the encryption stays valid.
 */
function packageOf(archive: Uint8Array): Uint8Array {
  const iv = new Uint8Array(16);
  const cipher = createCipheriv('aes-256-cbc', packageKey(), iv);
  return Buffer.concat([strToU8('KELV\x01'), iv, cipher.update(archive), cipher.final()]);
}

afterEach(() => vi.unstubAllGlobals());

describe('encryptKelvraPackage', () => {
  it('writes a stored archive, each folder before its first file', async () => {
    const bytes = await encryptKelvraPackage(contents);
    expect([...bytes.subarray(0, 5)]).toEqual([...strToU8('KELV'), 1]);

    const names: string[] = [];
    // The filter sees every entry in archive order but extracts only stored ones, so the equal
    // counts below prove that nothing was compressed.
    const files = unzipSync(archiveOf(bytes), {
      filter: ({ name, compression }) => {
        names.push(name);
        return compression === 0;
      },
    });
    // assets/9 returns to a folder already listed, so no second assets/ entry comes before it.
    expect(names).toEqual([
      'manifest.json',
      'assets/',
      'assets/10',
      'assets/rain/',
      'assets/rain/frame000001.png',
      'scripts/',
      'scripts/main.lua',
      'assets/9',
    ]);
    expect(Object.keys(files)).toHaveLength(names.length);
    expect(new TextDecoder().decode(files['manifest.json'])).toBe(
      JSON.stringify(manifest, null, 2),
    );
  });

  it('draws a new initialisation vector for every package', async () => {
    const [a, b] = [await encryptKelvraPackage(contents), await encryptKelvraPackage(contents)];
    expect(a.subarray(5, 21)).not.toEqual(b.subarray(5, 21));
    expect(Buffer.compare(archiveOf(a), archiveOf(b))).toBe(0);
  });
});

describe('SuccessivePackages', () => {
  it('encrypts only what changed, and each package reads like any other', async () => {
    const encrypt = vi.spyOn(crypto.subtle, 'encrypt');
    const packages = new SuccessivePackages();
    const { assets } = contents;
    // In turn: everything new; a manifest of another length, which moves all that follows it; a
    // small file replaced in its place; a big file added at the end; and almost everything
    // removed.
    const steps = [
      contents,
      { manifest: { ...manifest, name: 'A longer name' }, assets },
      { manifest, assets: new Map([...assets, ['scripts/main.lua', new Uint8Array(7)]]) },
      { manifest, assets: new Map([...assets, ['assets/new', large.slice(5, 5_000_000)]]) },
      { manifest, assets: new Map([['assets/9', large.subarray(2, 31)]]) },
    ];
    const encrypted: number[] = [];
    const decrypt = vi.spyOn(crypto.subtle, 'decrypt');
    const decrypted: number[] = [];
    const reader = new PackageReader();
    for (const step of steps) {
      // Cleared at each step so that the sum covers one package; the third argument of a call is
      // the data.
      encrypt.mockClear();
      const file = await packages.next(step);
      encrypted.push(encrypt.mock.calls.reduce((sum, [, , data]) => sum + data.byteLength, 0));
      const files = unzipSync(archiveOf(new Uint8Array(await file.arrayBuffer())));
      expect(Object.keys(files)[0]).toBe('manifest.json');
      decrypt.mockClear();
      const decoded = await reader.next(file);
      decrypted.push(decrypt.mock.calls.reduce((sum, [, , data]) => sum + data.byteLength, 0));
      expect(decoded.manifest).toEqual(step.manifest);
      expect([...decoded.assets.keys()]).toEqual([...step.assets.keys()]);
      for (const [path, file] of step.assets) {
        expect(Buffer.compare(decoded.assets.get(path)!, file)).toBe(0);
      }
    }
    expect(encrypted[0]).toBeGreaterThan(9_000_000);
    expect(Math.max(encrypted[1]!, encrypted[2]!)).toBeLessThan(2000);
    expect(encrypted[3]).toBeLessThan(5_010_000);
    // Counted in units of 2 MiB, rounded up: about 9,000,000 bytes are 4.3 units, so 5, and the
    // new file of 4,999,995 bytes is 2.4, so 3. A 1 shows that the large file was not decrypted
    // again.
    expect(decrypted.map((bytes) => Math.ceil(bytes / 2 ** 21))).toEqual([5, 1, 1, 3, 1]);
    encrypt.mockRestore();
    decrypt.mockRestore();
  });
});

describe('both ciphers', () => {
  const platformCrypto = globalThis.crypto;
  const withoutCipher = {
    getRandomValues: platformCrypto.getRandomValues.bind(platformCrypto),
  };
  // The first encrypt call works, the second rejects and later ones would work again, so the
  // failure comes when part of the package is already encrypted.
  const failingCipher = {
    ...withoutCipher,
    subtle: {
      importKey: platformCrypto.subtle.importKey.bind(platformCrypto.subtle),
      encrypt: vi
        .fn(platformCrypto.subtle.encrypt.bind(platformCrypto.subtle))
        .mockImplementationOnce(platformCrypto.subtle.encrypt.bind(platformCrypto.subtle))
        .mockRejectedValueOnce(new Error('out of memory')),
    },
  };

  it.each([
    ['platform', 'platform', platformCrypto, platformCrypto],
    ['second', 'platform', withoutCipher, platformCrypto],
    ['platform', 'second', platformCrypto, withoutCipher],
    ['half-failed platform', 'platform', failingCipher, platformCrypto],
  ])('%s writes what %s reads', async (_writer, _reader, writer, reader) => {
    const warn = vi.spyOn(console, 'warn').mockReturnValue();
    vi.stubGlobal('crypto', writer);
    const bytes = await encryptKelvraPackage(contents);
    expect(warn).toHaveBeenCalledTimes(writer === platformCrypto ? 0 : 1);

    vi.stubGlobal('crypto', reader);
    const decoded = await decryptKelvraPackage(bytes);
    expect(decoded.manifest).toEqual(manifest);
    expect([...decoded.assets.keys()]).toEqual([...contents.assets.keys()]);
    for (const [path, file] of contents.assets) {
      expect(Buffer.compare(decoded.assets.get(path)!, file)).toBe(0);
    }
    warn.mockRestore();
  });
});

describe('decryptKelvraPackage', () => {
  const zip = (files: Record<string, string>) =>
    zipSync(Object.fromEntries(Object.entries(files).map(([path, t]) => [path, strToU8(t)])));

  it('reads compressed archives of other writers', async () => {
    const text = 'x'.repeat(5000);
    // The manifest comes last in this archive, so its position must not matter to the reader.
    const decoded = await decryptKelvraPackage(
      packageOf(zip({ 'assets/a.txt': text, 'manifest.json': '{"name":"n"}' })),
    );
    expect(decoded.manifest).toEqual({ name: 'n' });
    expect(new TextDecoder().decode(decoded.assets.get('assets/a.txt'))).toBe(text);
  });

  const corrupt = zipSync(
    { 'manifest.json': strToU8('{}'), 'assets/a': strToU8('hello') },
    { level: 0 },
  );
  // Level 0 stores the text as it is, so it can be found and its h turned into an i while the
  // checksum still belongs to hello.
  corrupt[Buffer.from(corrupt).indexOf('hello')]! ^= 1;

  // The cases go from the outside in: header, ciphertext, archive, contents. Cutting 40 bytes
  // takes away the archive's closing record, which is 22 bytes long, while packageOf still pads
  // and encrypts the rest properly.
  it.each<[string, () => Uint8Array, string]>([
    ['too short', () => strToU8('KELV\x01'), 'Invalid .kelvra file format'],
    ['another version', () => strToU8(`KELV\x02${' '.repeat(32)}`), 'Invalid .kelvra file format'],
    ['no ciphertext', () => packageOf(corrupt).subarray(0, 21), 'damaged'],
    ['a cut-off ciphertext', () => packageOf(corrupt).subarray(0, -5), 'damaged'],
    ['no archive', () => packageOf(strToU8('not a ZIP file')), 'damaged'],
    ['a cut-off archive', () => packageOf(corrupt.subarray(0, -40)), 'damaged'],
    ['a flipped bit', () => packageOf(corrupt), '"assets/a" is corrupt'],
    ['no manifest', () => packageOf(zip({ a: '' })), 'Missing manifest.json in package'],
    ['a list as manifest', () => packageOf(zip({ 'manifest.json': '[]' })), 'not an object'],
    ['broken JSON', () => packageOf(zip({ 'manifest.json': '{' })), 'JSON'],
    ['an escaping path', () => packageOf(zip({ 'manifest.json': '{}', '../a': '' })), 'Unsafe'],
  ])('refuses %s', async (_what, bytes, message) => {
    const logs = [vi.spyOn(console, 'error'), vi.spyOn(console, 'warn')];
    for (const log of logs) log.mockReturnValue();
    await expect(decryptKelvraPackage(bytes())).rejects.toThrow(message);
    for (const log of logs) log.mockRestore();
  });

  it('survives any single damaged byte of an archive', async () => {
    const warn = vi.spyOn(console, 'warn').mockReturnValue();
    const archive = zip({ 'manifest.json': '{"name":"n"}', 'assets/a': 'hello hello hello hello' });
    for (let at = 0; at < archive.length; at++) {
      const damaged = archive.slice();
      // Flips all eight bits, so the byte is sure to change; working on a copy keeps the damage to
      // one byte per round.
      damaged[at]! ^= 0xff;
      const outcome = await decryptKelvraPackage(packageOf(damaged)).catch((error) => error);
      // Damage in a field that the reader ignores may go unnoticed, so a result is allowed too,
      // but then the manifest's name must be right.
      expect(outcome instanceof Error || outcome.manifest.name === 'n').toBe(true);
    }
    warn.mockRestore();
  });
});

it('refuses a package key that is not 32 bytes, without showing it', () => {
  vi.stubGlobal('__KELVRA_PACKAGE_KEY__', 'short-secret');
  // The message must name the setting but not contain the value, which the lookahead rules out.
  expect(packageKey).toThrow(/^(?!.*short-secret).*KELVRA_PACKAGE_KEY/);
});

it('validateManifest lists the faults in order', () => {
  // Faults of the manifest itself come first, then those of the assets in the order of their keys.
  // The rotation of head has three numbers and so adds no fault.
  const assets: Record<string, Record<string, unknown>> = {
    rain: { type: 'sequence', frameCount: 0 },
    head: { type: 'model3d', position: [1, 2], rotation: [0, 0, 0] },
    odd: {},
  };
  expect(
    validateManifest({ assets: assets as FilterManifest['assets'], chain: { passes: [] } }),
  ).toEqual({
    valid: false,
    errors: [
      'Missing schemaVersion',
      'Missing name',
      'Missing or empty filter chain',
      "Sequence asset 'rain' missing folder path",
      "Sequence asset 'rain' has invalid frame count",
      "Asset 'head' missing file path",
      "Asset 'head' has invalid position array",
      "Asset 'odd' missing file path",
    ],
  });
  expect(validateManifest({ schemaVersion: '2.1', ...manifest }).valid).toBe(true);
});
