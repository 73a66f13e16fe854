import { createStore } from 'zustand/vanilla';
import { messageOf } from '../../base/messageOf';
import { pause } from '../../base/pause';
import { serialQueue } from '../../base/serialQueue';
import { getNativeBridge } from '../../bridge/engine/getNativeBridge';
import type { KelvraNative } from '../../bridge/engine/kelvraNative';
import { picturesUntilSettled } from '../../document/manifest/frameHistory';
import { textFilesOf } from '../../document/parameters/textFiles';
import { findGameScript } from '../../document/rules/gameScript';
import { onOtherOpening } from '../../document/session/openProject';
import { useProjectStore } from '../../document/store/projectStore';
import { nextPaint } from '../../ui/nextPaint';
import { capturePreview } from '../capture/capturePreview';
import { engineModelNames, fetchEngineModel, resolveModelName } from '../driver/engineModels';
import {
  engineFrameHeight,
  engineFrameWidth,
  NativePreviewDriver,
} from '../driver/nativePreviewDriver';
import { pauseEngine } from '../pauseEngine';
import type { PreviewCapture, PreviewCaptureRequest } from '../previewCapture';
import { targetAspectRatios, usePreviewSource } from '../previewSource';
import { type FrameSize, useEnginePreview } from '../useEnginePreview';
import { LiveLook } from './liveLook';
import {
  inputSize,
  isSameSource,
  openPreviewSource,
  type PreviewInput,
  type SourceChoice,
} from './openPreviewSource';
import { pollEngine, readMissingParts } from './pollEngine';
import { initialPreviewView, type PreviewView } from './previewView';
import { type FrameClass, renderSizeFor } from './renderSizeFor';
import { unlessAborted } from './unlessAborted';

export type BuildPackage = () => Promise<Blob>;

const bridgeMissing =
  'Native engine bridge unavailable. Studio renders only through the desktop native engine (libkelvra_engine.dylib). Rebuild/reinstall via tools/install-kelvra-studio.sh. (WASM preview is deprecated and removed.)';
const engineMissing =
  'Native engine did not load (libkelvra_engine.dylib). Check the engine bundle in native/mac-arm64/ and reinstall. WASM fallback is disabled.';
const drawingWatchMs = 1000;
const captureRefused = 'Start the engine preview before generating preview files.';

/** The engine holds one filter and one loop, so whatever changes them takes its turn. */
const inTurn = serialQueue();

/** The project as it was when its package was built. */
interface BuiltFilter {
  readonly file: Blob;
  /** What it plays, where it is a game. */
  readonly gameScript: string | undefined;
}

/** From a start to its stop. Whatever a run still awaits when it ends goes no further. */
class PreviewRun {
  private readonly controller = new AbortController();
  readonly signal = this.controller.signal;
  input: PreviewInput | undefined;
  look: LiveLook | undefined;
  readonly releases: (() => void)[] = [];
  /** What the engine draws. */
  filter: BuiltFilter | undefined;
  reloading: Promise<void> | undefined;
  isReloadWanted = false;

  end(): void {
    this.controller.abort();
    for (const release of this.releases) release();
    this.input?.close();
  }
}

/** Runs the open filter on the chosen source for as long as a preview panel is there. */
export class PreviewSession {
  readonly view = createStore<PreviewView>()(() => initialPreviewView);
  private run: PreviewRun | undefined;
  /** Outlives the runs, with its models. */
  private driver: NativePreviewDriver | undefined;
  private loadedModels = '';
  /** What the last start was to play. */
  private source: SourceChoice | undefined;
  /** Of the project, when its package was built; undefined after a failure. */
  private builtVersion: number | undefined;
  private isOpen = false;

  private ownCanvas: HTMLCanvasElement | null = null;

  constructor(public buildPackage: BuildPackage) {}

  get canvas(): HTMLCanvasElement | null {
    return this.ownCanvas;
  }

