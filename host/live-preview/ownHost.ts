import { isIP } from 'node:net';
import { hostname } from 'node:os';

/**
 * Whether a request's Host header means this machine. Any other name is a foreign web page's own, which
 * it had lead here: its browser takes what we answer for that page's data.
 */
export function isOwnHost(host: string | undefined, machine = hostname()): boolean {
  const name = withoutDot((host ?? '').replace(/:\d*$/, '').toLowerCase());
  if (isIP(name.replace(/^\[(.*)\]$/, '$1'))) return true;
  const full = withoutDot(machine.toLowerCase());
  const short = full.replace(/\..*$/s, '');
  return name !== '' && ['localhost', full, short, `${short}.local`].includes(name);
}

const withoutDot = (name: string) => name.replace(/\.$/, '');
