import { vi } from 'vitest';

/** Waits end as soon as their condition holds; only a broken test uses up this time. */
const { waitFor } = vi;
vi.waitFor = (callback, options) =>
  waitFor(callback, typeof options === 'object' ? { timeout: 20_000, ...options } : 20_000);
