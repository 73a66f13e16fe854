-- BlinkFlyer: blink to flap, and steer the bird through the gaps.
-- Positions are fractions of the screen; y grows downward from 0 at the top.

local GRAVITY = 1.45 -- per second squared
local FLAP_VELOCITY = -0.62
local PIPE_SPEED = 0.33 -- per second, leftwards
local PIPE_INTERVAL = 1.6 -- seconds between two pairs
local GAP_HALF_HEIGHT = 0.17
local PIPE_WIDTH, PIPE_HEIGHT = 0.16, 0.7
local BIRD_X, BIRD_RADIUS = 0.28, 0.045
local BIRD_WIDTH = 2 * BIRD_RADIUS * 16 / 9 -- round on a phone
local RETRY_LOCK = 0.8 -- seconds after a crash in which a blink does nothing
local BLINK_ON, BLINK_OFF = 0.55, 0.30

local READY, PLAYING, DEAD = 1, 2, 3

local state = READY
local bird
local birdY, velocity
local pipes = {}
local spawnClock, elapsed, sinceCrash
local score, blinks = 0, 0
local best = 0
local eyesOpen = true -- armed: the next blink counts

local function showBlinks()
  kelvra.render.setText("livesText", "BLINKS " .. blinks)
end

local function showTime()
  local seconds = math.floor(elapsed)
  local clock = string.format("%d:%02d", seconds // 60, seconds % 60)
  kelvra.render.setText("countdownText", clock)
end

local function reset()
  kelvra.sprite.clear()
  pipes = {}
  score, blinks = 0, 0
  elapsed, spawnClock, sinceCrash = 0, 0, 0
  birdY, velocity = 0.5, 0
  bird = kelvra.sprite.create("bird", {
    x = BIRD_X, y = birdY, width = BIRD_WIDTH, height = 2 * BIRD_RADIUS, z = 10,
  })
  state = READY
  kelvra.ui.setStatus("BLINK TO START")
  kelvra.ui.setScore(score)
  showBlinks()
  showTime()
end

local function crash()
  state = DEAD
  sinceCrash = 0
  best = math.max(best, score)
  kelvra.ui.setStatus("GAME OVER — " .. score .. "   BEST " .. best)
  showBlinks()
  kelvra.game.emit("gameOver", {
    score = score, best = best, blinks = blinks, seconds = elapsed,
  })
end

-- True once for each blink. Two thresholds keep a half-closed eye from
-- flapping over and over.
local function blinked()
  local left = kelvra.face.getBlendshape("eyeBlinkLeft") or 0
  local right = kelvra.face.getBlendshape("eyeBlinkRight") or 0
  local closed = (left + right) / 2
  if eyesOpen and closed > BLINK_ON then
    eyesOpen = false
    return true
  end
  if closed < BLINK_OFF then eyesOpen = true end
  return false
end

local function pipeSprite(x, y)
  return kelvra.sprite.create("pipe", {
    x = x, y = y, width = PIPE_WIDTH, height = PIPE_HEIGHT, z = 5,
  })
end

local function spawnPair()
  local x = 1.15
  local gap = 0.25 + math.random() * 0.5
  local offset = GAP_HALF_HEIGHT + PIPE_HEIGHT / 2
  pipes[#pipes + 1] = {
    x = x, gap = gap, offset = offset, passed = false,
    above = pipeSprite(x, gap - offset),
    below = pipeSprite(x, gap + offset),
  }
end

local function hits(pair)
  local reach = PIPE_WIDTH / 2 + BIRD_RADIUS -- forgives the beak
  return math.abs(pair.x - BIRD_X) < reach
    and math.abs(birdY - pair.gap) > GAP_HALF_HEIGHT - BIRD_RADIUS
end

local function movePipes(dt)
  spawnClock = spawnClock + dt
  if spawnClock >= PIPE_INTERVAL then
    spawnClock = spawnClock - PIPE_INTERVAL
    spawnPair()
  end
  -- From the end, so that removing a pair skips none.
  for i = #pipes, 1, -1 do
    local pair = pipes[i]
    pair.x = pair.x - PIPE_SPEED * dt
    kelvra.sprite.setPosition(pair.above, pair.x, pair.gap - pair.offset)
    kelvra.sprite.setPosition(pair.below, pair.x, pair.gap + pair.offset)
    if not pair.passed and pair.x < BIRD_X then
      pair.passed = true
      score = score + 1
      kelvra.ui.setScore(score)
      kelvra.game.emit("scoreChanged", { score = score })
    end
    if hits(pair) then return crash() end
    if pair.x < -0.2 then
      kelvra.sprite.destroy(pair.above)
      kelvra.sprite.destroy(pair.below)
      table.remove(pipes, i)
    end
  end
end

local function play(dt, flap)
  elapsed = elapsed + dt
  if flap then velocity = FLAP_VELOCITY end
  showBlinks()
  showTime()
  velocity = velocity + GRAVITY * dt
  birdY = birdY + velocity * dt
  kelvra.sprite.setPosition(bird, BIRD_X, birdY)
  -- The beak points where the bird is going.
  kelvra.sprite.setRotation(bird, math.max(-0.5, math.min(1.1, velocity * 0.9)))
  if birdY < 0.02 or birdY > 0.98 then return crash() end
  movePipes(dt)
end

function onStart()
  math.randomseed(7)
  reset()
end

function onUpdate(dt)
  local flap = blinked()
  if flap then blinks = blinks + 1 end

  if state == DEAD then
    sinceCrash = sinceCrash + dt
    if flap and sinceCrash > RETRY_LOCK then reset() end
    return
  end
  if state == READY then
    if not flap then return end
    state = PLAYING
    kelvra.ui.clearStatus()
    kelvra.game.emit("started", {})
  end
  play(dt, flap)
end

function onFaceLost()
  if state == PLAYING then kelvra.ui.setStatus("COME BACK!") end
end

-- Only in play: the other states have something of their own to say.
function onFaceFound()
  if state == PLAYING then kelvra.ui.clearStatus() end
end
