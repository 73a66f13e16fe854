/*
 * Registers accounts, checks passwords and opens sessions, with accounts and sessions in two JSON
 * files and pending codes in memory alone, so a restart voids the codes. Registering leads
 * straight to a session. Logging in does so too unless the account has `twoFactor` set: then a
 * code is handed to `sendCode`, and `verifyCode` opens the session instead. The caller gets the
 * token once, and `ofToken` later finds the account by the token's hash.
 */
import {
  createHash,
  randomBytes,
  randomInt,
  randomUUID,
  scrypt,
  timingSafeEqual,
} from 'node:crypto';
import { join } from 'node:path';
import { promisify } from 'node:util';
import { JsonFile } from './jsonFile';
import { Refusal } from './reply';

export interface Account {
  readonly id: string;
  readonly name: string;
  readonly email: string;
  readonly twoFactor: boolean;
}

interface StoredAccount extends Account {
  readonly salt: string;
  readonly passwordHash: string;
}

interface PendingCode {
  readonly code: string;
  readonly account: Account;
  readonly expires: number;
  guessesLeft: number;
}

/** Either a session, or the wish for a code. */
export type SignIn =
  { readonly token: string } | { readonly requireTwoFactor: true; readonly userId: string };

/**
 * The type arguments pick the form of `scrypt` that takes no options, so Node's default cost
 * applies, and the stored hashes depend on it.
 */
const hashPassword = promisify<string, string, number, Buffer>(scrypt);
const codeLifetimeMs = 10 * 60_000;
const guessesPerCode = 5;

/** Accounts and their sessions. Of passwords and tokens only hashes are kept. */
export class Accounts {
  private readonly accounts: JsonFile<readonly StoredAccount[]>;
  private readonly sessions: JsonFile<Readonly<Record<string, string>>>;
  private readonly codes = new Map<string, PendingCode>();

  constructor(
    dataFolder: string,
    private readonly sendCode: (email: string, code: string) => void,
  ) {
    this.accounts = new JsonFile(join(dataFolder, 'accounts.json'), []);
    this.sessions = new JsonFile(join(dataFolder, 'sessions.json'), {});
  }

  async register(name: string, email: string, password: string): Promise<SignIn> {
    const address = normaliseEmail(email);
    if (!name.trim()) throw invalid('Please enter your name.');
    if (!/^[^\s@]+@[^\s@]+$/.test(address)) throw invalid('Please enter a valid email address.');
    if (password.length < 8) throw invalid('Use at least 8 characters for the password.');
    const salt = randomBytes(16).toString('hex');
    const passwordHash = (await hashPassword(password, salt, 64)).toString('hex');
    const account = { id: randomUUID(), name: name.trim(), email: address, twoFactor: false };
    // The check for a taken email sits inside the update, which reads and writes without an await:
    // two registrations in this process can't both pass it while a password is being hashed.
    // Throwing here leaves the file as it was, since nothing is written before the callback
    // returns.
    this.accounts.update((accounts) => {
      if (accounts.some((other) => other.email === address)) {
        throw new Refusal(409, 'EMAIL_TAKEN', 'There is already an account with this email.');
      }
      return [...accounts, { ...account, salt, passwordHash }];
    });
    return this.openSession(account);
  }

  async logIn(email: string, password: string): Promise<SignIn> {
    const account = await this.checkPassword(email, password);
    if (!account.twoFactor) return this.openSession(account);
    // The upper bound is excluded, so this draws 0 to 999999, and 42 becomes '000042'.
    const code = String(randomInt(1_000_000)).padStart(6, '0');
    const expires = Date.now() + codeLifetimeMs;
    // Keyed by email, so a new login replaces the earlier code and its count of guesses.
    this.codes.set(account.email, { code, account, expires, guessesLeft: guessesPerCode });
    this.sendCode(account.email, code);
    return { requireTwoFactor: true, userId: account.id };
  }

  verifyCode(email: string, code: string): SignIn {
    const address = normaliseEmail(email);
    const pending = this.codes.get(address);
    // The count drops with each try on an unexpired code, right or wrong: five tries take it from
    // 5 to 0, and a sixth is refused even with the right code. Past the expiry the count isn't
    // touched, because `&&` stops before it.
    const open = pending && pending.expires > Date.now() && pending.guessesLeft-- > 0;
    if (!open || code.trim() !== pending.code) {
      throw new Refusal(401, 'INVALID_CODE', 'Invalid or expired code');
    }
    this.codes.delete(address);
    return this.openSession(pending.account);
  }

  async setTwoFactor(email: string, password: string, twoFactor: boolean): Promise<void> {
    const { id } = await this.checkPassword(email, password);
    this.accounts.update((accounts) =>
      accounts.map((account) => (account.id === id ? { ...account, twoFactor } : account)),
    );
  }

  /** The account that a session token belongs to. */
  ofToken(token: string): Account | undefined {
    const sessions = this.sessions.read();
    const key = hashToken(token);
    const id = Object.hasOwn(sessions, key) ? sessions[key] : undefined;
    const found = id && this.accounts.read().find((account) => account.id === id);
    return found ? publicPart(found) : undefined;
  }

  private async checkPassword(email: string, password: string): Promise<Account> {
    const address = normaliseEmail(email);
    const account = this.accounts.read().find((other) => other.email === address);
    // Hashes even when no account was found, so an unknown email takes the same work and gets the
    // same refusal as a wrong password.
    const hash = await hashPassword(password, account?.salt ?? '', 64);
    if (!account || !timingSafeEqual(hash, Buffer.from(account.passwordHash, 'hex'))) {
      throw new Refusal(401, 'WRONG_LOGIN', 'The email or the password is wrong.');
    }
    return publicPart(account);
  }

  private openSession({ id }: Account): SignIn {
    const token = randomBytes(32).toString('base64url');
    this.sessions.update((sessions) => ({ ...sessions, [hashToken(token)]: id }));
    return { token };
  }
}

/**
 * Drops the salt and the hash by naming what stays, so a field added to `StoredAccount` doesn't
 * get out unless it is listed here.
 */
function publicPart({ id, name, email, twoFactor }: StoredAccount): Account {
  return { id, name, email, twoFactor };
}

function normaliseEmail(email: string): string {
  return email.trim().toLowerCase();
}

function hashToken(token: string): string {
  return createHash('sha256').update(token).digest('hex');
}

function invalid(message: string): Refusal {
  return new Refusal(400, 'INVALID_INPUT', message);
}
