import { type CSSProperties, type RefObject, useCallback, useLayoutEffect, useState } from 'react';

export type Anchor = RefObject<Element | null>;

/** Where a pop-up list goes: hanging from `top`, or standing on `bottom` when it opens upwards. */
export type PopupPlacement = { readonly left: number; readonly width: number } & (
  | { readonly top: number; readonly bottom?: undefined }
  | { readonly bottom: number; readonly top?: undefined }
);

export interface AnchorRect {
  readonly left: number;
  readonly top: number;
  readonly right: number;
  readonly bottom: number;
  readonly width: number;
  readonly height: number;
}

const gap = 6;
/** Between a list and the window's edge. */
const windowMargin = 8;

/** Under the anchor, or above it when the list doesn't fit below and there is more room above. */
function placePopup(
  anchor: AnchorRect,
  neededHeight: number,
  windowHeight: number,
): PopupPlacement {
  const { left, width } = anchor;
  const below = windowHeight - anchor.bottom;
  return below < neededHeight && anchor.top > below
    ? { bottom: windowHeight - anchor.top + gap, left, width }
    : { top: anchor.bottom + gap, left, width };
}

function useFollowedAnchor<T>(
  anchor: Anchor,
  active: boolean,
  read: (rect: AnchorRect) => T,
): T | null {
  const [followed, setFollowed] = useState<T | null>(null);

  useLayoutEffect(() => {
    if (!active) return;
    const follow = () => {
      const element = anchor.current;
      if (element?.isConnected) setFollowed(read(element.getBoundingClientRect()));
    };
    follow();
    // Scroll events don't bubble: only capturing sees those of inner containers.
    window.addEventListener('scroll', follow, true);
    window.addEventListener('resize', follow);
    return () => {
      window.removeEventListener('scroll', follow, true);
      window.removeEventListener('resize', follow);
      setFollowed(null);
    };
  }, [anchor, active, read]);

  return active ? followed : null;
}

/** The placement of an open pop-up list, following its anchor; null until there is one. */
export function useAnchoredPopup(
  anchor: Anchor,
  open: boolean,
  neededHeight = 240,
): PopupPlacement | null {
  const place = useCallback(
    (rect: AnchorRect) => placePopup(rect, neededHeight, window.innerHeight),
    [neededHeight],
  );
  return useFollowedAnchor(anchor, open, place);
}

const wholeRect = ({ left, top, right, bottom, width, height }: AnchorRect): AnchorRect => ({
  left,
  top,
  right,
  bottom,
  width,
  height,
});

/** The anchor's rectangle while active, followed through scrolling and resizing. */
export function useAnchorRect(anchor: Anchor, active: boolean): AnchorRect | null {
  return useFollowedAnchor(anchor, active, wholeRect);
}

/** How a pop-up list is laid out at its placement; `PopupLayer` puts it in the top layer. */
export function anchoredPopupStyle(placement: PopupPlacement, width?: number): CSSProperties {
  const taken = (placement.top ?? placement.bottom) + windowMargin;
  return {
    position: 'fixed',
    left: placement.left,
    top: placement.top ?? 'auto',
    bottom: placement.bottom ?? 'auto',
    // A list may be wider than its field, as far as the window goes.
    width: width ?? 'max-content',
    minWidth: placement.width,
    maxWidth: `max(${placement.width}px, min(420px, 100vw - ${placement.left + windowMargin}px))`,
    maxHeight: `min(60vh, 480px, 100vh - ${taken}px)`,
    overflowY: 'auto',
  };
}
