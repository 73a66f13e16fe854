/** Browsers only decode and play what is in the page, so an unseen source hides far off its edge. */
export function attachHidden(element: HTMLElement): void {
  element.setAttribute('aria-hidden', 'true');
  Object.assign(element.style, {
    position: 'fixed',
    left: '-99999px',
    width: '1px',
    height: '1px',
    pointerEvents: 'none',
  });
  document.body.append(element);
}
