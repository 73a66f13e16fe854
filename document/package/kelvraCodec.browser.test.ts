/*
 * Checks that the codec agrees byte for byte with a package encrypted elsewhere, and that a large
 * encryption keeps handing control back to the page. Both cases replace platform functions with
 * spies, which are restored after each test.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { decryptKelvraPackage, encryptKelvraPackage } from './kelvraCodec';

afterEach(() => vi.restoreAllMocks());

/** Encrypted by Node's own cipher, with the initialisation vector "fixed test bytes". */
const packageFromNode =
  'S0VMVgFmaXhlZCB0ZXN0IGJ5dGVz7VinQy5d2OdfeS2cFTKFCPOoJ4kyPVQPNde4DfHCgxhDQNVeSBtnLNCvR/j50zzA' +
  'nDIqLuWI73naCBWHUPjFvzCnV55NoGiF+EOhsfsQde8XVve2xVvfz2fcXaVfpJwaFo6glTRshATwe+zw+j60lLQfMnnc' +
  'cNDIZhbVK5T2cuqhfMS5Pb4EzX2/ZtaG3UGLBknyyq+zM6US4RdBzOzpTOdbDIDM606IPADgGE6ot2dsK5RV/d3SQADm' +
  'q93EHzqwns7iRPHHIlSwbXx3+gyMhyk+Q70fHLBk/p3JnmnL/YUjmyNKL22+/XsnAtgmaPUWtsXavcIR5nzo+I0s++fW' +
  'Bbj5KRlYONpNKAmbcD3U4y2UkH9zGUco62dbJKwIwYS1s/5Tbn0Le5Gbwv1nAZq3KmXwquUMnoH4uB/+vDQAAaa3kFZo' +
  'dKuLiR5qJMJ+BviD';
const contents = {
  manifest: { name: 'n' },
  assets: new Map([['assets/a', new Uint8Array([1, 2, 3])]]),
};

it('reads what Node encrypted, and writes the same bytes', async () => {
  const bytes = Uint8Array.from(atob(packageFromNode), (character) => character.charCodeAt(0));
  expect(await decryptKelvraPackage(bytes)).toEqual(contents);

  vi.spyOn(crypto, 'getRandomValues').mockImplementation((target) => {
    // The text is exactly 16 bytes long, one AES block, so it fills the vector; with that fixed,
    // the output can be compared as a whole.
    (target as unknown as Uint8Array).set(new TextEncoder().encode('fixed test bytes'));
    return target;
  });
  expect(await encryptKelvraPackage(contents)).toEqual(bytes);
});

it('leaves the page free while it encrypts, also without the platform’s cipher', async () => {
  let slices = 0;
  // Bound before the spy goes in; the spy would otherwise call itself.
  const encrypt = crypto.subtle.encrypt.bind(crypto.subtle);
  vi.spyOn(crypto.subtle, 'encrypt').mockImplementation((...job) => {
    slices += 1;
    return encrypt(...job);
  });
  // Every slice seems to hold the page for longer than it can wait.
  let now = 0;
  vi.spyOn(performance, 'now').mockImplementation(() => (now += 1000));
  let pageTurns = 0;
  // Each message that port1 receives makes port2 send the next, so the count grows whenever the
  // event loop gets a turn.
  const { port1, port2 } = new MessageChannel();
  port1.onmessage = () => {
    pageTurns += 1;
    port2.postMessage(null);
  };
  port2.postMessage(null);
  const data = new Uint8Array(17 << 20);
  // getRandomValues refuses more than 65,536 bytes at once.
  for (let at = 0; at < data.length; at += 65_536) {
    crypto.getRandomValues(data.subarray(at, at + 65_536));
  }
  const large = { manifest: {}, assets: new Map([['assets/a', data]]) };

  await encryptKelvraPackage(large);
  expect(slices).toBe(3);
  // Without subtle the codec has to use its other cipher; the count restarts so that only this run
  // is tested.
  vi.spyOn(crypto, 'subtle', 'get').mockReturnValue(undefined as never);
  pageTurns = 0;
  await encryptKelvraPackage(large);
  port1.close();
  expect(pageTurns).toBeGreaterThanOrEqual(20);
});
