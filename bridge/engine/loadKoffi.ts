import { createRequire } from 'node:module';

/** Loaded when first needed: where it is missing, the rest of the bridge must still work. */
export const loadKoffi = () => createRequire(__filename)('koffi') as typeof import('koffi');
