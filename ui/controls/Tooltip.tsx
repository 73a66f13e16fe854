import {
  type CSSProperties,
  cloneElement,
  type ReactElement,
  useId,
  useRef,
  useState,
} from 'react';
import { useEscapeDismissal } from '../dismissal';
import { type AnchorRect, useAnchorRect } from './anchoredPopup';
import { PopupLayer } from './PopupLayer';
import styles from './Tooltip.module.css';

export interface TooltipProps {
  /** Empty while there is nothing to explain. */
  readonly text: string;
  readonly side?: 'top' | 'bottom';
  /** The one element that the text describes. */
  readonly children: ReactElement<{ 'aria-describedby'?: string }>;
}

const edgeMargin = 100;
const roomNeeded = 56;
const gap = 8;
/** A text of more characters gets a wider box, on the side that has more room. */
const longText = 200;
const longTextWidth = 360;

function placeTooltip(anchor: AnchorRect, side: 'top' | 'bottom', text: string) {
  const centre = anchor.left + anchor.width / 2;
  const left = Math.max(Math.min(centre, window.innerWidth - edgeMargin), edgeMargin);
  if (text.length > longText) {
    const widthAround = 2 * (Math.min(left, window.innerWidth - left) - gap);
    const maxWidth = Math.min(longTextWidth, widthAround);
    return {
      left,
      maxWidth,
      ...besideAnchor(anchor, anchor.top > window.innerHeight - anchor.bottom),
    };
  }
  const below = window.innerHeight - anchor.bottom;
  const isAbove = side === 'top' ? anchor.top > roomNeeded : below < roomNeeded;
  return { left, ...besideAnchor(anchor, isAbove) };
}

/** A text too tall for its side covers the anchor rather than end outside the window. */
function besideAnchor(anchor: AnchorRect, isAbove: boolean): CSSProperties {
  const distance = (isAbove ? window.innerHeight - anchor.top : anchor.bottom) + gap;
  return isAbove
    ? { bottom: distance, translate: `-50% max(0px, 100% + ${distance}px - 100vh)` }
    : { top: distance, translate: `-50% min(0px, 100vh - 100% - ${distance}px)` };
}

/** A short explanation on hover or focus, which assistive technology can read at any time. */
export function Tooltip({ text, side = 'top', children }: TooltipProps) {
  const id = useId();
  const wrapper = useRef<HTMLSpanElement>(null);
  const [showing, setShowing] = useState(false);
  const hasText = text !== '';
  const anchor = useAnchorRect(wrapper, showing && hasText);
  const show = () => setShowing(true);
  const hide = () => setShowing(false);
  const showOnHover = () => {
    // An open menu lies inside the wrapper, too, and would be covered.
    if (!wrapper.current?.querySelector('[aria-haspopup][aria-expanded="true"]')) show();
  };
  useEscapeDismissal('tooltip', showing && hasText, hide);

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: only watches the control inside it
    <span
      ref={wrapper}
      className={styles.wrapper}
      onPointerEnter={showOnHover}
      onPointerLeave={hide}
      onPointerDownCapture={hide}
      // A press that gives the focus has just hidden it.
      onFocus={({ target }) => target.matches(':focus-visible') && show()}
      onBlur={hide}
    >
      {cloneElement(children, { 'aria-describedby': id })}
      {anchor ? (
        // Not marked as an overlay: the engine's picture would blink at every hover.
        <PopupLayer
          id={id}
          role="tooltip"
          data-kelvra-overlay={undefined}
          className={styles.tooltip}
          style={placeTooltip(anchor, side, text)}
        >
          {text}
        </PopupLayer>
      ) : (
        <span id={id} role="tooltip" className={styles.hidden}>
          {text}
        </span>
      )}
    </span>
  );
}
