let press: object | undefined;

/** The same for as long as the pointer is held down: what one drag changes is one step to undo. */
export const pointerPress = () => press;

const follow = ({ buttons }: PointerEvent) => {
  press = buttons === 0 ? undefined : (press ?? {});
};
// A move tells of a release that another window has kept to itself.
for (const type of ['pointerdown', 'pointermove', 'pointerup', 'pointercancel'] as const) {
  globalThis.addEventListener?.(type, follow, { capture: true, passive: true });
}
