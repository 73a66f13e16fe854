/*
 * Holds the names, descriptions and parameter schemas from which a model learns what tools it can
 * call, and turns them into the list that is sent to it. Small builders make the schema of one
 * parameter, a table groups them by tool, and `aiToolCatalogue` wraps each row in an object
 * schema. The same table yields the `ToolName` type and its check at run time, so the names on
 * offer and the names that pass the check can't drift apart. Nothing here runs a tool or validates
 * arguments: ranges and defaults are prose in the descriptions, while types, enums and required
 * names are part of the schema.
 */
import type { AiToolParameter, AiToolSpec } from '../../bridge/aiRecords';
import { FACE_ANCHOR_PRESETS } from '../../document/manifest/faceAnchorPresets';
import { reflectionEnvironments } from '../../document/manifest/reflection';
import { BEAUTY_AXES } from './editing/beautyAxes';

/**
 * One row of the table; the tool's name is the key of the row and so isn't repeated inside. The
 * table is checked against this type with `satisfies`, which keeps its literal keys visible to
 * `ToolName`. Annotating the table as a record of `ToolText` instead would turn `ToolName` into
 * plain `string`.
 */
interface ToolText {
  /**
   * Instructions to the model, so a change of wording can change how it behaves. Many descriptions
   * send it to other tools by name, as `write_game` does with `get_game_api`. Those names are
   * plain text that the compiler doesn't check: after renaming a tool, search the other
   * descriptions for the old name.
   */
  readonly description: string;
  /**
   * Schemas by argument name, which is also the name under which the model passes the value. Tools
   * without arguments, such as `read_state`, leave it out and are sent with an empty `properties`
   * object. `set_beauty` builds most of its own from `BEAUTY_AXES`, so an axis added there gets
   * both a parameter and a mention in the description.
   */
  readonly parameters?: Readonly<Record<string, AiToolParameter>>;
  /**
   * Arguments that a call must carry; without this list all of them are optional. The entries are
   * plain strings, and the type does not tie them to the keys of `parameters`, so renaming an
   * argument means changing it in both places.
   */
  readonly required?: readonly string[];
}

/**
 * Offered as `attachTo` by `add_model` and `set_model_transform`, so a new preset reaches both
 * without a change here. The second puts "nose" in front, as the value that takes a pin away. The
 * description of `add_model` also writes out "philtrum", "chin" and "noseBridge" by hand, and
 * those words don't follow a renamed preset.
 */
const facePoints = FACE_ANCHOR_PRESETS.map(({ id }) => id);

/**
 * The table calls these builders while the module loads, so as constants they have to stand above
 * it. `parameter` is a function declaration, which is hoisted, and may therefore come after its
 * first mention. Without a description, as for the words in `set_text`, the result is just the
 * type.
 */
const text = (description?: string): AiToolParameter => parameter('string', description);
/**
 * Bounds such as "0..1" go into the description and are guidance to the model, not part of the
 * schema. A number outside them still fits the type, so whatever carries out the tool can't take
 * the range for granted.
 */
const number = (description?: string): AiToolParameter => parameter('number', description);
/**
 * Unless it is required, a flag has three states, and absent is not the same as false. For
 * `set_background_shader` the description promises that a missing `enabled` counts as true, while
 * false removes the background.
 */
const flag = (description?: string): AiToolParameter => parameter('boolean', description);
/**
 * A list of numbers, used for positions, angles, scales and directions. `items` tells the model
 * what the elements are, but nothing in the schema fixes how many there are. That is why the
 * description is mandatory here, unlike in the other builders: it has to say that three values are
 * meant and in which order. `numbers('[x, y, z] in degrees.')` gives type "array", that
 * description, and items of type "number".
 */
const numbers = (description: string): AiToolParameter => ({
  ...parameter('array', description),
  items: { type: 'number' },
});
/**
 * A string limited to a closed list: `oneOf(['beauty', 'bg-blur'])` gives type "string" with those
 * two as its `enum`. The list is held as passed in, not copied, so `reflectionEnvironments` itself
 * sits in the table until `aiToolCatalogue` clones it. A default can't be expressed in the list
 * and has to be named in the description, as "head" is for the occluder's mesh.
 */
const oneOf = (values: readonly string[], description?: string): AiToolParameter => ({
  ...text(description),
  enum: values,
});

