/*
 * Connects the account and studio-filter functions to named channels by way of `handle`. Neither
 * function here holds state or logic: a channel passes its arguments on to one function of the
 * sign-in or filter code. The two groups are registered separately, and no channel is bound until
 * these functions are called.
 */
import { handle } from '../ipc';
import { cancelPendingOAuth, loginWithOAuth } from './browserSignIn';
import {
  getSession,
  loginWithPassword,
  logoutAccount,
  registerAccount,
  verifyTwoFactor,
} from './signIn';
import {
  createStudioFilter,
  deleteStudioFilter,
  listFilterCategories,
  listStudioFilters,
  submitStudioFilter,
  updateStudioFilter,
} from './studioFilters';

export function registerAuthHandlers(): void {
  handle('auth:session', getSession);
  // The event comes first and is dropped; the rest goes on in order, so an omitted `keepSignedIn`
  // stays omitted.
  handle('auth:loginPassword', (_event, ...args) => loginWithPassword(...args));
  handle('auth:verify2fa', (_event, ...args) => verifyTwoFactor(...args));
  handle('auth:register', (_event, ...args) => registerAccount(...args));
  handle('auth:loginOAuth', (_event, ...args) => loginWithOAuth(...args));
  handle('auth:cancelOAuth', cancelPendingOAuth);
  handle('auth:logout', logoutAccount);
}

export function registerStudioFilterHandlers(): void {
  handle('studioFilters:list', listStudioFilters);
  handle('studioFilters:categories', listFilterCategories);
  handle('studioFilters:create', (_event, request) => createStudioFilter(request));
  handle('studioFilters:update', (_event, request) => updateStudioFilter(request));
  handle('studioFilters:delete', (_event, id) => deleteStudioFilter(id));
  handle('studioFilters:submit', (_event, id, body) => submitStudioFilter(id, body));
}
