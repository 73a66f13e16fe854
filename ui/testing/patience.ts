import { vi } from 'vitest';

const patience = 20_000;

/** Waits end as soon as their condition holds; only a broken test uses up this time. */
const { waitFor, waitUntil } = vi;
vi.waitFor = (callback, options) => waitFor(callback, patient(options));
vi.waitUntil = (callback, options) => waitUntil(callback, patient(options));

const patient = (options?: Parameters<typeof waitFor>[1]) =>
  typeof options === 'object' ? { timeout: patience, ...options } : patience;
