/** Puts the keyboard at the marked row of the layer list, else at the one that Tab leads to. */
export function focusLayerList(): void {
  const find = (mark: string) => document.querySelector<HTMLElement>(`[data-row-id]${mark}`);
  (find('[aria-selected="true"]') ?? find('[tabindex="0"]'))?.focus();
}
