/*
 * Turns a finished tool call into the one-line step that the chat keeps, and tells from such a
 * line whether the call failed. Failure has no field of its own: the describing function writes it
 * as the bare tool name, a colon and the error, and the test at the end looks for that shape. So a
 * label must not begin with a single word and a colon.
 */
import { type JsonObject, nonEmptyStringOr } from '../../base/json';
import type { AiToolCall, AiToolResult } from '../../bridge/aiRecords';
import { isToolName, type ToolName } from '../tools/catalogue';

/**
 * A function serves where the wording depends on the call's arguments, which are loose JSON: it
 * has to cope with a missing value.
 */
type Label = string | ((args: JsonObject) => string);

/**
 * Keyed by the whole ToolName union, so a name added there fails type checking until it has a
 * label.
 */
const labels: Readonly<Record<ToolName, Label>> = {
  read_state: 'Read the filter',
  list_templates: 'Listed templates',
  open_template: ({ id }) => `Opened ${nonEmptyStringOr(id, 'a template')}`,
  set_beauty: 'Adjusted beauty',
  set_makeup: 'Applied makeup',
  add_layer: ({ kind }) => `Added ${nonEmptyStringOr(kind, 'a')} layer`,
  new_project: 'Started a new project',
  get_game_api: 'Checked the game API',
  write_game: 'Wrote the game',
  add_model: 'Added a 3D model',
  set_model_transform: 'Positioned the model',
  set_lighting: 'Adjusted the 3D lighting',
  set_reflection: ({ modelId }) =>
    modelId ? 'Adjusted a model’s reflection' : 'Adjusted 3D reflection',
  get_shader_api: 'Checked the shader API',
  add_face_shader: 'Added a face shader',
  // Only an explicit false reads as removal, so a call without enabled reads as set. For hair it
  // is the reverse: only true reads as enabled.
  set_background_shader: ({ enabled }) =>
    enabled === false
      ? 'Removed the background shader'
      : 'Set a background shader (behind the person)',
  set_hair: ({ enabled }) =>
    enabled === true ? 'Enabled hair segmentation' : 'Disabled hair segmentation',
  set_face_mask_shader: ({ enabled }) =>
    enabled === false ? 'Removed the face mask' : 'Painted a face mask (on the face mesh)',
  get_capabilities: 'Checked Studio capabilities',
  make_lut: ({ look }) => `Applied a ${look ? `${look} ` : ''}colour LUT`,
  make_texture: ({ shape, name }) =>
    `Made a ${nonEmptyStringOr(shape, 'shape')} texture${name ? ` (${name})` : ''}`,
  set_audio: ({ enabled }) => (enabled === false ? 'Muted the sound' : 'Set the filter’s sound'),
  start_preview: 'Started the preview',
  observe_3d: ({ axis }) => `Viewed the model from ${nonEmptyStringOr(axis, '3D')}`,
  read_alignment: 'Measured face landmarks',
  observe_frame: 'Looked at the preview',
  stop_preview: 'Stopped the preview',
  export_package: 'Exported the .kelvra package',
  set_background_blur: ({ enabled }) =>
    enabled === true ? 'Enabled background blur' : 'Removed background blur',
  set_text: 'Changed text',
  set_visibility: ({ visible }) => (visible === true ? 'Showed a layer' : 'Hid a layer'),
  remove_layer: 'Removed a layer',
  // Names that say enough.
  read_code: 'read_code',
  read_device_perf: 'read_device_perf',
  set_occluder: 'set_occluder',
};

/** One finished tool call, as the author reads it. */
export function describeToolStep({ name, args = {} }: AiToolCall, result: AiToolResult): string {
  // Comes first, so an error wins over noop and over the label: set_text failing with "no layer"
  // gives "set_text: no layer".
  if (result.error !== undefined) return `${name}: ${result.error}`;
  if (result.noop === true) return 'Nothing left to remove';
  const label = isToolName(name) ? labels[name] : undefined;
  // A name outside the catalogue has no label and is shown as it stands.
  return (typeof label === 'function' ? label(args) : label) ?? name;
}

/** Whether such a text tells of a failure: only then does a tool's plain name and a colon come first. */
export const isFailedStep = (step: string): boolean => /^\w+: /.test(step);
