/*
 * Ties each tool name to the function that carries it out, so that a caller needs only the name
 * and the arguments. The functions live in folders by subject and share one signature. Loading
 * this table therefore loads the modules of all the tools.
 */
import type { JsonObject } from '../../base/json';
import type { AiToolResult } from '../../bridge/aiRecords';
import type { ToolName } from './catalogue';
import { setAudio } from './editing/audioTool';
import { setBeauty, setMakeup } from './editing/beautyTools';
import {
  addLayer,
  setBackgroundBlur,
  setLayerVisibility,
  setOccluder,
  setText,
} from './editing/layerTools';
import { removeLayer } from './editing/removeLayer';
import { getGameApi } from './games/gameApi';
import { writeGame } from './games/writeGame';
import { addModel } from './models/addModel';
import { setLighting, setReflection } from './models/lightTools';
import { setModelTransform } from './models/setModelTransform';
import { makeLut } from './pictures/makeLut';
import { makeTexture } from './pictures/makeTexture';
import { observe3d } from './preview/observe3d';
import { observeFrame, startPreview, stopPreview } from './preview/previewTools';
import { readAlignment } from './preview/readAlignment';
import { exportPackage } from './projects/exportPackage';
import { listTemplateNames, newProject, openTemplate } from './projects/projectTools';
import { getCapabilities } from './reading/getCapabilities';
import { readCode } from './reading/readCode';
import { readDevicePerf } from './reading/readDevicePerf';
import { readState } from './reading/readState';
import { setFaceMaskShader } from './shaders/faceMaskShader';
import { addFaceShader, setBackgroundShader } from './shaders/frameShaders';
import { setHairTool } from './shaders/hairTool';
import { getShaderApi } from './shaders/shaderApi';

/**
 * Some tools answer at once and others may return a promise, so a caller has to await the result
 * in either case. The arguments are of unknown make: a tool has to check each value it reads, as
 * setHairTool does with mode and colour.
 */
export type Tool = (args: JsonObject) => AiToolResult | Promise<AiToolResult>;

/**
 * The Record type demands an entry for each ToolName and allows no other key, so a tool added to
 * the catalogue doesn't compile until it has one here. Keys and function names may differ, as with
 * set_visibility and setLayerVisibility. Some keys also stand in texts for the model, such as
 * "call add_face_shader again", and those must follow when a key changes.
 */
export const toolTable: Readonly<Record<ToolName, Tool>> = {
  read_state: readState,
  read_code: readCode,
  read_device_perf: readDevicePerf,
  list_templates: listTemplateNames,
  open_template: openTemplate,
  set_beauty: setBeauty,
  set_makeup: setMakeup,
  add_layer: addLayer,
  new_project: newProject,
  get_game_api: getGameApi,
  write_game: writeGame,
  add_model: addModel,
  set_model_transform: setModelTransform,
  set_lighting: setLighting,
  set_reflection: setReflection,
  get_shader_api: getShaderApi,
  add_face_shader: addFaceShader,
  set_background_shader: setBackgroundShader,
  set_hair: setHairTool,
  set_face_mask_shader: setFaceMaskShader,
  get_capabilities: getCapabilities,
  make_lut: makeLut,
  make_texture: makeTexture,
  set_audio: setAudio,
  start_preview: startPreview,
  observe_3d: observe3d,
  read_alignment: readAlignment,
  observe_frame: observeFrame,
  stop_preview: stopPreview,
  export_package: exportPackage,
  set_occluder: setOccluder,
  set_background_blur: setBackgroundBlur,
  set_text: setText,
  set_visibility: setLayerVisibility,
  remove_layer: removeLayer,
};
