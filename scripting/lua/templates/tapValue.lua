-- Step a runtime value when the preview is tapped.
--
-- "${param}" is bound by name: the call below writes the chain-pass uniform of that name, which is
-- also the name an app sets through setEffectParameter. If no pass declares it, the call returns
-- false and nothing happens, so a typo is a value that silently never moves.
--
-- A tap picks the next step, and `onUpdate` ramps towards it.
--
-- There is no `onRestart` here: the runtime forgets that the script has started and calls `onStart`
-- again in the same update that delivers `onRestart`.

local STEPS = { 0.0, 0.35, 0.7, 1.0 }
local EASE_SECONDS = 0.20

local index = 1
local current = STEPS[1]

function onStart()
  index = 1
  current = STEPS[1]
  kelvra.render.setFloat("${param}", current)
end

function onTap(x, y)
  index = index % #STEPS + 1
end

function onUpdate(dt)
  local target = STEPS[index]
  local step = dt / EASE_SECONDS
  if current < target then
    current = math.min(current + step, target)
  else
    current = math.max(current - step, target)
  end
  kelvra.render.setFloat("${param}", current)
end
