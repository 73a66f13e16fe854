/*
 * Installs a whole-frame shader from a tool call, either as an added pass or as the custom
 * background. Both ways first work out the changed manifest, then have the shader validated
 * against the headers that manifest asks for, and only then hand it to editManifest. A refusal
 * returns before the store is touched. A shader that reads earlier frames also gets its need for
 * them recorded in the same edit.
 */
import { freeName } from '../../../base/freeName';
import { type JsonObject, stringOr } from '../../../base/json';
import type { AiToolResult } from '../../../bridge/aiRecords';
import type { ChainPass, FilterManifest } from '../../../document/filterManifest';
import {
  type BackgroundSegmentationConfig,
  backgroundSegmentationPassId,
  setBackdrop,
} from '../../../document/manifest/backdrop';
import {
  appendPass,
  cameraInput,
  isPassIdTaken,
  mirrorInputXUniform,
} from '../../../document/manifest/chainPasses';
import { mergeAtPointer } from '../../../document/manifest/pointer';
import { passHeaderRequest } from '../../../document/package/generatedHeaders';
import { editManifest } from '../../../document/store/editManifest';
import { useProjectStore } from '../../../document/store/projectStore';
import { glslIdentifiers } from '../../../shader/header/glslText';
import { validateAsShipped } from '../../../shader/validate/validateAsShipped';
import { writeAiNote } from '../aiNotes';
import { chainPassIds, noProject, noProjectYet, openProject } from '../openFilter';
import { checkShaderBudget } from '../shaderBudget';
import { textIn } from '../toolArguments';
import { defaultFaceShader } from './builtInShaders';
import { compileRefusal, findingTexts } from './checkInstalledShader';

/**
 * Text without "void main" counts as not given, so the default shader is installed and usedDefault
 * is true; it doesn't lead to an error.
 */
export function addFaceShader(args: JsonObject): AiToolResult {
  const project = openProject();
  if (!project) return noProjectYet;
  const name = textIn(args.name) ?? 'Face shader';
  const given = fragmentShaderIn(args.glsl);
  const overBudget = given && checkShaderBudget(given);
  if (overBudget) return { error: overBudget };

  const shader = given ?? defaultFaceShader;
  // The time in base 36 makes the id, and freeName adds _2 or _3 when the manifest already has it,
  // as after two calls within one millisecond.
  const pass: ChainPass = {
    id: freeName(`shader_${Date.now().toString(36)}`, (id) => isPassIdTaken(project.manifest, id)),
    shader,
    inputs: [cameraInput],
    uniforms: [mirrorInputXUniform],
  };
  // The pass must be in the manifest before the check, because the header request is made from
  // both.
  const manifest = withFrameHistory(appendPass(project.manifest, pass), shader);
  const check = validateAsShipped(shader, passHeaderRequest(manifest, pass, shader));
  // Only a shader that was given can be refused. For the default one, the outcome of the check
  // shows in compiled and warnings alone.
  const refusal =
    given &&
    compileRefusal(check, 'The shader did not compile — fix it and call add_face_shader again.');
  if (refusal) return refusal;

  editManifest(() => manifest);
  // The layer is addressed through the id of the pass, so this follows the edit that brings the
  // pass in.
  useProjectStore.getState().renameLayer(`pass:${pass.id}`, name);
  writeAiNote(`face shader (${name})`, args.summary);
  return {
    ok: true,
    added: name,
    id: pass.id,
    passes: chainPassIds(),
    usedDefault: given === undefined,
    compiled: check.compiled,
    warnings: findingTexts(check, 'warning'),
  };
}

export function setBackgroundShader(args: JsonObject): AiToolResult {
  const project = openProject();
  if (!project) return noProject;
  // Only an explicit false switches the background off; a call without the member goes on to
  // install a shader.
  if (args.enabled === false) {
    useProjectStore.getState().setBackgroundSegmentationConfig(null);
    writeAiNote('background shader', '');
    return { ok: true, enabled: false };
  }
  const shader = fragmentShaderIn(args.glsl);
  if (shader === undefined) {
    return {
      error:
        'Provide a full GLSL ES 3.00 fragment shader that samples segmentationMask to keep the person and draws your effect in the background. Call get_shader_api for the available uniforms.',
    };
  }
  const overBudget = checkShaderBudget(shader);
  if (overBudget) return { error: overBudget };

  const config: BackgroundSegmentationConfig = {
    enabled: true,
    mode: 'custom',
    customShader: shader,
  };
  const manifest = withFrameHistory(setBackdrop(project.manifest, config), shader);
  // setBackdrop names its pass by this fixed id, and the header request needs the pass itself, not
  // the config.
  const pass = manifest.chain!.passes!.find(({ id }) => id === backgroundSegmentationPassId)!;
  const refusal = compileRefusal(
    validateAsShipped(shader, passHeaderRequest(manifest, pass, shader)),
    'The background shader did not compile — fix it and call set_background_shader again.',
  );
  if (refusal) return refusal;

  editManifest(() => manifest);
  writeAiNote('background shader', args.summary);
  return {
    ok: true,
    enabled: true,
    note: 'Background shader installed; it receives segmentationMask (person cutout) + inputImageTexture + iTime.',
  };
}

/**
 * Anything but a string is read as empty and fails the test, which is why the cast holds.
 */
const fragmentShaderIn = (glsl: unknown) =>
  stringOr(glsl).includes('void main') ? (glsl as string) : undefined;

/** The runtime keeps earlier frames only for a filter that says it needs them. */
function withFrameHistory(manifest: FilterManifest, shader: string): FilterManifest {
  // The flag is only ever added here: a shader without these names leaves the manifest as it came,
  // with any flag from an earlier shader.
  const used = glslIdentifiers(shader);
  return used.has('u_previousFrame') || used.has('u_previousSegmentationMask')
    ? mergeAtPointer(manifest, '/metadata', { temporalEffectsRequired: true })
    : manifest;
}
