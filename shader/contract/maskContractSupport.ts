import { messageOf } from '../../base/messageOf';

export type MaskContractSupport = 'supported' | 'unsupported' | 'unknown';

/** Whether the runtime takes the values that a face-mask shader declares. */
export interface MaskContractStatus {
  readonly support: MaskContractSupport;
  /** The contract version that the runtime reports. */
  readonly version: number | null;
  readonly detail: string;
}

/** Asks the runtime. One that knows nothing may leave the rest out. */
export type MaskContractProbe = () => Promise<
  MaskContractStatus | ({ readonly support: 'unknown' } & Partial<MaskContractStatus>)
>;

const unreported: MaskContractStatus = {
  support: 'unknown',
  version: null,
  detail:
    'The selected runtime has not reported which Face Mask shader contract it implements. The capability call exists in the SDK but is not exposed to Studio yet, so declared values are kept in the project and left out of the packed shader.',
};

/** Mask starters whose values wait for the runtime's answer. */
export const maskStartersAwaitingSupport = [
  'Tint pulse',
  'UV ripple',
  'Edge glow',
  'Dissolve',
] as const;

let probe: MaskContractProbe | undefined;

export function installMaskContractProbe(next: MaskContractProbe): void {
  probe = next;
}

/** Until the runtime can be asked, the answer is that nothing is known. */
export function installDefaultMaskContractProbe(): void {
  installMaskContractProbe(async () => unreported);
}

export async function queryFaceMaskContractSupport(): Promise<MaskContractStatus> {
  if (!probe) return unreported;
  try {
    const answer = await probe();
    return answer.support === 'unknown'
      ? { ...unreported, ...answer }
      : (answer as MaskContractStatus);
  } catch (error) {
    const message = messageOf(error);
    return {
      support: 'unknown',
      version: null,
      detail: `Asking the runtime which Face Mask contract it implements failed: ${message}. Declared values stay out of the packed shader.`,
    };
  }
}

export function isMaskContractUnconfirmed(support: MaskContractSupport): boolean {
  return support !== 'supported';
}

const descriptions: Readonly<Record<MaskContractSupport, string>> = {
  supported:
    'The selected runtime reports Face Mask shader contract v2, so these are packed with the shader.',
  unsupported:
    'The selected runtime does not have Face Mask shader contract v2. These stay in the project and are left out of the packed shader.',
  unknown:
    'Values are opt-in and versioned: they need Face Mask shader contract v2, and Studio keeps them out of the packed shader until the runtime reports it.',
};

/** The sentence under the list of a mask's values. */
export function describeMaskContractSupport(support: MaskContractSupport): string {
  return descriptions[support];
}
