-- Count taps and show the total in a text layer.
--
-- The score call does the formatting: with the label "${label}" and a score of 3 it writes
-- "${label} 3" to the parameter that `game.ui.scoreText` names. A text layer whose text is
-- "$PARAM(...)" on that name draws it, and that layer owns the font, colour, size and position.
-- The status call works the same way through `game.ui.statusText`.
--
-- kelvra.game.emit sends the count to the app that hosts the filter. It is no parameter of the
-- package; it is the one way in which a script talks to the application.
--
-- `onStart` runs again after a restart, so resetting there covers both.

local MESSAGE_SECONDS = 1.2

local score = 0
local messageLeft = 0.0

local function publish()
  kelvra.ui.setScore(score, "${label}")
end

function onStart()
  score = 0
  messageLeft = 0.0
  publish()
  kelvra.ui.clearStatus()
end

function onTap(x, y)
  score = score + 1
  publish()
  kelvra.ui.setStatus("+1")
  messageLeft = MESSAGE_SECONDS
  kelvra.game.emit("scoreChanged", { score = score, delta = 1 })
end

function onUpdate(dt)
  if messageLeft <= 0.0 then return end
  -- dt is the fixed step, so the message counts down in simulated time.
  messageLeft = messageLeft - dt
  if messageLeft <= 0.0 then
    kelvra.ui.clearStatus()
  end
end