  set canvas(canvas: HTMLCanvasElement | null) {
    this.ownCanvas?.removeEventListener('webglcontextlost', this.replaceCanvas);
    this.ownCanvas = canvas;
    canvas?.addEventListener('webglcontextlost', this.replaceCanvas);
  }

  /** Gives a function that closes the session. */
  open(): () => void {
    const registry = useEnginePreview.getState();
    const endings = [
      registry.registerControls(this.start, this.stop),
      registry.registerCapture(this.capture),
      this.view.subscribe((view, before) => {
        if (view.phase !== before.phase) this.followSource();
      }),
      usePreviewSource.subscribe((source, before) => {
        const isOther = !isSameSource(source, before);
        // The shown error was about the source before.
        if (isOther) this.show({ error: '' });
        // Asked for anew after a failure, it tries again.
        if (source.playing && !before.playing && this.view.getState().phase === 'error')
          this.stop();
        if (isOther || source.playing !== before.playing) this.followSource();
        if (source.targetAspect !== before.targetAspect && this.run) this.restart();
        if (source.modelSet !== before.modelSet) this.followModelSet();
      }),
      onOtherOpening(() => this.forgetFailure()),
    ];
    this.isOpen = true;
    isEngineAvailable(getNativeBridge()).then((isAvailable) => {
      if (!this.isOpen || this.view.getState().phase !== 'checking') return;
      this.show({ phase: isAvailable ? 'idle' : 'absent' });
    });
    return () => {
      this.isOpen = false;
      for (const end of endings) end();
      this.endRun();
      this.releaseEngine();
      this.show({ phase: 'checking' });
    };
  }

  readonly start = async (): Promise<void> => {
    const { phase } = this.view.getState();
    if (!this.isOpen || phase === 'starting' || phase === 'absent') return;
    const source = usePreviewSource.getState();
    if (!source.playing) source.setPlaying(true);

    this.source = source;
    const keepsDriver = this.run !== undefined;
    this.endRun();
    const run = new PreviewRun();
    this.run = run;
    this.show({ phase: 'starting', error: '' });
    try {
      const bridge = getNativeBridge();
      if (!bridge) throw new Error(bridgeMissing);
      if (!(await isEngineAvailable(bridge))) throw new Error(engineMissing);
      const input = await openPreviewSource(source, run.signal);
      run.input = input;
      if (run.signal.aborted) input.close();
      input.onLost = () =>
        this.run === run &&
        this.breakOff('The camera was disconnected. Connect it and start again.');
      await this.onEngine(run, () => this.bringUp(run, input, bridge));
    } catch (error) {
      if (run.signal.aborted) return;
      this.endRun();
      this.releaseEngine({ dropsDriver: !keepsDriver });
      this.show({ phase: 'error', error: messageOf(error) });
    }
  };

  readonly stop = (): void => {
    const { phase } = this.view.getState();
    if (phase === 'checking' || phase === 'absent') return;
    this.endRun();
    this.releaseEngine();
    this.show({ phase: 'idle' });
  };

  readonly capture = async (request: PreviewCaptureRequest): Promise<PreviewCapture> => {
    const { run, driver, canvas } = this;
    if (this.view.getState().phase !== 'running' || !canvas) throw new Error(captureRefused);
    const input = run?.input;
    if (!run || !driver || !input) throw new Error('The selected preview source is not ready.');
    try {
      // Edits reach the preview a little late.
      if (projectVersion() !== this.builtVersion) await this.reload(run);
      const capture = await this.onEngine(run, () =>
        capturePreview(request, {
          driver,
          canvas,
          input,
          signal: run.signal,
          mirror: this.view.getState().mirror,
          realtimeSize: this.updateFrame(input),
          highSize: frameFor(input, 'high'),
          settlingPictures: picturesUntilSettled(
            useProjectStore.getState().project?.manifest ?? {},
          ),
          restartAt: (size) => this.restartAt(size, run, input, driver),
          restartFilter: async () => {
            if (run.filter) await this.loadPackage(run, driver, run.filter);
          },
        }),
      );
      run.signal.throwIfAborted();
      return capture;
    } catch (error) {
      throw run.signal.aborted ? new Error(captureRefused) : error;
    }
  };

