/*
 * Serves the browser pages: one that switches the code at sign-in on or off, and one that signs a
 * person in for a program waiting at the `redirect` address. Sign-in can take two posts to the
 * same address, first the password and then the code, and ends in a redirect that carries the
 * token. A refusal from `Accounts` becomes a notice on the page shown again.
 */
import type { SignIn } from './accounts';
import { accountPage, codePage, signInPage } from './pages';
import { pageReply, Refusal, type Reply, redirectReply } from './reply';
import { apiPath, type Call, type Route, readForm } from './routing';

const providerNames: Readonly<Record<string, string>> = { google: 'Google', github: 'GitHub' };
const providerPath = apiPath('auth/(google|github)');

/** What a person opens in a browser. */
export const pageRoutes: readonly Route[] = [
  ['GET', /^\/$/, () => pageReply(accountPage())],
  ['POST', /^\/$/, changeTwoFactor],
  ['GET', providerPath, showSignIn],
  ['POST', providerPath, signIn],
];

async function changeTwoFactor({ accounts, request }: Call): Promise<Reply> {
  // Browsers send a ticked box without a value as 'on' and leave an unticked one out, so a missing
  // field means off.
  const { email = '', password = '', twoFactor } = await readForm(request);
  try {
    await accounts.setTwoFactor(email, password, twoFactor === 'on');
  } catch (error) {
    return pageReply(accountPage(refusalText(error)));
  }
  const change = twoFactor === 'on' ? 'now asks' : 'no longer asks';
  return pageReply(accountPage(`Saved. The account ${change} for a code.`));
}

function showSignIn({ part, query }: Call): Reply {
  callbackAddress(query);
  return pageReply(signInPage(providerNames[part] ?? part));
}

async function signIn({ accounts, request, part, query }: Call): Promise<Reply> {
  // Checked before the form is read, so a refused address opens no session and sends no code.
  const callback = callbackAddress(query);
  const { step, name = '', email = '', password = '', code = '' } = await readForm(request);
  let result: SignIn;
  try {
    if (step === 'register') result = await accounts.register(name, email, password);
    else if (step === 'code') result = accounts.verifyCode(email, code);
    else result = await accounts.logIn(email, password);
  } catch (error) {
    const notice = refusalText(error);
    return pageReply(
      step === 'code' ? codePage(email, notice) : signInPage(providerNames[part] ?? part, notice),
    );
  }
  if (!('token' in result)) return pageReply(codePage(email));
  // `set` keeps the other parameters of the address, so what the program put there comes back to
  // it.
  callback.searchParams.set('token', result.token);
  callback.searchParams.set('email', email);
  return redirectReply(callback.href);
}

/** The token goes to a program on this machine and nowhere else. */
function callbackAddress(query: URLSearchParams): URL {
  const redirect = query.get('redirect') ?? '';
  const address = URL.canParse(redirect) ? new URL(redirect) : undefined;
  if (address?.protocol === 'http:' && address.hostname === '127.0.0.1') return address;
  throw new Refusal(400, 'INVALID_INPUT', 'The redirect address must be on 127.0.0.1.');
}

function refusalText(error: unknown): string {
  // Other errors aren't for the page and go on to the caller.
  if (error instanceof Refusal) return error.message;
  throw error;
}
