import { readFileSync } from 'node:fs';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { type LuaEngine, LuaFactory } from 'wasmoon';

const script = readFileSync('templates/blinkflyer/scripts/main.lua', 'utf8');
const step = 1 / 60;

interface Sprite {
  texture: string;
  x: number;
  y: number;
  width: number;
  height: number;
}

/** The part of the runtime that the game may use; any other call fails. */
class Runtime {
  /**
   * From 0 for open to 1 for closed. The script gets this value whichever blendshape it asks for.
   */
  eyesClosed = 0;
  readonly texts: Record<string, string> = {};
  readonly events: [name: string, data: Record<string, number>][] = [];
  readonly sprites = new Map<number, Sprite>();
  private nextSprite = 1;

  readonly kelvra = {
    face: { getBlendshape: () => this.eyesClosed },
    render: { setText: (slot: string, text: string) => this.write(slot, text) },
    ui: {
      setScore: (score: number) => this.write('scoreText', `${score}`),
      setStatus: (text: string) => this.write('statusText', text),
      clearStatus: () => this.write('statusText', ''),
    },
    game: {
      // The data is copied, so an event stays as it was when sent even if the script uses its
      // table again.
      emit: (name: string, data: Record<string, number>) => this.events.push([name, { ...data }]),
    },
    sprite: {
      clear: () => this.sprites.clear(),
      destroy: (id: number) => this.sprites.delete(id),
      create: (texture: string, place: Omit<Sprite, 'texture'>) => {
        this.sprites.set(this.nextSprite, { texture, ...place });
        // Ids count up from 1 and are not given out again, even after a clear, so an old id can't
        // come to mean a new sprite.
        return this.nextSprite++;
      },
      setPosition: (id: number, x: number, y: number) => {
        // Object.assign throws on an undefined target, so moving a sprite that was destroyed is an
        // error here.
        Object.assign(this.sprites.get(id)!, { x, y });
      },
      setRotation: () => {},
    },
  };

  private write(slot: string, text: string) {
    this.texts[slot] = text;
  }

  get bird(): Sprite {
    return [...this.sprites.values()].find(({ texture }) => texture === 'bird')!;
  }

  /** The middle of the next gap that the bird has still to leave. */
  get nextGap(): number {
    // The map keeps the order of creation, so the first two pipes left are taken as the pair
    // around one gap: at y 0.2 and 1.0 its middle is 0.6. A pipe counts until its x is 0.125
    // behind the bird's.
    const ahead = [...this.sprites.values()].filter(
      ({ texture, x }) => texture === 'pipe' && x > this.bird.x - 0.125,
    );
    return ahead.length < 2 ? 0.5 : (ahead[0]!.y + ahead[1]!.y) / 2;
  }
}

let lua: LuaEngine;
let runtime: Runtime;
let update: (dt: number) => void;

beforeEach(async () => {
  lua = await new LuaFactory().createEngine();
  runtime = new Runtime();
  // The runtime is set before the script runs, so that the script finds it while loading too.
  lua.global.set('kelvra', runtime.kelvra);
  await lua.doString(script);
  lua.global.get('onStart')();
  update = lua.global.get('onUpdate');
});
afterEach(() => lua.global.close());

function run(seconds: number, eyesClosed = 0) {
  runtime.eyesClosed = eyesClosed;
  for (let at = 0; at < seconds; at += step) update(step);
}

/** Plays as a person can: an eye needs time to close and to open again. */
function fly(seconds: number) {
  // Starts well past the wait, so that the first blink can come at once.
  let sinceBlink = 1;
  for (let at = 0; at < seconds && runtime.texts.statusText === ''; at += step) {
    // A larger y is lower on the screen. The eyes close for about 0.12 s, and the next blink waits
    // until 0.2 s after the last one began, so they are open in between. The loop also ends as
    // soon as a status text appears, so callers must check that the game still goes on.
    const sinks = runtime.bird.y > runtime.nextGap + 0.07;
    if (sinks && sinceBlink > 0.2) sinceBlink = 0;
    runtime.eyesClosed = sinceBlink < 0.12 ? 0.9 : 0.1;
    sinceBlink += step;
    update(step);
  }
}

test('a blink starts the game, and blinking well keeps the bird in the air', () => {
  expect(runtime.texts).toEqual({
    statusText: 'BLINK TO START',
    scoreText: '0',
    livesText: 'BLINKS 0',
    countdownText: '0:00',
  });
  // Eyes half closed, even for a whole second, are no blink.
  run(1, 0.5);
  expect(runtime.events).toEqual([]);
  run(0.1, 0.9);
  expect(runtime.events).toEqual([['started', {}]]);
  expect(runtime.texts).toMatchObject({ statusText: '', livesText: 'BLINKS 1' });
  expect(runtime.bird.y).toBeLessThan(0.5);

  run(0.1);
  fly(65);
  // The clock has run for about 65.2 s by now, which shows as 1:05.
  expect(runtime.texts).toMatchObject({ statusText: '', countdownText: '1:05' });
  expect(Number(runtime.texts.scoreText)).toBeGreaterThan(35);
  expect(runtime.events.at(-1)).toEqual([
    'scoreChanged',
    { score: Number(runtime.texts.scoreText) },
  ]);
  // After more than 35 points the sprites are still few, so pipes that have passed must be
  // removed.
  expect(runtime.sprites.size).toBeLessThan(12);
});

test('a bird that nobody lifts crashes, and plays again after a pause', () => {
  run(0.1, 0.9);
  lua.global.get('onFaceLost')();
  expect(runtime.texts.statusText).toBe('COME BACK!');
  lua.global.get('onFaceFound')();
  expect(runtime.texts.statusText).toBe('');

  // The eyes stay closed all through the fall, and this still counts as the one blink that started
  // the game.
  run(1.5, 0.9);
  const over = 'GAME OVER — 0   BEST 0';
  expect(runtime.texts.statusText).toBe(over);
  const [name, data] = runtime.events.at(-1)!;
  expect([name, data.blinks, data.score]).toEqual(['gameOver', 1, 0]);
  // A face that comes back clears its own notice during play, but must not wipe out the result.
  lua.global.get('onFaceFound')();
  expect(runtime.texts.statusText).toBe(over);

  // The eyes open first, so that what follows is a new blink. So soon after the crash it is
  // ignored; a second later it leads back to the start screen, without being counted.
  run(0.1);
  run(0.1, 0.9);
  expect(runtime.texts.statusText).toBe(over);
  run(1);
  run(0.1, 0.9);
  expect(runtime.texts.statusText).toBe('BLINK TO START');
  expect(runtime.texts.livesText).toBe('BLINKS 0');
});
