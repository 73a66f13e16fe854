/** What a script can call under the global `kelvra`, by namespace, in the order it is listed. */
export const luaRuntimeApi: Readonly<Record<string, readonly string[]>> = {
  render: ['setFloat', 'setInt', 'setBool', 'setText'],
  ui: ['setScore', 'setCounter', 'setStatus', 'clearStatus', 'startCountdown', 'clearCountdown'],
  sprite: [
    'create',
    'acquire',
    'release',
    'destroy',
    'clear',
    'setAsset',
    'setPosition',
    'getPosition',
    'setSize',
    'setRotation',
    'setOpacity',
    'setZ',
    'setVisible',
    'setFrame',
    'play',
    'bindBody',
  ],
  model: ['setTransform', 'getWorldTransform'],
  particles: ['emit', 'clear'],
  audio: ['play', 'stopAll', 'setMasterVolume'],
  game: ['emit'],
  physics: [
    'createBody',
    'destroyBody',
    'clear',
    'setVelocity',
    'applyImpulse',
    'getTransform',
    'setTransform',
  ],
  face: ['getBlendshape', 'getHeadPose', 'getNosePosition', 'getMouthPosition', 'isTracked'],
  control: [
    'configure',
    'getNosePosition',
    'getHeadTilt',
    'getMouthOpen',
    'isMouthOpen',
    'recenter',
  ],
  world: ['configure', 'setSpeed', 'getSpeed', 'pause', 'track', 'untrack', 'clear'],
};

/** Directly under `kelvra`, beside the namespaces. */
export const luaRuntimeMembers: ReadonlySet<string> = new Set(['log', 'apiVersion']);

/** Functions of a script that the runtime calls by name. */
export const luaRuntimeCallbacks: readonly string[] = [
  'onStart',
  'onUpdate',
  'onRender',
  'onTap',
  'onInput',
  'onCollision',
  'onFaceLost',
  'onFaceFound',
  'onRestart',
];

/** The parameter that each function of `kelvra.ui` writes while `game.ui` names no other. */
export const hudSlotByUiCall: ReadonlyMap<string, string> = new Map([
  ['setScore', 'scoreText'],
  ['setCounter', 'livesText'],
  ['setStatus', 'statusText'],
  ['clearStatus', 'statusText'],
  ['startCountdown', 'countdownText'],
  ['clearCountdown', 'countdownText'],
]);
