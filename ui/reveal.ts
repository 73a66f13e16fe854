/** For the `ref` of what opens where its panel or dialog may have to scroll to show it. */
export function reveal(element: HTMLElement | null): void {
  element?.scrollIntoView({ block: 'nearest' });
}
