/*
 * Runs a filter's Lua script as a stage of the drawing. openGame finds the script, opens its
 * textures and starts the stage, or reports the reason and gives an empty list. Each draw keeps
 * the frame's face and signals for the script to ask about, moves the game on in fixed steps
 * unless it is paused, then paints the sprites. The app's controls come in through the setup's
 * game link, and the script's events go out by it. Once a call into the script throws, the sandbox
 * is closed and set to null, and the calls after it do nothing.
 */
import { LuaMultiReturn } from 'wasmoon';
import { asObject, clampFinite, finiteOr, ownMember, stringOr } from '../../../../base/json';
import { messageOf } from '../../../../base/messageOf';
import type { GameBlock } from '../../../../document/filterManifest';
import { listAssetEntries } from '../../../../document/manifest/assetKeys';
import { gameDefaults } from '../../../../document/manifest/defaultManifest';
import { isGame } from '../../../../document/manifest/gameType';
import { defaultHudParamNames, type GameUiSlot } from '../../../../document/parameters/gameUiSlots';
import { gameScriptPath } from '../../../../document/rules/gameScript';
import { indexPackageFiles, locateGameScript } from '../../../../document/rules/packageFiles';
import { luaRuntimeApi } from '../../../../scripting/lua/luaRuntime';
import { blankLuaCommentsAndStrings } from '../../../../scripting/lua/luaSource';
import type { FilterSetup } from '../filterSetup';
import type { Frame, Stage } from '../frame';
import type { FilterMediaItem } from '../media/filterMedia';
import type { FaceReading } from '../sight/faceReading';
import { LuaSandbox } from './luaSandbox';
import { Sprites } from './sprites';

/** What a script uses that this engine has not: its calls do nothing. */
const missingNamespaces = ['physics', 'world', 'particles', 'model'];

/** A phone shows so many pictures a second; a slow preview has to make up for those it leaves out. */
const phonePictures = 30;
/**
 * In seconds. What a frame took beyond this is dropped: after a stall of 2 s the game moves on by
 * 0.5 s.
 */
const longestCatchUp = 0.5;

const pointer = '/game';

export async function openGame(setup: FilterSetup): Promise<Stage[]> {
  const { files } = setup;
  const { manifest, assets } = files.contents;
  const block = asObject(manifest.game) as GameBlock;
  if (!isGame(manifest)) return [];
  let game: GameStage | undefined;
  try {
    const named = gameScriptPath(manifest);
    const path = locateGameScript(indexPackageFiles(assets.keys()), named);
    // Caught below, so a missing script is reported in the same way as one that does not load.
    if (path === undefined) throw new Error(`there is no script "${named}"`);
    const script = files.text(path);
    // Blanked first, so that naming kelvra.physics. in a comment or a string does not count as
    // using it.
    const code = blankLuaCommentsAndStrings(script);
    const missing = missingNamespaces.filter((name) => code.includes(`kelvra.${name}.`));
    if (missing.length > 0) {
      // Only a notice: the script still starts.
      setup.report({ pointer, reason: `without its ${missing.join(', ')}` });
    }
    // Assigned before start runs, so that the catch below can read hasMissedParts of a script that
    // failed while loading.
    game = new GameStage(setup, block, await openTextures(setup));
    await game.start(script);
    return [game];
  } catch (error) {
    // Without a stage, as when the textures or the script could not be opened, the optional chain
    // gives undefined and the game counts as broken.
    setup.report({ pointer, reason: messageOf(error), isBroken: !game?.hasMissedParts });
    return [];
  }
}

/**
 * A texture that does not load is left out instead of failing the game. Sprites made with its key
 * are then refused by Sprites.create.
 */