  setMirror(mirror: boolean): void {
    this.show({ mirror });
    if (this.view.getState().phase === 'running') void this.driver?.setMirror(mirror);
  }

  /** For the controls of a running game. */
  game(act: (driver: NativePreviewDriver) => Promise<void>): void {
    if (this.driver)
      act(this.driver).catch((error) => console.warn('[native-preview] game:', error));
  }

  private show(change: Partial<PreviewView>): void {
    this.view.setState(change);
  }

  private readonly replaceCanvas = (): void => {
    this.breakOff('The graphics driver has stopped, and the preview with it. Start it again.');
    this.releaseEngine({ dropsDriver: true });
    this.show({ canvasNumber: this.view.getState().canvasNumber + 1 });
  };

  /** Ends a run that can't go on, and says why. */
  private breakOff(reason: string): void {
    if (!this.run) return;
    this.endRun();
    this.show({ phase: 'error', error: reason });
    usePreviewSource.getState().setPlaying(false);
  }

  /** It was about the filter before. What a running preview says still holds, or ends by itself. */
  private forgetFailure(): void {
    const { phase } = this.view.getState();
    if (phase === 'running') return;
    this.show({ error: '' });
    if (phase === 'error') this.stop();
  }

  private restart(): void {
    this.stop();
    queueMicrotask(this.start);
  }

  /** Waits for the end of the current event, so that a stop and its reason count as one change. */
  private followSource(): void {
    queueMicrotask(() => {
      const source = usePreviewSource.getState();
      const { phase } = this.view.getState();
      if (source.playing && phase === 'idle') void this.start();
      else if (!source.playing && phase !== 'idle') this.stop();
      else if (this.source && !isSameSource(this.source, source)) this.stop();
    });
  }

  private endRun(): void {
    const { run } = this;
    if (!run) return;
    this.run = undefined;
    run.end();
    void this.driver?.stop();
    this.show({ hasPicture: false, rebuild: null, gameEvents: null });
  }

  /** Frees the engine's memory and ends its sounds, unless another run has begun by then. */
  private releaseEngine({ dropsDriver = false } = {}): void {
    void inTurn(async () => {
      // A restart starts right after its stop.
      await pause();
      if (!this.run) await this.driver?.release();
      if (dropsDriver) this.driver = undefined;
    });
  }

  private onEngine<Result>(run: PreviewRun, task: () => Promise<Result>): Promise<Result> {
    return inTurn(async () => {
      run.signal.throwIfAborted();
      try {
        return await task();
      } finally {
        // The task may have started the loop again after the run's end had stopped it.
        if (run.signal.aborted) await this.driver?.stop();
      }
    });
  }

  private async bringUp(run: PreviewRun, input: PreviewInput, bridge: KelvraNative): Promise<void> {
    const { signal } = run;
    if (!this.canvas) throw new Error('Preview canvas is not mounted.');
    const { width, height } = this.updateFrame(input);
    useEnginePreview.getState().setRenderSize(width, height);
    this.driver ??= new NativePreviewDriver(bridge, this.canvas, width, height);
    const { driver } = this;
    driver.setSize(width, height);
    await driver.init();
    this.show({
      status: driver.isPreviewEngine ? driver.glRenderer : `${driver.glRenderer} — native`,
    });

    await this.loadPackage(run, driver, await this.packageFilter(run));
    const missing = await this.loadChosenModels(driver);
    if (missing.length > 0) {
      this.show({
        error: `Face models missing or failed to load: ${missing.join(', ')}. Tracked layers will not follow a face until the native Studio resources are staged. Re-run tools/install-kelvra-studio.sh.`,
      });
    }
    await matchHairModel(driver, input);
    signal.throwIfAborted();

    this.goLive(run, driver);
    await driver.start(input.element, { mirror: this.view.getState().mirror });
    signal.throwIfAborted();
    const showPicture = () => this.run === run && this.show({ hasPicture: true });
    driver
      .waitForFrame({ next: true })
      .then(showPicture, showPicture)
      .then(() => this.watchDrawing(run, driver));
    run.look?.renewReshape();
    // Edits reach a running preview only; those made since the package was built have waited.
    if (projectVersion() !== this.builtVersion) {
      this.reload(run).catch((error) => this.show({ error: messageOf(error) }));
    }
  }

