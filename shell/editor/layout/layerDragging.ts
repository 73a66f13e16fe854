import { createContext, type PointerEvent, useCallback, useEffect, useRef } from 'react';
import type { FilterLayer } from '../../../document/filterManifest';
import { useProjectStore } from '../../../document/store/projectStore';
import type { CanvasRect, LayerDrag, Pointer } from './dragLayer';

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
      end.current = followPointer((pointer) => changeLayer(index, layer.id, change, pointer));
    },
    [canvas],
  );
}

function followPointer(move: (pointer: Pointer) => void): () => void {
  const listeners = new AbortController();
  const end = () => listeners.abort();
  const { signal } = listeners;
  window.addEventListener('pointermove', move, { signal });
  window.addEventListener('pointerup', end, { signal });
  window.addEventListener('pointercancel', end, { signal });
  return end;
}

function changeLayer(index: number, id: string, change: LayerDrag, pointer: Pointer): void {
  const { project, updateManifest } = useProjectStore.getState();
  const layers = project?.manifest.layers;
  const layer = layers?.[index];
  // Another layer may have come to this place since.
  if (!project || !layers || !layer || layer.id !== id) return;
  const changed = change(layer, pointer);
  if (changed) updateManifest({ ...project.manifest, layers: layers.with(index, changed) });
}
