/*
 * Collects the shader and script sources of the open filter, each with an estimate of its cost.
 * readCode goes through the chain passes in order, then the background, face mask, hair and game
 * script. Text stored in the manifest wins over a referenced file, which findShaderSource looks up
 * among the project's assets. What has no source is reported as null, and the closing note depends
 * on whether any code was found at all.
 */
import { asList, asObject, nonEmptyStringOr, stringOr } from '../../../base/json';
import type { AiToolResult } from '../../../bridge/aiRecords';
import type { FilterManifest } from '../../../document/filterManifest';
import {
  type BackgroundSegmentationConfig,
  customBackdropShader,
} from '../../../document/manifest/backdrop';
import { findReferencedFile } from '../../../document/manifest/projectFiles';
import { assetText } from '../../../document/parameters/textFiles';
import type { ProjectAsset } from '../../../document/projectRecord';
import { findRunningScript } from '../gameScript';
import { noProject, openProject } from '../openFilter';
import { luaCostEstimate, shaderCostEstimate } from './codeCost';

/** Every shader and script that someone wrote for the filter, as it stands. */
export function readCode(): AiToolResult {
  const project = openProject();
  if (!project) return noProject;
  const { manifest, assets } = project;
  const passes = asList(manifest.chain?.passes).map((pass) => describePass(asObject(pass), assets));
  const script = findRunningScript(project);
  const others = {
    backgroundShader: withCost(backgroundShader(manifest)),
    faceMaskShader: withCost(faceMaskShader(manifest, assets)),
    hairShader: withCost(hairShader(manifest, assets)),
    gameScript: script
      ? { source: assetText(script), cost: luaCostEstimate(assetText(script)) }
      : null,
  };
  // The entries of others are null or an object, so a part that was found counts even if its text
  // is short or empty. Passes are judged by source, since every pass has an entry, with code or
  // without.
  const hasCode =
    passes.some(({ source }) => source !== null) || Object.values(others).some(Boolean);
  return { passes, ...others, note: hasCode ? howToLighten : nothingToLighten };
}

/** The text of the shader file that the path means. */
export function findShaderSource(
  assets: readonly ProjectAsset[],
  path: string,
): string | undefined {
  // A pass without a shaderFile arrives with an empty path, which must not start a search.
  const file = path ? findReferencedFile(assets, path, 'shader') : undefined;
  return file?.data && assetText(file);
}

function describePass(pass: ReturnType<typeof asObject>, assets: readonly ProjectAsset[]) {
  const inline = textIn(pass.shader);
  const path = stringOr(pass.shaderFile);
  // A path whose file is gone gives stored 'file' with source null and no cost, so the caller can
  // tell a lost file from a pass that never had a shader ('none').
  const source = inline ?? findShaderSource(assets, path) ?? null;
  return {
    id: nonEmptyStringOr(pass.id, '(unnamed)'),
    stored: inline !== undefined ? 'inline' : path ? 'file' : 'none',
    source,
    ...(source !== null && { cost: shaderCostEstimate(source) }),
  };
}

function backgroundShader({ metadata }: FilterManifest): string | undefined {
  const config: BackgroundSegmentationConfig = asObject(metadata?.backgroundSegmentation);
  // A custom shader can stay in the config while another mode is in use; it is left out then, as
  // it does not run.
  return config.mode === 'custom' ? textIn(customBackdropShader(config)) : undefined;
}

function faceMaskShader({ metadata }: FilterManifest, assets: readonly ProjectAsset[]) {
  const { fragmentShader, fragmentShaderFile } = asObject(metadata?.faceMask);
  return textIn(fragmentShader) ?? findShaderSource(assets, stringOr(fragmentShaderFile));
}

function hairShader({ metadata }: FilterManifest, assets: readonly ProjectAsset[]) {
  const { mode, fragmentShader, fragmentShaderFile } = asObject(metadata?.hair);
  // As with the background, the hair's shader counts only in its own mode. The face mask above has
  // no such condition.
  if (mode !== 'shader') return undefined;
  return textIn(fragmentShader) ?? findShaderSource(assets, stringOr(fragmentShaderFile));
}

/**
 * Text of nothing but whitespace counts as absent, so the callers' ?? moves on to the file. Other
 * text comes back untrimmed.
 */
const textIn = (value: unknown) => (stringOr(value).trim() ? (value as string) : undefined);

const withCost = (source: string | undefined) =>
  source === undefined ? null : { source, cost: shaderCostEstimate(source) };

const howToLighten =
  'These are the real sources of this filter. To make it lighter for the weak GPU of a phone, in order of payoff: (1) remove whole passes with remove_layer and the pass id shown here; (2) cut texture() taps and loop counts (maxLoopBound) in the shaders that stay; (3) move work that need not happen every frame out of the game script’s onUpdate. Keep the handling of mirrorInputX. To change a chain pass, add the new version with add_face_shader, then remove the old one with remove_layer. set_background_shader, set_face_mask_shader and write_game overwrite what is there.';

const nothingToLighten =
  'This filter has no custom code to optimise. If it lags on a phone, the cause is more likely the polygon count of a 3D model, segmentation, or too many layers.';