async function openTextures({ files }: FilterSetup): Promise<Map<string, FilterMediaItem>> {
  const keys = listAssetEntries(files.contents.manifest)
    .filter(([, { type }]) => ['texture', 'image', 'sequence'].includes(`${type}`))
    .map(([key]) => key);
  // All loads start here and run side by side; a failed one becomes null and is filtered out
  // below.
  const loaded = keys.map(async (key) => {
    const media = await files.media(key, 'premultiplied').catch(() => null);
    return [key, media] as const;
  });
  const found = (await Promise.all(loaded)).filter((pair) => pair[1] !== null);
  return new Map(found as [string, FilterMediaItem][]);
}

class GameStage implements Stage {
  /** The script has called what this engine has not: it may fail for that alone. */
  hasMissedParts = false;
  private readonly sprites: Sprites;
  private readonly settings: Required<GameBlock>;
  /**
   * Null until a script has loaded, and again once it has stopped or the stage is disposed of.
   */
  private sandbox: LuaSandbox | null = null;
  private face: FaceReading | null = null;
  private signals: Frame['signals'] | null = null;
  /**
   * What the script was last told, so that onFaceFound and onFaceLost are called on a change and
   * not with every frame.
   */
  private hasFace = false;
  /**
   * True at first and after a restart; the next advance clears it and calls onStart.
   */
  private isRestarting = true;
  private isPaused = false;
  /**
   * Time that has passed but not been played yet. After an advance it is less than one step.
   */
  private owedSeconds = 0;
  /**
   * In seconds; null when no countdown runs.
   */
  private countdownLeft: number | null = null;
  /** What the script has asked for; it may do so again with every picture. */
  private readonly askedFor = new Set<string>();

  constructor(
    private readonly setup: FilterSetup,
    block: GameBlock,
    textures: ReadonlyMap<string, FilterMediaItem>,
  ) {
    // The later spread wins: the manifest's own block overrides the values before it.
    this.settings = { ...gameDefaults, maxFrameSteps: 5, ui: {}, ...block } as Required<GameBlock>;
    const most = finiteOr(this.settings.maxSprites, 128);
    this.sprites = new Sprites(textures, most, (key) => this.expectFile(key));
  }

  /**
   * The controls are handed over only after the load, so a script that fails to load never
   * receives a tap.
   */
  async start(script: string): Promise<void> {
    await this.load(script);
    this.setup.game.begin({
      tap: (x, y) => this.hear('onTap', x, y),
      input: (name, x, y, value) => this.hear('onInput', name, x, y, value),
      pause: () => this.pause(true),
      resume: () => this.pause(false),
      restart: () => this.restart(script),
    });
  }

  /**
   * Both callers come without a sandbox, and a failed load leaves it null.
   */
  private async load(script: string): Promise<void> {
    const { instructionLimit, memoryLimitBytes } = this.settings;
    const limits = { instructions: instructionLimit, memoryBytes: memoryLimitBytes };
    this.sandbox = await LuaSandbox.start(script, this.api(), limits, this.setup.luaAddress);
  }

  /** A script that had stopped knows nothing of the game before. */
  private async restart(script: string): Promise<void> {
    // Set for both ways below. While a new script loads there is no sandbox, so draw does not
    // advance and the flag waits for it.
    this.isRestarting = true;
    if (this.sandbox) {
      // A running script is not loaded again: it keeps its globals and sprites, and has to reset
      // them itself in onRestart.
      this.call('onRestart');
      return;
    }
    // The sprites and the countdown belong to the stage, not to the sandbox, so they outlive a
    // stopped script unless cleared here.
    this.sprites.api.clear();
    this.countdownLeft = null;
    this.hasFace = false;
    await this.load(script).catch((error) => this.reportStop('restart', error));
  }

  /**
   * Face and signals are stored first, because the script's callbacks read them. The sprites are
   * painted even while the game is paused or its script has stopped.
   */
  draw(frame: Frame): void {
    this.face = frame.face;
    this.signals = frame.signals;
    if (this.sandbox && !this.isPaused) this.advance(frame.step);
    this.sprites.draw(frame, this.setup.painter);
  }

  dispose(): void {
    this.setup.game.end();
    this.sandbox?.close();
    this.sandbox = null;
  }

