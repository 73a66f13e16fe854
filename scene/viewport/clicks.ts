import type { ThreeEvent } from '@react-three/fiber';

/** In px. What goes farther has turned the camera or dragged a handle. */
const clickSlack = 3;

/** Makes an object take clicks, which then don't reach what is behind it. */
export const takesClicks = (onClick?: () => void) => ({
  onClick: (event: ThreeEvent<MouseEvent>) => {
    event.stopPropagation();
    if (event.delta <= clickSlack) onClick?.();
  },
});
