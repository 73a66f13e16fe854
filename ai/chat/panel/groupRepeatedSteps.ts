interface StepGroup {
  readonly label: string;
  readonly count: number;
}

/** Equal steps that follow each other become one line. */
export function groupRepeatedSteps(steps: readonly string[]): StepGroup[] {
  const groups: StepGroup[] = [];
  for (const label of steps) {
    const last = groups.at(-1);
    if (last?.label === label) groups[groups.length - 1] = { label, count: last.count + 1 };
    else groups.push({ label, count: 1 });
  }
  return groups;
}
