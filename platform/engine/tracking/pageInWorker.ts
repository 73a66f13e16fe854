/**
 * The trackers' packages were written for a page: they load their parts through script elements and
 * ask for canvases. This gives a worker the little of a page that they use.
 */
export function pretendToBePage(): void {
  const scope = globalThis as unknown as Record<string, unknown>;
  scope.window = globalThis;
  scope.document = {
    createElement: (name: string) =>
      name === 'canvas' ? new OffscreenCanvas(1, 1) : scriptElement(),
    body: { appendChild: (script: ScriptElement) => script.load() },
    addEventListener: () => undefined,
  };
  // Only asked whether a picture is one of these.
  scope.HTMLVideoElement = class {};
  scope.HTMLImageElement = class {};
}

declare function importScripts(address: string): void;

interface ScriptElement {
  load(): void;
}

function scriptElement() {
  let address = '';
  const listeners = new Map<string, () => void>();
  return {
    setAttribute(name: string, value: string) {
      if (name === 'src') address = value;
    },
    addEventListener(event: string, listener: () => void) {
      listeners.set(event, listener);
    },
    load() {
      importScripts(address);
      queueMicrotask(() => listeners.get('load')?.());
    },
  };
}
