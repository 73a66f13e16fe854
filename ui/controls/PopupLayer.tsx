import { type ComponentProps, type SyntheticEvent, useLayoutEffect, useRef } from 'react';
import { classNames } from './classNames';
import { useMergedRef } from './mergedRef';
import styles from './PopupLayer.module.css';

const keepInside = (event: SyntheticEvent) => event.stopPropagation();

/**
 * A box in the window's top layer: above every panel and dialog, clipped by none. It stays where it
 * is in the document, so a dialog's focus trap counts it as its own and Tab goes on from the opener.
 */
export function PopupLayer({ ref, className, onClick, onKeyDown, ...rest }: ComponentProps<'div'>) {
  const layer = useRef<HTMLDivElement>(null);

  useLayoutEffect(() => {
    if (!layer.current?.matches(':popover-open')) layer.current?.showPopover();
  }, []);

  // What is pressed in here is not meant for the row or the shortcuts around the opener.
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: callers give the role
    <div
      data-kelvra-overlay=""
      {...rest}
      ref={useMergedRef(layer, ref)}
      popover="manual"
      className={classNames(styles.layer, className)}
      onPointerDown={keepInside}
      onDoubleClick={keepInside}
      onFocus={keepInside}
      onBlur={keepInside}
      onClick={(event) => {
        onClick?.(event);
        event.stopPropagation();
      }}
      onKeyDown={(event) => {
        onKeyDown?.(event);
        event.stopPropagation();
      }}
    />
  );
}
