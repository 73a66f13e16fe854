/*
 * Runs small Lua scripts as games on a test stage and checks what they draw, which events they
 * emit and how their failures are reported. Time is passed in as seconds with each draw, so the
 * tests don't depend on a real clock. Taps and pauses go through the game's controls, and
 * takeEvents hands back what the script sent.
 */
import { expect, test } from 'vitest';
import luaAddress from 'wasmoon/dist/glue.wasm?url';
import type { FilterManifest } from '../../../document/filterManifest';
import { frontalFace, pictureFile, shaderOf, TestStage } from './testing/drawFilter';

const green = [0, 255, 0];
const grey = [100, 100, 100];

/**
 * Settings in more replace the defaults whole, as they are spread last; the script's file is in
 * the package either way.
 */
async function stageWith(script: string, more: Partial<FilterManifest> = {}) {
  const stage = new TestStage(luaAddress);
  await stage.open(
    {
      type: 'game',
      metadata: { faceTrackingRequired: true },
      assets: { dot: { type: 'texture', file: 'dot.png' } },
      game: { script: 'scripts/main.lua' },
      ...more,
    },
    { 'scripts/main.lua': script, 'dot.png': await pictureFile('#00ff00') },
  );
  return stage;
}

test('a script moves its sprites in fixed steps and hears taps', async () => {
  const stage = await stageWith(`
    local dot, x = nil, 0
    function onStart()
      dot = kelvra.sprite.create("dot", { x = 0, y = 0.5, width = 0.1, height = 0.1 })
    end
    function onUpdate(dt) x = x + dt; kelvra.sprite.setPosition(dot, x, 0.5) end
    function onTap(tapX, tapY)
      kelvra.game.emit("tapped", { x = tapX, hasOther = kelvra.sprite.create("dots") ~= nil })
    end`);
  // The sprite moves by 1 per second, so 0.3 seconds later it is near 0.3, and with a width of 0.1
  // it doesn't reach 0.5.
  stage.draw({ seconds: 10 });
  stage.draw({ seconds: 10.3 });
  expect([stage.at(0.3, 0.5), stage.at(0.5, 0.5)]).toEqual([green, grey]);
  // After a long pause it doesn't race to make up for it.
  stage.draw({ seconds: 90 });
  // Had the 79.7 seconds counted in full, the sprite would be far outside the picture. Green at
  // 0.8 means that only about half a second was made up.
  expect(stage.at(0.8, 0.5)).toEqual(green);
  const { controls } = stage.renderer.game!;
  controls?.pause();
  controls?.tap(0.9, 0.9);
  controls?.resume();
  controls?.tap(0.25, 0.5);
  // The tap during the pause leaves no event, so the one at 0.25 has sequence 1. No asset is
  // called "dots", so create returned nil and hasOther is false.
  expect(stage.renderer.game?.takeEvents()).toEqual([
    { event: 'tapped', data: { x: 0.25, hasOther: false }, sequence: 1 },
  ]);
});

test('a script writes into shaders and learns of the face', async () => {
  const shader = shaderOf('fragColor = vec4(level, 0.0, 0.0, 1.0);', 'uniform float level;');
  const uniforms = [{ name: 'level', type: 'float', value: 0 }];
  const stage = await stageWith(
    `function onFaceFound() kelvra.render.setFloat("level", 1.0) end
     function onFaceLost() kelvra.render.setFloat("level", 0.2) end`,
    { chain: { passes: [{ id: 'probe', shader, uniforms }] } },
  );
  const reds = [{}, { face: frontalFace() }, { face: frontalFace() }, {}, {}].map(
    (findings, at) => {
      stage.draw({ findings, seconds: at });
      return stage.at(0.5, 0.5)[0];
    },
  );
  // What it writes shows with the next picture.
  expect(reds).toEqual([0, 0, 255, 255, 51]);
});

test.each([
  ['an empty script', { game: { script: '' } }],
  ['no settings', { game: undefined }],
  ['its type in capitals', { type: 'Game' }],
])('a game with %s runs all the same', async (_, manifest) => {
  // No picture is drawn here, so the script must be ready for taps as soon as the filter is open.
  const stage = await stageWith('function onTap() kelvra.game.emit("tapped") end', manifest);
  stage.renderer.game?.controls?.tap(0.5, 0.5);
  expect(stage.renderer.game?.takeEvents()).toMatchObject([{ event: 'tapped' }]);
});

test('a failing script stops with a message, and the filter goes on', async () => {
  const shader = shaderOf('fragColor = vec4(0.0, 1.0, 0.0, 1.0);');
  // The loop never ends by itself, so this test finishes only if the engine breaks it off.
  const stage = await stageWith('function onUpdate() while true do end end', {
    chain: { passes: [{ id: 'green', shader }] },
  });
  stage.draw({ seconds: 1 });
  stage.draw({ seconds: 2 });
  expect(stage.at(0.5, 0.5)).toEqual(green);
  expect(stage.renderer.game?.takeEvents()).toMatchObject([
    { event: 'scriptStopped', data: { in: 'onUpdate' } },
  ]);
});

// A reason is the message expected in broken. Without one, the script must still count as not
// drawn, but not as broken.
test.each<[string, script: string, reason?: RegExp]>([
  ['fails in onStart', 'function onStart() error("no") end', /stopped in onStart: .*no/],
  ['fails as it loads', 'error("no")', /no/],
  [
    'uses a picture that is gone',
    'function onStart() kelvra.sprite.create("bird") end',
    /no asset "bird"/,
  ],
  ['plays a sound that is gone', 'kelvra.audio.play("hit")', /no asset "hit"/],
  ['doesn’t parse', 'function onStart(', /expected/],
  ['fails without our physics', 'function onStart() local x = kelvra.physics.createBody() + 1 end'],
])('a script that %s counts as broken unless our engine is to blame', async (_, script, reason) => {
  const stage = await stageWith(script);
  stage.draw({ seconds: 1 });
  const { notDrawn, broken } = stage.renderer;
  expect(notDrawn).toHaveLength(1);
  expect(broken).toEqual(reason ? [expect.stringMatching(reason)] : []);
});

test('restarting brings a script back that had stopped', async () => {
  const stage = await stageWith(`
    local taps = 0
    function onStart() kelvra.sprite.create("dot", { x = 0.2 + taps * 0.6, y = 0.5 }) end
    function onTap() taps = taps + 1; error("no") end`);
  stage.draw({ seconds: 1 });
  stage.renderer.game?.controls?.tap(0.5, 0.5);
  await stage.renderer.game?.controls?.restart();
  stage.draw({ seconds: 2 });
  // A script started afresh has taps at 0 and puts its dot at 0.2. Had the count of 1 outlived the
  // restart, the dot would be at 0.8.
  expect([stage.at(0.2, 0.5), stage.at(0.8, 0.5)]).toEqual([green, grey]);
  stage.renderer.game?.controls?.tap(0.5, 0.5);
  // Events weren't taken in between, so the failures of both taps are here, the first from before
  // the restart.
  expect(stage.renderer.game?.takeEvents()).toHaveLength(2);
});
