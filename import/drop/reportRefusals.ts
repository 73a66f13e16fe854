import { toast } from '../../ui/notices/toast';

export interface Refusal {
  readonly name: string;
  /** The notice's title while no other file is refused. */
  readonly title: string;
  readonly why: string;
}

/** Several refusals share a notice: one for each would push the others off the screen. */
export function reportRefusals(refusals: readonly Refusal[]): void {
  const [first] = refusals;
  if (!first) return;
  if (refusals.length === 1) toast.error(first.title, first.why);
  else {
    const list = refusals.map(({ name, why }) => `${name}: ${why}`).join('\n');
    toast.error(`${refusals.length} files were not added`, list);
  }
}
