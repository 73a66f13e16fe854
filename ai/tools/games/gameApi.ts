/*
 * Answers with all that the model is given for writing a game: advice, functions, callbacks,
 * blendshape names and an example. The functions and callbacks come from the Lua runtime's own
 * tables and follow its changes, while the other parts are written out here and have to be kept in
 * step by hand.
 */
import type { AiToolResult } from '../../../bridge/aiRecords';
import { luaRuntimeApi, luaRuntimeCallbacks } from '../../../scripting/lua/luaRuntime';

/**
 * The runtime's tables are copied, so a caller that changes the answer doesn't change them for
 * later calls.
 */
export function getGameApi(): AiToolResult {
  return {
    note: howToWriteGames,
    api: structuredClone(luaRuntimeApi),
    callbacks: [...luaRuntimeCallbacks],
    faceBlendshapes: [
      'eyeBlinkLeft',
      'eyeBlinkRight',
      'jawOpen',
      'mouthSmileLeft',
      'mouthSmileRight',
      'browInnerUp',
      'mouthPucker',
    ],
    example,
  };
}

/**
 * The entries are joined with a space into one paragraph, so each has to be made of whole
 * sentences.
 */
const howToWriteGames = [
  'Write Lua, use only the functions listed here, and define the callbacks by their names.',
  'Show text with kelvra.ui.* or kelvra.render.setText(slot, text): every slot that you write becomes a text layer by itself.',
  'Draw what moves with sprites, not with shaders: kelvra.render.setFloat and setInt reach only a uniform that a pass already declares, and no tool adds uniforms of your own, so a position fed into a drawing shader reads 0 and the thing sticks in the corner.',
  'A sprite needs a texture asset: when the user has imported none, make_texture makes a simple shape. Give the id that it returns to kelvra.sprite.create or kelvra.sprite.setAsset, and tie the sprite to its body with kelvra.sprite.bindBody.',
  'onTap gives normalised coordinates, 0..1 from the top left, but physics lives in world space with y up: convert them, and flip y.',
  'Only games can start a sound at will: kelvra.audio.play(id, volume, loop) with the id of an imported sound, from any callback or on the rising edge of a gesture in onUpdate (for example kelvra.face.getBlendshape("jawOpen")). There are kelvra.audio.stopAll() and kelvra.audio.setMasterVolume(0..1), too. You cannot create sounds: the user must have imported them, so that they are declared as audio assets. A sound that set_audio plays with the filter goes on inside a game, beside those you start.',
].join(' ');

/**
 * The end of onUpdate stands on a line of its own because the Lua comment before it runs to the
 * end of its line and would swallow it.
 */
const example = `local score = 0
function onStart() kelvra.ui.setStatus("Blink to start") kelvra.ui.setScore(0) end
function onUpdate(dt) local blink = kelvra.face.getBlendshape("eyeBlinkLeft") or 0 -- track its rising edge, then kelvra.ui.setScore(score)
end
function onTap(x, y) kelvra.audio.play("pop", 1, false) end -- needs an imported sound "pop"`;
