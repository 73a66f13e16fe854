/*
 * Answers the sign-in calls that send JSON: each handler reads the body, passes its fields through
 * `textOr` and wraps what `Accounts` gives back.
 */
import { dataReply, type Reply } from './reply';
import { apiPath, type Call, type Route, readJson, signedInAccount, textOr } from './routing';

export const accountRoutes: readonly Route[] = [
  ['GET', apiPath('auth/me'), (call) => dataReply(signedInAccount(call))],
  ['POST', apiPath('auth/login'), logIn],
  ['POST', apiPath('auth/register'), register],
  ['POST', apiPath('auth/2fa/verify'), verifyCode],
];

async function logIn({ accounts, request }: Call): Promise<Reply> {
  const { email, password } = await readJson(request);
  return dataReply(await accounts.logIn(textOr(email), textOr(password)));
}

async function register({ accounts, request }: Call): Promise<Reply> {
  const { name, email, password } = await readJson(request);
  return dataReply(await accounts.register(textOr(name), textOr(email), textOr(password)));
}

/**
 * Second step after a login that answered with `requireTwoFactor`: the email must be the same one,
 * since the pending code is kept under it.
 */
async function verifyCode({ accounts, request }: Call): Promise<Reply> {
  const { email, code } = await readJson(request);
  return dataReply(accounts.verifyCode(textOr(email), textOr(code)));
}