  /** Says so when the engine stops drawing in the middle of a run, and no longer once it goes on. */
  private async watchDrawing(run: PreviewRun, driver: NativePreviewDriver): Promise<void> {
    const look = () => driver.waitForFrame({ timeoutMs: 0 }).then(() => '', messageOf);
    let known = '';
    while (!run.signal.aborted) {
      const reason = await this.onEngine(run, () => unlessAborted(look(), run.signal)).catch(
        () => known,
      );
      if (reason !== known && !run.signal.aborted) {
        this.show({ error: reason && `Nothing is drawn: ${reason}. The next edit tries again.` });
      }
      known = reason;
      await pause(drawingWatchMs);
    }
  }

  /** In one go, because callers act as soon as the registry says that the preview runs. */
  private goLive(run: PreviewRun, driver: NativePreviewDriver): void {
    const registry = useEnginePreview.getState();
    run.look = new LiveLook(driver, () => this.show({ supportsReshape2d: false }));
    run.releases.push(run.look.begin(), registry.unregister);
    registry.register(() => this.reload(run));
    this.show({ phase: 'running', supportsReshape2d: driver.reshape2dAvailable });
    void pollEngine(driver, run.signal, {
      events: () => this.view.getState().gameEvents,
      show: (gameEvents) => this.show({ gameEvents }),
    });
  }

  /** Resolves when the engine shows the project as it is now. Requests that come meanwhile join in. */
  private async reload(run: PreviewRun): Promise<void> {
    run.isReloadWanted = true;
    run.reloading ??= this.onEngine(run, () => this.rebuild(run));
    try {
      await run.reloading;
    } catch (error) {
      if (!run.signal.aborted) throw error;
    }
  }

  private async rebuild(run: PreviewRun): Promise<void> {
    const { driver } = this;
    if (!driver) return;
    const resume = await pauseEngine();
    try {
      while (run.isReloadWanted) {
        run.isReloadWanted = false;
        try {
          await this.rebuildOnce(run, driver);
        } catch (error) {
          this.builtVersion = undefined;
          // A newer project takes this one's place.
          if (!run.isReloadWanted) throw error;
        }
      }
    } finally {
      run.reloading = undefined;
      await resume();
      this.show({ rebuild: null });
    }
  }

  private async rebuildOnce(run: PreviewRun, driver: NativePreviewDriver): Promise<void> {
    // Seen before the work goes on, because the engine's calls hold the page up.
    const showStage = (label: string, fraction: number) => {
      this.show({ rebuild: { label, fraction } });
      return nextPaint();
    };
    const start = performance.now();
    await showStage('Packaging filter', 0.1);
    const packaging = performance.now();
    const filter = await this.packageFilter(run);
    driver.benchmark('rebuild.package', {
      bytes: filter.file.size,
      ms: performance.now() - packaging,
    });
    await showStage('Loading into engine', 0.55);
    await this.loadPackage(run, driver, filter, () => showStage('Rebuilding filter chain', 0.85));
    driver.benchmark('rebuild.complete', { totalMs: performance.now() - start });
  }

  private async packageFilter({ signal }: PreviewRun): Promise<BuiltFilter> {
    this.builtVersion = projectVersion();
    const gameScript = currentGameScript();
    return { file: await unlessAborted(this.buildPackage(), signal), gameScript };
  }

  private async loadPackage(
    run: PreviewRun,
    driver: NativePreviewDriver,
    filter: BuiltFilter,
    beforeChain?: () => Promise<void>,
  ): Promise<void> {
    run.signal.throwIfAborted();
    await driver.loadFilter(filter.file, beforeChain);
    run.signal.throwIfAborted();
    // What a script reported that was changed since is about nothing any more.
    const isOtherGame = run.filter && run.filter.gameScript !== filter.gameScript;
    if (isOtherGame && this.view.getState().gameEvents) this.show({ gameEvents: [] });
    run.filter = filter;
    await this.takeChain(run, driver);
  }

