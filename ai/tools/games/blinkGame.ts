/*
 * Builds the Lua source of a small blink game around a title. The title is put on one line for the
 * leading comment and escaped for the Lua string, so a quote or line break in it can't break the
 * script.
 */
import { onOneLine } from '../../../base/onOneLine';

/** A complete game to start from: blink to score. */
export function defaultBlinkGame(title: string): string {
  // The first blink only starts the game and the second makes the score 1. Holding the eyes shut
  // counts once, because wasClosed must be false before a new blink.
  return `-- ${onOneLine(title)}: a blink mini-game that the assistant wrote
-- Rule: every blink scores a point.
local title = ${luaString(title)}
local score = 0
local playing = false
local wasClosed = false

local function eyesClosed()
  local left = kelvra.face.getBlendshape("eyeBlinkLeft") or 0
  local right = kelvra.face.getBlendshape("eyeBlinkRight") or 0
  return (left + right) / 2 > 0.5
end

function onStart()
  kelvra.ui.setStatus(title .. " — blink to start")
  kelvra.ui.setScore(0)
end

function onUpdate(dt)
  local closed = eyesClosed()
  local blinked = closed and not wasClosed
  wasClosed = closed
  if not blinked then return end

  if not playing then
    playing = true
    score = 0
    kelvra.ui.setScore(score)
    kelvra.ui.setStatus("GO! Blink to score")
    return
  end

  score = score + 1
  kelvra.ui.setScore(score)
  if score % 10 == 0 then
    kelvra.ui.setStatus("Nice! " .. score)
  end
end

function onFaceLost()
  if playing then kelvra.ui.setStatus("Come back!") end
end

function onFaceFound()
  if playing then kelvra.ui.setStatus("GO!") end
end
`;
}

function luaString(text: string): string {
  // Backslashes are escaped first, or those added for line breaks would be doubled.
  const escaped = text
    .replace(/["\\]/g, '\\$&')
    .replaceAll('\n', '\\n')
    .replaceAll('\r', '\\r')
    .replaceAll('\0', '');
  return `"${escaped}"`;
}
