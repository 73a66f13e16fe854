import type { HostLink } from '../hostLink';
import type { WindowGeometry } from '../hostRecords';
import { type HostReply, openHostReply } from '../hostReply';
import type { GpuFrameFunctions } from './engineLibrary';
import type { EngineRuntime } from './engineRuntime';
import type { Rect } from './sourceGeometry';
import type { WindowFunctions } from './windowFunctions';

const noActivateToolWindow = 0x08000000 | 0x00000080;
const visiblePopup = 0x90000000;
const noActivate = 0x0010;
const hideCommand = 0;
const showCommand = 5;
const ticksPerRefresh = 16;
const fillFrame = 1;

const overlays =
  '[role="dialog"][data-state="open"], [role="menu"][data-state="open"], [data-kelvra-overlay]';

/** Where the main window lies and which functions steer a window over it; once per process. */
export class WindowPlacement {
  private bounds: WindowGeometry | null = null;
  private functions: WindowFunctions | null | undefined;

  constructor(
    private readonly runtime: EngineRuntime,
    private readonly host: Pick<HostLink, 'invoke'>,
  ) {}

  get windowFunctions(): WindowFunctions | null {
    if (this.functions === undefined) this.functions = this.runtime.loadWindowFunctions();
    return this.functions;
  }

  async refresh(): Promise<void> {
    this.bounds = (await this.ask('window:contentBounds')) as WindowGeometry | null;
  }

  /** The main window's handle, which the host sends as bytes; 0 when it has none. */
  async mainWindow(): Promise<bigint> {
    const bytes = (await this.ask('window:nativeHandle')) as Uint8Array | null;
    if (!bytes || bytes.length < 4) return 0n;
    const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.length);
    return bytes.length < 8 ? BigInt(view.getUint32(0, true)) : view.getBigUint64(0, true);
  }

  /** The element's place on the screen in physical pixels. */
  screenRect(element: Element): Rect {
    const { left, top, width, height } = element.getBoundingClientRect();
    const { x = 0, y = 0, scaleFactor } = this.bounds ?? {};
    const scale = scaleFactor || globalThis.devicePixelRatio || 1;
    return {
      x: Math.round((x + left) * scale),
      y: Math.round((y + top) * scale),
      w: Math.max(1, Math.round(width * scale)),
      h: Math.max(1, Math.round(height * scale)),
    };
  }

  private async ask(channel: string): Promise<unknown> {
    try {
      return openHostReply((await this.host.invoke(channel)) as HostReply) ?? null;
    } catch {
      return null;
    }
  }
}

/** A borderless window over the preview canvas, into which the engine presents by itself. */
export class PresentWindow {
  private hidden = false;
  private ticks = 0;

  private constructor(
    private readonly functions: WindowFunctions,
    private readonly placement: WindowPlacement,
    private readonly canvas: Element,
    readonly hwnd: bigint,
    private rect: Rect,
  ) {}

  get size(): string {
    return `${this.rect.w}x${this.rect.h}`;
  }

  static async create(placement: WindowPlacement, canvas: Element): Promise<PresentWindow | null> {
    const functions = placement.windowFunctions;
    if (!functions) return null;
    await placement.refresh();
    const owner = await placement.mainWindow();
    const rect = placement.screenRect(canvas);
    const { x, y, w, h } = rect;
    const hwnd = functions.CreateWindowExW(
      noActivateToolWindow,
      'STATIC',
      null,
      visiblePopup,
      ...([x, y, w, h] as const),
      ...([owner, 0n, 0n, 0n] as const),
    );
    if (!hwnd) return null;
    functions.SetWindowPos(hwnd, 0n, x, y, w, h, noActivate);
    return new PresentWindow(functions, placement, canvas, hwnd, rect);
  }

  /** Gives false when the engine refuses the window. */
  attach(engine: GpuFrameFunctions): boolean {
    if (!engine.kelvra_present_attach(this.hwnd, this.rect.w, this.rect.h)) return false;
    engine.kelvra_present_set_fill_mode(fillFrame);
    return true;
  }

  /** It floats above the page, so it has to make way for dialogs and menus; true while it does. */
  yieldToOverlays(): boolean {
    const isCovering = hasOpenOverlay();
    this.setHidden(isCovering);
    return isCovering;
  }

  hide(): void {
    this.setHidden(true);
  }

  /** Keeps the window over the canvas, wherever page and main window move. */
  follow(engine: GpuFrameFunctions): void {
    this.ticks += 1;
    if (this.ticks % ticksPerRefresh === 0) void this.placement.refresh();
    const { x, y, w, h } = this.placement.screenRect(this.canvas);
    const old = this.rect;
    if (x === old.x && y === old.y && w === old.w && h === old.h) return;
    this.functions.SetWindowPos(this.hwnd, 0n, x, y, w, h, noActivate);
    engine.kelvra_present_resize(w, h);
    this.rect = { x, y, w, h };
  }

  destroy(): void {
    try {
      this.functions.DestroyWindow(this.hwnd);
    } catch {
      // A window that can't be closed now goes with the main window.
    }
  }

  private setHidden(hidden: boolean): void {
    if (hidden === this.hidden) return;
    this.functions.ShowWindow(this.hwnd, hidden ? hideCommand : showCommand);
    this.hidden = hidden;
  }
}

function hasOpenOverlay(): boolean {
  try {
    return document.querySelector(overlays) !== null;
  } catch {
    return false;
  }
}
