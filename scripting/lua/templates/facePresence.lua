-- React when the tracker finds or loses a face.
--
-- Each face callback fires once at its transition, never while nothing changes. The runtime starts
-- out believing that there is no face, so a script that starts in front of one gets `onFaceFound`
-- with its first update. That belief survives a restart, which is why `present` is never reset.
--
-- kelvra.face.isTracked() answers the same question at any moment.

local FADE_SECONDS = 0.30

local present = false
local fade = 0.0

function onStart()
  kelvra.render.setFloat("${param}", 0.0)
end

function onFaceFound()
  present = true
end

function onFaceLost()
  present = false
end

function onUpdate(dt)
  local target = present and 1.0 or 0.0
  local step = dt / FADE_SECONDS
  if fade < target then
    fade = math.min(fade + step, target)
  else
    fade = math.max(fade - step, target)
  end
  kelvra.render.setFloat("${param}", fade)
end
