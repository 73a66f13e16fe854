/*
 * Scores every external IPv4 address by its adapter's name and its range, and gives the best one
 * if it is good enough.
 */
import { type NetworkInterfaceInfo, networkInterfaces } from 'node:os';

type Interfaces = Readonly<Record<string, readonly NetworkInterfaceInfo[] | undefined>>;

const realAdapter = /^(en|wl|eth|wi-fi)/i;
const virtualAdapter = /^(bridge|docker|veth|vmnet|utun|tun|tap|awdl|llw)/i;
/** The first that fits counts. */
const privateRanges: readonly [RegExp, number][] = [
  [/^192\.168\./, 5],
  [/^10\./, 3],
  [/^172\.(1[6-9]|2\d|3[01])\./, 1],
];
const worstScore = -20;

/** The address under which phones on the same network most likely reach this machine. */
export function pickLanAddress(interfaces: Interfaces = networkInterfaces()): string | undefined {
  const candidates = Object.entries(interfaces).flatMap(([name, addresses = []]) =>
    addresses
      .filter(({ family, internal }) => family === 'IPv4' && !internal)
      .map(({ address }) => ({ address, score: scoreOf(name, address) })),
  );
  // The sort is stable, so equal scores keep the order in which the adapters were listed.
  const [best] = candidates.sort((one, other) => other.score - one.score);
  return best && best.score > worstScore ? best.address : undefined;
}

function scoreOf(name: string, address: string): number {
  const range = privateRanges.find(([pattern]) => pattern.test(address))?.[1] ?? 0;
  return (
    (realAdapter.test(name) ? 10 : 0) -
    (virtualAdapter.test(name) ? 20 : 0) -
    (address.startsWith('169.254.') ? 50 : 0) +
    range
  );
}
