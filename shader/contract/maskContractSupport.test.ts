/*
 * Swaps one probe after another into the module's shared slot and checks that silence, an unsure
 * answer and a rejected promise each come back as unknown and not as an error.
 */
import { expect, test } from 'vitest';
import {
  installDefaultMaskContractProbe,
  installMaskContractProbe,
  queryFaceMaskContractSupport,
} from './maskContractSupport';

test('an unsure or failing runtime leaves the support unknown', async () => {
  installDefaultMaskContractProbe();
  const unreported = await queryFaceMaskContractSupport();
  expect(unreported).toMatchObject({ support: 'unknown', version: null });

  installMaskContractProbe(async () => ({ support: 'unknown', version: 1 }));
  // The reported version is laid over the default status, so the default's detail text survives.
  expect(await queryFaceMaskContractSupport()).toEqual({ ...unreported, version: 1 });

  installMaskContractProbe(() => Promise.reject(new Error('engine gone')));
  const failed = await queryFaceMaskContractSupport();
  expect(failed.support).toBe('unknown');
  expect(failed.detail).toContain('failed: engine gone.');
});