  /**
   * Calls onStart if it is due, then reports a change of face, then plays whole steps, then
   * renders once. At 60 steps a second, a frame of 0.04 s gives two calls of onUpdate, and
   * onRender gets 0.4 for the part of a step left over.
   */
  private advance(seconds: number): void {
    if (this.isRestarting) {
      this.isRestarting = false;
      this.call('onStart');
    }
    const isTracked = this.signals?.isFaceThere ?? false;
    if (isTracked !== this.hasFace) {
      this.hasFace = isTracked;
      this.call(isTracked ? 'onFaceFound' : 'onFaceLost');
    }
    const { fixedHz, maxFrameSteps } = this.settings;
    const step = 1 / clampFinite(fixedHz, 1, 240);
    const passed = Math.min(seconds, longestCatchUp);
    // The limit grows with the phone pictures that the frame stands for: 0.08 s covers 2.4 of
    // them, rounded up to 3, so 5 steps each allow 15.
    const mostSteps = maxFrameSteps * Math.max(1, Math.ceil(passed * phonePictures));
    this.owedSeconds += passed;
    for (let steps = 0; this.owedSeconds >= step; steps += 1) {
      if (steps >= mostSteps) {
        // The rest of the debt is forgotten. Kept, it would grow with every slow frame, and the
        // game would never catch up.
        this.owedSeconds = 0;
        break;
      }
      this.owedSeconds -= step;
      // Counted in steps of the game, so a countdown rests while the game is paused.
      this.countDown(step);
      this.call('onUpdate', step);
    }
    // How far the game is towards its next step, from 0 to just below 1.
    this.call('onRender', this.owedSeconds / step);
  }

  /** What the player does while the game rests counts for nothing. */
  private hear(name: string, ...args: readonly unknown[]): void {
    if (!this.isPaused) this.call(name, ...args);
  }

  /** A script that fails ends there, and the rest of the filter goes on. */
  private call(name: string, ...args: readonly unknown[]): void {
    try {
      this.sandbox?.call(name, ...args);
    } catch (error) {
      this.sandbox?.close();
      this.sandbox = null;
      this.reportStop(name, error);
    }
  }

  /**
   * Tells the app by an event and the filter's report by a reason. The script does not count as
   * broken if it had called a missing part before.
   */
  private reportStop(where: string, error: unknown): void {
    const message = messageOf(error);
    this.setup.game.emit('scriptStopped', { in: where, message });
    const reason = `stopped in ${where}: ${message}`;
    this.setup.report({ pointer, reason, isBroken: !this.hasMissedParts });
  }

  /** The script alone knows which files it uses, so that no check of the manifest finds one gone. */
  private expectFile(key: string): void {
    if (this.askedFor.has(key)) return;
    // Noted before the lookup, so a missing file is reported once and not at every use.
    this.askedFor.add(key);
    try {
      this.setup.files.entry(key);
    } catch (error) {
      this.setup.reportFailure(pointer, error);
    }
  }

  /**
   * Repeating the present state does nothing, so the script hears of each change once.
   */
  private pause(isPaused: boolean): void {
    if (isPaused === this.isPaused) return;
    if (isPaused) this.call('onPause');
    this.isPaused = isPaused;
    if (!isPaused) this.call('onResume');
  }

  /**
   * The manifest may name its own parameter for a slot; a missing or empty name falls back to the
   * default one.
   */
  private write(slot: GameUiSlot, text: string): void {
    const named = stringOr(ownMember(this.settings.ui, slot));
    this.setup.parameters.set(named || defaultHudParamNames[slot], text);
  }

  /**
   * Shows whole seconds, rounded up: 2.5 s left reads "3" and 2 s left reads "2". At zero the
   * countdown becomes null and the text empty, never "0".
   */
  private countDown(seconds: number): void {
    if (this.countdownLeft === null) return;
    this.countdownLeft -= seconds;
    if (this.countdownLeft <= 0) this.countdownLeft = null;
    this.write('countdownText', `${Math.ceil(this.countdownLeft ?? 0) || ''}`);
  }

