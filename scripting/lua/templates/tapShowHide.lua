-- Show or hide an image when the preview is tapped.
--
-- Studio wrote this from a template. It is ordinary Lua -- change anything.
--
-- The image is a sprite built from the texture asset "${texture}". Its position and size are in
-- normalised preview space: 0..1 from the left and from the top, so 0.5, 0.5 is the middle whatever
-- resolution the camera has.
--
-- A tap only flips `wanted`. `onUpdate` then moves `fade` towards it step by step, because a sprite
-- that pops in and out reads as a glitch.

local FADE_SECONDS = 0.18

local badge = nil
local wanted = false
local fade = 0.0

function onStart()
  badge = kelvra.sprite.create("${texture}", {
    x = 0.5,
    y = 0.5,
    width = 0.28,
    height = 0.28,
    z = 20,
    opacity = 0.0,
    visible = false,
  })
end

function onTap(x, y)
  wanted = not wanted
end

function onUpdate(dt)
  -- create gives nil for an id that is not a declared texture.
  if badge == nil then return end
  local target = wanted and 1.0 or 0.0
  local step = dt / FADE_SECONDS
  if fade < target then
    fade = math.min(fade + step, target)
  else
    fade = math.max(fade - step, target)
  end
  kelvra.sprite.setVisible(badge, fade > 0.0)
  kelvra.sprite.setOpacity(badge, fade)
end
