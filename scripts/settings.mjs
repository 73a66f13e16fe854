import { randomBytes } from 'node:crypto';
import { existsSync, readFileSync, renameSync, writeFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';

const localFile = fileURLToPath(new URL('../.kelvra.local.json', import.meta.url));

/**
 * The key that packages are encrypted with. It must equal the key of the engine build the packages
 * are meant for; without one, a random key is made for this checkout.
 * @returns {string}
 */
export function packageKey() {
  const key = process.env.KELVRA_PACKAGE_KEY ?? localKey();
  if (Buffer.byteLength(key) !== 32) {
    throw new Error('KELVRA_PACKAGE_KEY must be exactly 32 bytes long.');
  }
  return key;
}

function localKey() {
  if (existsSync(localFile)) {
    const stored = JSON.parse(readFileSync(localFile, 'utf8')).packageKey;
    if (typeof stored !== 'string') throw new Error('.kelvra.local.json holds no packageKey text.');
    return stored;
  }
  const key = randomBytes(16).toString('hex');
  const draft = `${localFile}.part`;
  writeFileSync(draft, `${JSON.stringify({ packageKey: key }, null, 2)}\n`, { mode: 0o600 });
  // Broken off, half a file would stop every later start.
  renameSync(draft, localFile);
  console.log('No package key is set: made a random one for this checkout (.kelvra.local.json).');
  return key;
}

/** Values fixed when the program is built; `settings.d.ts` declares them. */
export function buildConstants() {
  return { __KELVRA_PACKAGE_KEY__: JSON.stringify(packageKey()) };
}