  /** The global `kelvra` of the script. */
  private api() {
    const { parameters, game } = this.setup;
    const labelled = (value: unknown, label: unknown) => (label ? `${label} ${value}` : `${value}`);
    const setUniform = (name: unknown, value: unknown) =>
      parameters.setUniform(`${name}`, value === true ? 1 : Number(value));
    // The points lie as x and y in turn, so point 13 is read at 26 and 27. The script receives two
    // values, or nothing without a tracked face.
    const place = (point: number) => {
      const { points2D, isTracked } = this.face ?? { points2D: null, isTracked: false };
      if (!isTracked || !points2D) return undefined;
      return LuaMultiReturn.of(points2D[point * 2]!, points2D[point * 2 + 1]!);
    };
    const signal = (name: string) => this.signals?.read(name) ?? 0;
    const headTurns = () => this.face?.turns ?? [0, 0, 0];
    const miss = () => {
      this.hasMissedParts = true;
    };
    // Gives each call of a missing namespace a function that only takes note, since calling nil
    // would stop the script. The calls return nothing, so a script that relies on a result may
    // still fail.
    const nothing = Object.fromEntries(
      missingNamespaces.map((name) => [
        name,
        Object.fromEntries(luaRuntimeApi[name]!.map((call) => [call, miss])),
      ]),
    );
    return {
      ...nothing,
      apiVersion: 1,
      log: (message: unknown) => console.info('[game]', message),
      render: {
        setFloat: setUniform,
        setInt: setUniform,
        setBool: setUniform,
        setText: (name: unknown, text: unknown) => parameters.set(`${name}`, `${text}`),
      },
      ui: {
        setScore: (score: unknown, label: unknown) =>
          this.write('scoreText', labelled(score, label)),
        setCounter: (count: unknown, label: unknown) =>
          this.write('counterText', labelled(count, label)),
        setStatus: (text: unknown) => this.write('statusText', `${text}`),
        clearStatus: () => this.write('statusText', ''),
        // Anything but a finite number counts from 3. The step of 0 shows the first number at
        // once, without waiting for an update.
        startCountdown: (seconds: unknown) => {
          this.countdownLeft = finiteOr(seconds, 3);
          this.countDown(0);
        },
        clearCountdown: () => {
          this.countdownLeft = null;
          this.write('countdownText', '');
        },
      },
      sprite: {
        ...this.sprites.api,
        // An unknown sprite gives no values at all, rather than an error.
        getPosition: (id: number) => LuaMultiReturn.from(this.sprites.position(id) ?? []),
        bindBody: () => false,
      },
      audio: {
        play: (key: unknown, volume: unknown, loops: unknown) => {
          if (this.settings.audioEnabled === false) return;
          // After the check for sound, so a muted game does not report missing sound files.
          this.expectFile(`${key}`);
          this.setup.sounds.play(`${key}`, finiteOr(volume, 1), loops === true);
        },
        stopAll: () => this.setup.sounds.stopAll(),
        setMasterVolume: (volume: unknown) =>
          this.setup.sounds.setMasterVolume(clampFinite(volume, 0, 1)),
      },
      game: {
        emit: (name: unknown, data: unknown) => game.emit(`${name}`, asObject(data)),
      },
      face: {
        getBlendshape: (name: unknown) => signal(`${name}`),
        getHeadPose: () => LuaMultiReturn.from(headTurns()),
        getNosePosition: () => place(1),
        getMouthPosition: () => place(13),
        isTracked: () => this.signals?.isFaceThere ?? false,
      },
      control: {
        configure: () => undefined,
        getNosePosition: () => place(1),
        getHeadTilt: () => headTurns()[2],
        getMouthOpen: () => signal('jawOpen'),
        // Exactly 0.35 still counts as closed.
        isMouthOpen: () => signal('jawOpen') > 0.35,
        recenter: () => undefined,
      },
    };
  }
}