/**
 * The common base of the builders. Taking the type from `AiToolParameter` keeps them to the kinds
 * that the bridge's type allows.
 */
function parameter(type: AiToolParameter['type'], description?: string): AiToolParameter {
  // Spreading undefined or an empty string adds nothing, so without a description the key is
  // absent: `parameter('boolean')` is `{ type: 'boolean' }`. Setting the key to undefined would be
  // different, since `structuredClone` would carry it along into the catalogue.
  return { type, ...(description && { description }) };
}

/**
 * One object shared by the tools that take a note, from `write_game` to `set_audio`, so new
 * wording here reaches all of them. The table uses it in shorthand, which makes the name of this
 * constant the name of the argument: renaming it would change what the model sends. `writeAiNote`
 * trims a note and cuts it at 240 characters, a limit that this text doesn't mention.
 */
const summary = text(
  'One sentence about what this is for. It is kept as a note, so that you still know in later turns.',
);
/**
 * Adds the format and the full stop, so `what` comes without either: `colour('Lip colour')` reads
 * `Lip colour, as "#rrggbb".` The form is asked for in words alone. To the schema this is any
 * string, and a colour name would fit it as well.
 */
const colour = (what: string) => text(`${what}, as "#rrggbb".`);

/** All that the model learns about the tools, in the order in which it reads them. */
const toolTexts = {
  read_state: {
    description:
      'Read the open filter: its layers, its assets with the ids that the other tools take, 3D models and their pins, background, face mask, beauty, lighting, reflection and whether the preview runs. Call this first, before you edit anything.',
  },
  read_code: {
    description:
      'Read the real source of every custom shader pass, of the background, face-mask and hair shaders and of the Lua game script, each with an estimate of what it costs. Call it before you optimise or change code, for example when a filter lags on phones. Never ask the user to paste code: it is all here.',
  },
  read_device_perf: {
    description:
      'Read what the connected phone reports through the companion app: GPU, model and specifications, and the live frame rate and frame time of this filter. It is the only true measure of phone cost; the frame rate of the desktop preview is not. Call it again after an optimisation to confirm it. Answers connected: false, with what to tell the user, when no phone reports.',
  },
  list_templates: {
    description: 'List the ids and names of the starter templates that open_template takes.',
  },
  open_template: {
    description:
      'Open a starter template as the editable project, in place of the open one. The user is asked before unsaved work goes. When no project is open, call this or new_project before you edit.',
    parameters: { id: text('Template id or name, from list_templates.') },
    required: ['id'],
  },
  set_beauty: {
    description: `Set skin values on the Beauty layer, which is added when there is none. The axes: ${BEAUTY_AXES.join(', ')}. Only the ones you pass change. For lipstick, eyeshadow, blush and eye colour use set_makeup.`,
    parameters: {
      ...Object.fromEntries(BEAUTY_AXES.map((axis) => [axis, number('0..1; 0 is off.')])),
      foundationColour: colour('Foundation colour; only used when foundation is above 0'),
    },
  },
  set_makeup: {
    description:
      'Set lipstick, eyeshadow, blush and iris colour. Only the ones you pass change; intensity 0 removes one. Makeup is what makes a face filter look bold, where set_beauty alone stays subtle.',
    parameters: {
      lipstick: colour('Lip colour'),
      lipstickIntensity: number('0..1, default 0.85.'),
      eyeshadow: colour('Eyeshadow colour'),
      eyeshadowIntensity: number('0..1, default 0.8.'),
      blush: colour('Blush colour'),
      blushIntensity: number('0..1, default 0.7.'),
      eyeColor: colour('Iris colour'),
      eyeColorIntensity: number('0..1, default 0.7.'),
    },
  },
  add_layer: {
    description:
      'Add a layer that needs no file: "beauty" (skin smoothing to start with) or "bg-blur" (background blur at the default 15 px). Other kinds of layer are not available here; they come from their own tools, such as add_model, add_face_shader, make_lut or set_face_mask_shader.',
    parameters: { kind: oneOf(['beauty', 'bg-blur']) },
    required: ['kind'],
  },
  new_project: {
    description:
      'Start a fresh, empty project in place of the open one. The user is asked before unsaved work goes.',
    parameters: { name: text('Name of the project; default "Untitled".') },
  },
  get_game_api: {
    description:
      'Get the Lua game API: every kelvra namespace with its functions, and the lifecycle callbacks. Call it before write_game, and use nothing that it does not list.',
  },
  write_game: {
    description:
      'Check a face-gesture mini-game written in Lua and install it. The project becomes a game, and the scores and texts that the script writes get text layers on screen. Without lua a complete blink-to-score game is installed. Call get_game_api first.',
    parameters: {
      title: text('Title of the game.'),
      lua: text('The full script, which replaces the one that runs now.'),
      summary,
    },
  },
  add_model: {
    description:
      'Add a 3D model to the face and get its id. Pin it to the face point where it belongs: the mustache to "philtrum", the beard to "chin", the glasses to "noseBridge". Then look at it with observe_3d before you say how it sits.',
    parameters: {
      source: oneOf(
        ['sample-helmet', 'sample-mustache', 'sample-glasses', 'sample-beard'],
        'A built-in model; default "sample-helmet".',
      ),
      filePath: text('Absolute path of a .glb or .gltf file on this computer, in place of source.'),
      glueToSkin: flag(
        'Stretch the model with the skin: right for hair and stickers, wrong for anything rigid. Default true for the beard and the mustache, else false.',
      ),
      attachTo: oneOf(facePoints, 'The face point that the model is pinned to and moves with.'),
    },
  },
  set_model_transform: {
    description:
      'Move, rotate, scale or pin a 3D model. Only what you pass changes. On a pinned model, position and rotation are offsets from its face point.',
    parameters: {
      modelId: text('The id that read_state or add_model gave.'),
      position: numbers('[x, y, z]: +x right, +y up, +z toward the viewer.'),
      rotation: numbers('[x, y, z] in degrees.'),
      scale: numbers(
        '[x, y, z]. Start from the one that read_state gives: it is 1 for some models and 100 for those made in metres.',
      ),
      attachTo: oneOf(['nose', ...facePoints], 'A face point, or "nose" to take the pin away.'),
      orientFollowSurface: flag(
        'Turn the model with the surface at its face point. Default false.',
      ),
      glueToSkin: flag('Stretch the model with the skin. Needs a face point.'),
    },
    required: ['modelId'],
  },
  set_lighting: {
    description:
      'Set the lighting that all 3D models share. It does not touch the camera picture or beauty: for those use make_lut and set_beauty. For a model that looks dark or matte try set_reflection first.',
    parameters: {
      ambientIntensity: number('Even light from all sides, about 0..4.'),
      keyIntensity: number('The main light, about 0..8.'),
      keyDirection: numbers(
        'Where the main light comes from: [x, y, z] in camera space, +x right, +y up, +z toward the viewer.',
      ),
      fillIntensity: number('The light from the other side, about 0..8.'),
      fillDirection: numbers('Where that light comes from, in the same form.'),
      toneMapping: oneOf(['aces', 'reinhard', 'none'], 'Default "aces".'),
    },
  },
  set_reflection: {
    description:
      'Set what 3D models mirror: light from a surrounding environment, metallic shine and the live camera picture. It is the main fix for a model that looks dark or matte: switch iblEnabled on.',
    parameters: {
      modelId: text('One model by its id. Leave it out to set what all models share.'),
      iblEnabled: flag('Light the model from the environment.'),
      iblIntensity: number('Strength of that light: 1 is as the environment was made, about 0..3.'),
      environment: oneOf(reflectionEnvironments, '"studiohdr" is the bright studio default.'),
      matcapEnabled: flag('Metallic shine.'),
      matcapStrength: number('About 0..3.'),
      envReflect: number('How much of the surroundings shows in the surface, 0..1.'),
      liveReflectEnabled: flag('Mirror the live camera picture.'),
    },
  },
  get_shader_api: {
    description:
      'Get every uniform and sampler that a shader can use, each with its exact declaration and with what must be switched on first. Call it before you write any shader.',
  },
  add_face_shader: {
    description:
      'Add a full-frame GLSL ES 3.00 fragment pass over the camera picture. Compile errors come back with their lines: fix them and call again. Without glsl a built-in glow with warm tint and vignette is used. Every call adds another pass. Effects behind the person belong to set_background_shader, paint on the face itself to set_face_mask_shader, and a static colour look to make_lut.',
    parameters: {
      name: text('Name of the layer.'),
      glsl: text('The whole fragment shader, from "#version 300 es" on.'),
      summary,
    },
  },
  set_background_shader: {
    description:
      'Draw an effect behind the person. Your shader runs as the background compositor, with body segmentation switched on: sample segmentationMask, keep the camera picture where its red is 1, and draw the effect elsewhere. It replaces any other background, blur included.',
    parameters: {
      glsl: text('The whole GLSL ES 3.00 fragment shader.'),
      enabled: flag('false removes the background, whatever it is. Default true.'),
      summary,
    },
  },
  set_hair: {
    description:
      'Find the hair in the picture, and tint it, make it disappear, or only offer its matte to shaders.',
    parameters: {
      enabled: flag('false switches it off.'),
      mode: oneOf(
        ['color', 'disappear', 'shader'],
        'Default "color". "shader" leaves the hair as it is and lets shaders sample hairMatte.',
      ),
      color: colour('Tint, for mode "color"'),
      intensity: number('Strength of the tint, 0..1, default 0.8.'),
    },
    required: ['enabled'],
  },
  set_face_mask_shader: {
    description:
      'Paint the tracked face itself: face paint, tattoos, scars. The shader runs on the face mesh, in UVs that hold the same facial feature at the same place on every face. Its contract is not that of add_face_shader: start with #include "kelvra_mask.glsl", compute colour and alpha from maskUv and time, and write them to out_colour, with alpha 0 where the real face should show. Declare no uniforms, and do not call sampleMask(). There is one mask: this replaces one that was painted by hand.',
    parameters: {
      name: text('Name of the mask.'),
      glsl: text('The mask shader. Without it a translucent placeholder covers the face.'),
      enabled: flag('false turns the face mask off. Default true.'),
      summary,
    },
  },
  get_capabilities: {
    description:
      'Get what the editor can do right now, by area. Call it before you tell the user that something is impossible.',
  },
  make_lut: {
    description:
      'Build a colour grade and apply it to the camera picture. Prefer it to a grading shader for any static look: it costs one texture lookup and looks the same on every device. Start from a look, adjust with the knobs, or use the knobs alone. It does not grade 3D models.',
    parameters: {
      look: oneOf(['teal-orange', 'warm', 'cool', 'vintage', 'noir', 'bleach', 'vibrant', 'moody']),
      name: text('Name of the grade.'),
      exposure: number('-100..100; 100 doubles the light.'),
      contrast: number('-100..100.'),
      saturation: number('-100..100; -100 is black and white.'),
      temperature: number('-100..100; positive is warmer.'),
      tint: number('-100..100; positive is greener.'),
      fade: number('0..100; lifts the blacks.'),
      shadows: colour('Tone of the dark parts'),
      highlights: colour('Tone of the bright parts'),
      amount: number('How much of the grade shows, 0..100, default 100.'),
      summary,
    },
  },
  make_texture: {
    description:
      'Draw a simple shape on a transparent square and add it as a texture. Returns the id that sprites of a game and shader inputs take. Use it when a game needs something to draw and the user has imported no pictures.',
    parameters: {
      name: text('Name, from which the id to reference is made.'),
      shape: oneOf(
        ['circle', 'ring', 'rect', 'rounded_rect', 'triangle', 'star'],
        'Default "circle".',
      ),
      color: colour('Fill, default white'),
      outline: colour('Outline; none when left out'),
      size: number('Side in pixels, 16..1024, default 256.'),
      summary,
    },
    required: ['name'],
  },
  set_audio: {
    description:
      'Play an imported sound: along with the filter, or once each time a face gesture fires (filters only; a game plays sounds from its script). It cannot create sounds: when there is none, ask the user to import one.',
    parameters: {
      asset: text('Id, name or file of the sound. Left out: the only or first one.'),
      trigger: text(
        'A gesture: "wink", "blink" or "longBlink", "doubleBlink", or a face movement such as "jawOpen". Left out, the sound plays with the filter.',
      ),
      enabled: flag('Without a trigger: start with the filter.'),
      loop: flag('Without a trigger: start over at the end.'),
      volume: number('0..2; 1 leaves the sound as loud as it is.'),
      masterVolume: number('Volume of the whole filter, 0..1.'),
      summary,
    },
  },
  start_preview: {
    description:
      'Start the preview on the built-in clip of a person, never on the real camera. observe_frame and read_alignment need it.',
  },
  observe_3d: {
    description:
      'Look at the 3D models on the reference head from one side, as a picture. Each view pins two axes: front and back show X and Y, left and right Z and Y, top and bottom X and Z. Align by the front first, then by a side, then by the top.',
    parameters: { axis: oneOf(['front', 'back', 'left', 'right', 'top', 'bottom']) },
    required: ['axis'],
  },
  read_alignment: {
    description:
      'Read where the face is in the preview, as numbers (0..1, y down), and the transform of every model. Use it to place things by measure instead of by trial. Needs start_preview.',
  },
  observe_frame: {
    description:
      'Look at the current frame of the preview, as a picture, to confirm a result. Needs start_preview. Do not call it over and over to feel your way to an alignment: read_alignment and observe_3d give you what you need.',
  },
  stop_preview: { description: 'Stop the preview.' },
  export_package: {
    description:
      "Build the filter package, encrypt it, prove that it opens again, and write it into the user's Downloads folder.",
    parameters: { fileName: text('For example "my-filter.kelvra". Default: the project\'s name.') },
  },
  set_occluder: {
    description:
      'Set the invisible head that hides the parts of 3D models behind it: show it for checking, or choose its shape.',
    parameters: {
      debug: flag('true shows it as a translucent blue surface.'),
      mesh: oneOf(['head', 'face'], '"head", the default, is the whole head and neck.'),
    },
  },
  set_background_blur: {
    description:
      'Blur what is behind the person, change the blur, or remove it. The strength is on the scale of the Backdrop panel: 15 px is a normal portrait blur, about 8 is subtle, about 25 strong, 40 the most. Switching it off removes any other background, too.',
    parameters: {
      enabled: flag('false removes it.'),
      strength: number('Blur radius in pixels, 2..40, default 15.'),
    },
    required: ['enabled'],
  },
  set_text: {
    description:
      'Change the words of a text layer that is there. Texts that a game script writes are refused: change the script with write_game.',
    parameters: { assetId: text("The text layer's id, from read_state."), text: text() },
    required: ['assetId', 'text'],
  },
  set_visibility: {
    description: 'Show or hide a layer, exactly like the eye in the Layers panel.',
    parameters: {
      assetId: text(
        'A layer id, an asset id or key, a pass id, or "background", "faceMask", "hair" or "beauty".',
      ),
      visible: flag(),
    },
    required: ['assetId', 'visible'],
  },
  remove_layer: {
    description:
      'Delete an asset or a shader pass by its id. You cannot undo this yourself, so be sure that the user wants it gone; to take something away for a while use set_visibility.',
    parameters: { assetId: text('From read_state or read_code.') },
    required: ['assetId'],
  },
} as const satisfies Readonly<Record<string, ToolText>>;

