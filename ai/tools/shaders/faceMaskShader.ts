/*
 * Installs a shader that paints the tracked face mesh, or switches the face mask off. The given
 * source is checked first, then gets a single include line and goes through a shader draft, which
 * yields a new manifest and a file asset. Both enter the store in one update, without the
 * assistant's previous mask file, and a note records what the mask is for. Refusals come before
 * any change to the project; compiler errors come back only as warnings.
 */
import { asObject, type JsonObject, stringOr } from '../../../base/json';
import type { AiToolResult } from '../../../bridge/aiRecords';
import { findReferencedFile } from '../../../document/manifest/projectFiles';
import { faceMaskHeaderRequest } from '../../../document/package/generatedHeaders';
import type { ProjectAsset, ProjectRecord } from '../../../document/projectRecord';
import { useProjectStore } from '../../../document/store/projectStore';
import { createShaderDraft } from '../../../shader/draft/createShaderDraft';
import { writeShaderDraft } from '../../../shader/draft/writeShaderDraft';
import { blankGlslComments } from '../../../shader/header/glslText';
import { defaultStarterForPlacement } from '../../../shader/starters/starterShaders';
import { validateAsShipped } from '../../../shader/validate/validateAsShipped';
import { writeAiNote } from '../aiNotes';
import { noProjectYet, openProject } from '../openFilter';
import { checkShaderBudget } from '../shaderBudget';
import { textIn } from '../toolArguments';
import { placeholderFacePaint } from './builtInShaders';
import { findingTexts } from './checkInstalledShader';

const noteLabel = 'face mask';
/**
 * replacedFile recognises the assistant's files by this prefix. If it changes, files made under
 * the old one are no longer cleared away.
 */
const ownFilePrefix = 'ai_face_mask_';

export function setFaceMaskShader(args: JsonObject): AiToolResult {
  const project = openProject();
  if (!project) return noProjectYet;
  if (args.enabled === false) {
    const { patchFaceMaskConfig } = useProjectStore.getState();
    // Switching off a mask that was never there must not create a config for it. The shader file
    // stays among the assets.
    if (project.manifest.metadata?.faceMask) patchFaceMaskConfig({ enabled: false });
    // An empty text removes the note.
    writeAiNote(noteLabel, '');
    return { ok: true, enabled: false };
  }
  const given = maskShaderIn(args.glsl);
  // Only a source that was sent is checked; without one the placeholder is used and usedDefault is
  // true.
  const refusal = given && whyNotUsable(given);
  if (refusal) return { error: refusal };

  const name = textIn(args.name) ?? 'Face mask';
  const code = withOneInclude(given ?? placeholderFacePaint);
  const { manifest, asset } = writeShaderDraft(
    createShaderDraft({
      attach: 'mask',
      starterId: defaultStarterForPlacement('mask').id,
      starterFile: `${ownFilePrefix}${Date.now().toString(36)}`,
      starterName: name,
      starterValues: [],
      starterRequires: [],
      code: code.replace(/\n$/, '').split('\n'),
    }),
    project.manifest,
    project.assets,
  );
  // This has to look at the project as it was before the draft, since the new manifest already
  // points to the new file.
  const replaced = replacedFile(project);
  const kept = project.assets.filter((each) => each !== replaced);
  // The header depends on the mask's settings, so it is requested from the new manifest, for the
  // same code that is validated.
  const request = faceMaskHeaderRequest(asObject(manifest.metadata?.faceMask), code);
  const check = validateAsShipped(code, request);
  // Manifest and assets change together, so the manifest never names a shader file that is not yet
  // in the project.
  useProjectStore.getState().updateContents({ manifest, assets: [...kept, asset] });
  writeAiNote(
    noteLabel,
    textIn(args.summary) ?? `Face-mask shader (${name}) painted on the tracked face mesh.`,
  );
  return {
    ok: true,
    added: name,
    usedDefault: given === undefined,
    // The mask stays all the same: its own program may accept what this compiler does not.
    ...(!check.ok && { warnings: findingTexts(check, 'error') }),
    note: 'Face-mask shader installed — it paints the tracked face mesh in canonical UV (maskUv), face tracking is on. This takes over the single face-mask slot, so it replaces a mask painted in the Face Mask editor. If it looks blank, check the Preview for the mask compile log.',
  };
}

/** The assistant's earlier attempt, which would ship with the filter for nothing. */
function replacedFile({ manifest, assets }: ProjectRecord): ProjectAsset | undefined {
  const { fragmentShaderFile } = asObject(manifest.metadata?.faceMask);
  const file = findReferencedFile(assets, stringOr(fragmentShaderFile), 'shader');
  // A file with another name may be the author's own work, so it stays in the project even though
  // the mask no longer uses it.
  return file?.name.startsWith(ownFilePrefix) ? file : undefined;
}

/**
 * Text without a main function counts as no shader at all. Line endings become \n, since the code
 * is later split at \n and a leftover \r would stay in the lines.
 */
const maskShaderIn = (glsl: unknown) =>
  /\bvoid\s+main\s*\(/.test(stringOr(glsl)) ? (glsl as string).replace(/\r\n?/g, '\n') : undefined;

function whyNotUsable(source: string): string | undefined {
  const overBudget = checkShaderBudget(source);
  if (overBudget) return overBudget;
  // Comments are blanked first, so that merely mentioning sampleMask() in one is no reason to
  // refuse.
  return /\bsampleMask\s*\(/.test(blankGlslComments(source))
    ? 'This face mask calls sampleMask(), but a mask created here has no base image, so it would render invisibly. Paint procedurally instead: compute colour and alpha from maskUv (facial regions are at fixed UVs), time, and constants — do not call sampleMask().'
    : undefined;
}

/**
 * Matches whole include lines of either header, in quotes or angle brackets, together with their
 * line break, so that no empty lines are left.
 */
const includes = /^[ \t]*#include[ \t]*(?:"|<)kelvra_(?:generated|mask)\.glsl(?:"|>).*\n?/gm;

/**
 * A source with no include, one, or several ends up with exactly one of these lines, at the top,
 * where it precedes every use of maskUv and out_colour.
 */
const withOneInclude = (source: string) =>
  `#include "kelvra_mask.glsl"\n${source.replace(includes, '')}`;