  private async takeChain(
    { look, signal }: PreviewRun,
    driver: NativePreviewDriver,
  ): Promise<void> {
    const { engineOutputSize: size } = driver;
    if (size) useEnginePreview.getState().setRenderSize(size.width, size.height);
    await readMissingParts(driver, signal);
    signal.throwIfAborted();
    look?.renew();
  }

  private followModelSet(): void {
    const { run } = this;
    // An engine that tracks no faces gets the new set with the next start.
    if (!run || !(this.driver?.ready || this.view.getState().phase === 'starting')) return;
    const { modelSet } = usePreviewSource.getState();
    this.onEngine(run, async () => {
      const { driver } = this;
      if (!driver || !run.input) return;
      const missing = await this.loadChosenModels(driver);
      if (run.signal.aborted) return;
      await matchHairModel(driver, run.input);
      // A later choice has its own outcome to tell.
      if (usePreviewSource.getState().modelSet !== modelSet) return;
      const names = missing.join(', ');
      this.show({ error: names && `Model set “${modelSet}”: ${names} failed to load.` });
    }).catch((error) => {
      if (!run.signal.aborted) this.show({ error: `Model set swap failed: ${messageOf(error)}` });
    });
  }

  /** Loads what the chosen set and quality ask for, unless the engine has it; gives what is missing. */
  private async loadChosenModels(driver: NativePreviewDriver): Promise<readonly string[]> {
    const { modelSet, meshQuality } = usePreviewSource.getState();
    const fileOf = (name: string) => resolveModelName(name, modelSet, meshQuality);
    const chosen = engineModelNames.map(fileOf).join();
    if (driver.ready && chosen === this.loadedModels) return [];
    const { missing } = await driver.loadModels((name) => fetchEngineModel(fileOf(name)));
    this.loadedModels = chosen;
    return missing;
  }

  private async restartAt(
    { width, height }: FrameSize,
    run: PreviewRun,
    input: PreviewInput,
    driver: NativePreviewDriver,
  ): Promise<void> {
    await driver.stop();
    driver.setSize(width, height);
    try {
      await driver.rebuildChain();
      run.signal.throwIfAborted();
      await this.takeChain(run, driver);
    } catch {
      // The engine may want the package again.
      await this.loadPackage(run, driver, await this.packageFilter(run));
    }
    await driver.start(input.element, { mirror: this.view.getState().mirror });
    await driver.waitForFrame();
  }

  /** The realtime frame for the source as it is now. */
  private updateFrame(input: PreviewInput): FrameSize {
    const { targetAspect } = usePreviewSource.getState();
    const ratio = targetAspect === 'source' ? undefined : targetAspectRatios[targetAspect];
    const frame = frameFor(input, 'realtime', ratio);
    this.show({ frame });
    return frame;
  }
}

function frameFor(input: PreviewInput, quality: FrameClass, ratio?: number): FrameSize {
  const { width, height } = inputSize(input);
  if (!width || !height) return { width: engineFrameWidth, height: engineFrameHeight };
  return renderSizeFor(width, height, quality, ratio);
}

async function matchHairModel(driver: NativePreviewDriver, input: PreviewInput): Promise<void> {
  const { width, height } = inputSize(input);
  if (width && height) await driver.setHairOrientation(height > width, fetchEngineModel);
}

async function isEngineAvailable(bridge: KelvraNative | null): Promise<boolean> {
  try {
    return (await bridge?.available())?.available === true;
  } catch {
    return false;
  }
}

function currentGameScript(): string | undefined {
  const { project } = useProjectStore.getState();
  return project
    ? findGameScript(project.manifest, textFilesOf(project.assets, 'script'))?.text
    : undefined;
}

const projectVersion = () => useProjectStore.getState().project?.modified;