/**
 * Follows the table by itself: a new row adds its key to this union, and a removed one takes it
 * away. A record typed by `ToolName` elsewhere then fails to compile until it has the same keys.
 */
export type ToolName = keyof typeof toolTexts;

/**
 * Narrows a name that arrives as a plain string. `Object.hasOwn` looks at the table's own keys,
 * where the `in` operator would also accept inherited ones such as "toString" or "constructor".
 * The match is exact: "read_state" passes, "Read_State" does not.
 */
export const isToolName = (name: string): name is ToolName => Object.hasOwn(toolTexts, name);

/** What goes to the model with every request. */
export function aiToolCatalogue(): AiToolSpec[] {
  // Entries come in the order in which the table is written, so moving a row changes what the
  // model reads first. The type argument views each row as a `ToolText`, which lets the optional
  // fields be taken from rows that lack them. Parameters are cloned and `required` is copied
  // because the table lives as long as the module and its rows share objects such as `summary`;
  // changing a result therefore leaves the next call's untouched. `stop_preview` comes out with
  // empty `properties` and no `required` key at all.
  return Object.entries<ToolText>(toolTexts).map(
    ([name, { description, parameters = {}, required }]) => ({
      name,
      description,
      parameters: {
        type: 'object',
        properties: structuredClone(parameters),
        ...(required && { required: [...required] }),
      },
    }),
  );
}
