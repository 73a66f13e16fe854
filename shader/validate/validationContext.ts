/*
 * Keeps one WebGL2 context for the page and hands it out for compiling. Acquiring returns the
 * stored context while it is usable, and otherwise clears it and creates another; a failure comes
 * back as a reason, not as an exception. Resetting, losing the context and creating one all change
 * the same module variable, so each must take care not to disturb a newer context.
 */
import { messageOf } from '../../base/messageOf';

/**
 * Callers tell the two cases apart by `gl`: when it is null, there is a reason to show.
 */
type ContextOrReason =
  { readonly gl: WebGL2RenderingContext } | { readonly gl: null; readonly reason: string };

interface ValidationContext {
  readonly gl: WebGL2RenderingContext;
  readonly stopListening: () => void;
}

/**
 * Nothing is drawn here, so the buffers and smoothing that a visible canvas might want are turned
 * off.
 */
const attributes: WebGLContextAttributes = {
  alpha: false,
  antialias: false,
  depth: false,
  stencil: false,
  preserveDrawingBuffer: false,
};

/** Browsers allow a page few contexts, so every validation shares this one. */
let validationContext: ValidationContext | null = null;

/** The page's context for compiling shaders off screen, or why there is none. */
export function acquireValidationContext(): ContextOrReason {
  if (validationContext && !validationContext.gl.isContextLost()) return validationContext;
  resetValidationContext();
  try {
    return createContext();
  } catch {
    return { gl: null, reason: 'acquiring a WebGL2 context threw' };
  }
}

/** Gives the context back; the next validation makes a new one. */
export function resetValidationContext(): void {
  const context = validationContext;
  // Cleared, and the listener removed, before the context is given up, so the loss caused below
  // isn't handled as an unexpected one.
  validationContext = null;
  context?.stopListening();
  try {
    context?.gl.getExtension('WEBGL_lose_context')?.loseContext();
  } catch {
    // A context that can't be released early goes with its canvas.
  }
}

function createContext(): ContextOrReason {
  const failure = (reason: string): ContextOrReason => ({ gl: null, reason });
  // `typeof` is needed because naming a missing global directly would throw.
  if (typeof WebGL2RenderingContext === 'undefined') {
    return failure('this runtime has no WebGL2');
  }

  let canvas: OffscreenCanvas | HTMLCanvasElement | null;
  try {
    canvas = createCanvas();
  } catch (error) {
    return failure(`could not create a canvas: ${messageOf(error)}`);
  }
  if (!canvas) return failure('no canvas is available in this runtime');

  let gl: WebGL2RenderingContext | null;
  try {
    gl = canvas.getContext('webgl2', attributes) as WebGL2RenderingContext | null;
  } catch (error) {
    return failure(`getContext('webgl2') threw: ${messageOf(error)}`);
  }
  if (!gl) {
    return failure("getContext('webgl2') returned null — WebGL2 is unavailable or blocked");
  }

  const onLost = (event: Event) => {
    event.preventDefault();
    // The event arrives later than the loss itself, and by then a new context may be stored;
    // comparing `gl` keeps that one in place.
    if (validationContext?.gl === gl) validationContext = null;
  };
  canvas.addEventListener('webglcontextlost', onLost);
  const stopListening = () => canvas.removeEventListener('webglcontextlost', onLost);
  // Stored with its own way to remove the listener, which resetValidationContext calls later.
  validationContext = { gl, stopListening };
  return validationContext;
}

/**
 * Prefers an OffscreenCanvas, which needs no document and so also works in a worker. Null means
 * that the runtime has neither. One pixel is enough, as just the compiler is used.
 */
function createCanvas(): OffscreenCanvas | HTMLCanvasElement | null {
  if (typeof OffscreenCanvas !== 'undefined') return new OffscreenCanvas(1, 1);
  if (typeof document === 'undefined') return null;
  const canvas = document.createElement('canvas');
  canvas.width = 1;
  canvas.height = 1;
  return canvas;
}
