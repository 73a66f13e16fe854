-- An empty handler.
--
-- Every event is optional. A function whose name is not on this list is never called and never
-- errors, so a typo is silent; that is why Studio checks the names.
--
--   onStart()              once, after loading or restarting
--   onUpdate(dt)           each fixed step, before physics; dt is that step
--   onRender(alpha)        once per camera frame; alpha is 0..1 through the current step, for
--                          interpolating a draw
--   onTap(x, y)            a tap, in normalised preview coordinates
--   onInput(name, x, y, value)
--                          whatever the app sent with sendGameInput
--   onCollision(a, b, handleA, handleB, isSensor)
--                          two bodies begin to touch; there is no event for their parting
--   onFaceFound()          the tracker found a face
--   onFaceLost()           the tracker lost it again
--   onPause()              the app went to the background
--   onResume()             the app came back
--   onRestart()            the app called restartGame(); onStart runs again straight after, in the
--                          same update
--
-- A script may call the namespaces render, ui, sprite, model, particles, audio, game, physics, face,
-- control and world of "kelvra.", and kelvra.log for a message in the device log.
--
-- Files, os, io, require, print and load are removed from the sandbox before the script is loaded.

function onStart()
  kelvra.log("script started")
end

function onUpdate(dt)
end
