/*
 * Builds a fixed catalogue of what the assistant's tools can do. Two lines of it are live: those
 * on body and hair segmentation end in the current state of the open filter, worked out by stateOf
 * from the manifest's metadata. The beauty line takes its names from BEAUTY_AXES, so a new axis
 * shows up here by itself, while the other texts name tools by hand and have to be kept in step
 * with them.
 */
import { asObject } from '../../../base/json';
import type { AiToolResult } from '../../../bridge/aiRecords';
import { BEAUTY_AXES } from '../editing/beautyAxes';
import { openProject } from '../openFilter';

export function getCapabilities(): AiToolResult {
  // With no filter open, the optional chain yields undefined and both segmentation lines read
  // "off". The catalogue is therefore still given, and this tool has no refusal of its own.
  const metadata = asObject(openProject()?.manifest.metadata);
  return {
    note: 'Whatever is listed here is possible. Do not tell the user otherwise.',
    readingCode:
      'read_code returns the real source of every shader (passes, background, face mask, hair) and of the game script, with what each costs. Use it to optimise; never ask the user to paste code.',
    devicePerf:
      "read_device_perf gives the connected phone's GPU, model and live frame rate through the companion app. The frame rate of the desktop preview is not the phone's.",
    beauty: `set_beauty: ${BEAUTY_AXES.join(', ')}. set_makeup: lipstick, eyeshadow, blush, iris colour.`,
    layers:
      'add_layer adds beauty or bg-blur; other kinds of layer come from their own tools. set_visibility, remove_layer and set_text work on what is there.',
    models3d:
      'add_model, set_model_transform, set_lighting and set_reflection; observe_3d shows the models from any side for alignment.',
    shaders:
      'add_face_shader (over the picture) and set_background_shader (behind the person), both with everything that get_shader_api lists.',
    faceMask:
      'set_face_mask_shader paints the face mesh itself, in UVs that fit every face: face paint, tattoos, scars. It is not add_face_shader.',
    colour:
      'make_lut grades the picture by a look and by knobs. Prefer it to a grading shader of your own.',
    segmentation: {
      body: `set_background_blur (blur) / set_background_shader (custom behind-the-person). Currently ${stateOf(metadata.backgroundSegmentation)}.`,
      hair: `set_hair (recolour / remove / expose hairMatte). Currently ${stateOf(metadata.hair)}.`,
    },
    games:
      'get_game_api, then write_game. make_texture makes shapes for sprites, so no art needs to be imported.',
    audio:
      'set_audio plays an imported sound with the filter, or, with a trigger, once on a face gesture (filters only). A game plays sounds from its script with kelvra.audio.play. No sound can be created, and shaders and scripts cannot hear: there is no audio-analysis input.',
    export: 'export_package writes a shippable .kelvra.',
    reminder: 'Call get_shader_api and get_capabilities before you call something impossible.',
  };
}

/**
 * Only the boolean true counts as on; a missing block or another truthy value reads as off. For
 * example, { enabled: true, mode: 'disappear' } becomes "ON (mode disappear)".
 */
function stateOf(block: unknown): string {
  const { enabled, mode } = asObject(block);
  return enabled === true ? `ON (mode ${mode})` : 'off';
}
