-- Do something on a fixed interval.
--
-- There is no timer call, no coroutine scheduler and no wall clock: the sandbox opens base, table,
-- string, math and utf8 only. `onUpdate(dt)` is the clock. It is called once for each fixed step
-- (`game.fixedHz`, 60 a second by default), and dt is exactly that step.
--
-- Subtracting the interval keeps the remainder, so the beat cannot drift. A loop instead of a single
-- test fires the right number of times even for intervals shorter than a step.

local INTERVAL_SECONDS = 3.0

local clock = 0.0
local on = false

function onStart()
  clock = 0.0
  on = false
  kelvra.render.setBool("${param}", on)
end

function onUpdate(dt)
  clock = clock + dt
  while clock >= INTERVAL_SECONDS do
    clock = clock - INTERVAL_SECONDS
    on = not on
    kelvra.render.setBool("${param}", on)
  end
end
