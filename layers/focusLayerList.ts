/** Puts the keyboard at the row of the layer list that Tab leads to. */
export function focusLayerList(): void {
  document.querySelector<HTMLElement>('[data-row-id][tabindex="0"]')?.focus();
}
