import { createContext, type PointerEvent, useCallback, useEffect, useRef } from 'react';
import type { FilterLayer } from '../../../document/filterManifest';
import type { CanvasRect, LayerDrag, Pointer } from './dragLayer';
import { replaceLayer } from './replaceLayer';

interface DraggedLayer<Layer extends FilterLayer> {
  readonly layer: Layer;
  readonly index: number;
}

export type BeginDrag = <Layer extends FilterLayer>(
  event: PointerEvent,
  dragged: DraggedLayer<Layer>,
  begin: (start: { canvas: CanvasRect; pointer: Pointer }, layer: Layer) => LayerDrag,
) => void;

/** Starts dragging a layer of the canvas that the caller stands in. */
export const BeginDragContext = createContext<BeginDrag>(() => {});

/** Lets the pointer change a layer until it is released, wherever in the window it goes. */
export function useLayerDragging(canvas: React.RefObject<HTMLElement | null>): BeginDrag {
  const end = useRef(() => {});
  useEffect(() => () => end.current(), []);

  return useCallback(
    (event, { layer, index }, begin) => {
      if (event.button !== 0) return;
      event.stopPropagation();
      end.current();
      // Read once: asking for it at each step would have the page laid out anew every time.
      const rect = canvas.current?.getBoundingClientRect();
      if (!rect?.width || !rect.height) return;
      const change = begin({ canvas: rect, pointer: event.nativeEvent }, layer);
      end.current = followPointer(event.nativeEvent, (pointer) =>
        // Another layer may have come to this place since.
        replaceLayer(index, (current) =>
          current.id === layer.id ? change(current, pointer) : undefined,
        ),
      );
    },
    [canvas],
  );
}

function followPointer(start: Pointer, move: (pointer: Pointer) => void): () => void {
  const listeners = new AbortController();
  const end = () => listeners.abort();
  let hasMoved = false;
  const handleMove = (event: globalThis.PointerEvent) => {
    // A dialog that opened in mid-drag has kept the release to itself.
    if (event.buttons === 0) return end();
    // Some systems report a move with every press, and a mere click must change nothing.
    hasMoved ||= event.clientX !== start.clientX || event.clientY !== start.clientY;
    if (hasMoved) move(event);
  };
  const { signal } = listeners;
  window.addEventListener('pointermove', handleMove, { signal });
  window.addEventListener('pointerup', end, { signal });
  window.addEventListener('pointercancel', end, { signal });
  return end;
}
