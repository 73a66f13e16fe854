/*
 * Describes the open filter in plain text for the model: its models, other layers, beauty,
 * segmentation, shader passes, game and notes. Each helper returns an empty result when its part
 * has nothing to say, and the summary drops such lines before joining the rest. Everything is read
 * afresh from the project and the notes on each call, so nothing has to be kept in step.
 */
import { asList, asObject, nonEmptyStringOr } from '../../../base/json';
import { isAssetShown } from '../../../document/manifest/assetVisibility';
import type { ProjectRecord } from '../../../document/projectRecord';
import { AppSurfaceStore } from '../../../workbench/appSurface';
import { readAiNotes } from '../aiNotes';
import { assetNameOf } from '../assetNames';
import { skinValues } from '../editing/skinValues';
import { modelTransformOf } from '../modelTransform';
import { openProject } from '../openFilter';
import { isNotedPartThere } from './notedParts';

/** The open filter in a few lines, which go to the model with every request. */
export function currentFilterSummary(): string {
  const project = openProject();
  // On the home screen a project may still be loaded, but it isn't reported as open.
  if (!project || AppSurfaceStore.getState().surface === 'home') return 'No project is open yet.';
  const { name, manifest } = project;
  // asObject and asList let a manifest without metadata or passes go through the same code.
  const { backgroundSegmentation, hair } = asObject(manifest.metadata);
  const passes = asList(manifest.chain?.passes).map(asObject);
  return [
    `Open filter: "${name}" (${nonEmptyStringOr(manifest.type, 'effect')}).`,
    modelsLine(project),
    otherLayersLine(project),
    beautyLine(project),
    segmentationLine('Background', backgroundSegmentation),
    segmentationLine('Hair', hair),
    passes.some(({ shader, shaderFile }) => shader || shaderFile) && 'Has custom shader pass(es).',
    manifest.game && 'This is a GAME project (Lua script runs each frame).',
    ...noteLines(project),
  ]
    .filter(Boolean)
    .join('\n');
}

function modelsLine(project: ProjectRecord): string {
  const { manifest, assets } = project;
  const models = assets.filter(({ type }) => type === 'model');
  if (models.length === 0) return '';
  const items = models.map((model) => {
    // The arrays are put straight into the text, so a position of 0, 1, 0 reads pos[0,1,0].
    const { position, rotation } = modelTransformOf(manifest, model);
    // Hidden models stay in the list, marked, so that the model doesn't take them for missing.
    const hidden = isAssetShown(project, model) ? '' : ' (hidden)';
    return `${assetNameOf(manifest, model)}${hidden} pos[${position}] rot[${rotation}]`;
  });
  return `Models: ${items.join('; ')}`;
}

function otherLayersLine({ manifest, assets }: ProjectRecord): string {
  // Models have their own line, and shaders show up through the line about custom passes.
  const others = assets.filter(({ type }) => type !== 'model' && type !== 'shader');
  if (others.length === 0) return '';
  const items = others.map((asset) => `${asset.type} "${assetNameOf(manifest, asset)}"`);
  return `Other layers: ${items.join(', ')}.`;
}

function beautyLine({ manifest }: ProjectRecord): string {
  // Settings at 0 have no effect to report. The others are printed with two decimals, 0.5 as 0.50.
  const set = Object.entries(skinValues(manifest)).filter(([, value]) => value > 0);
  const items = set.map(([axis, value]) => `${axis} ${value.toFixed(2)}`);
  return items.length > 0 ? `Beauty: ${items.join(', ')}.` : '';
}

function segmentationLine(what: 'Background' | 'Hair', block: unknown): string {
  const { enabled, mode } = asObject(block);
  if (!enabled) return '';
  // Only a custom background gets the explanation; for hair the mode stands alone.
  const behind =
    what === 'Background' && mode === 'custom' ? ' (custom shader behind the person)' : '';
  return `${what} segmentation: ${mode}${behind}.`;
}

function noteLines(project: ProjectRecord): string[] {
  // Notes on parts that are no longer in the project are left out, and without any others the
  // heading goes too.
  const notes = Object.entries(readAiNotes()).filter(([part]) => isNotedPartThere(project, part));
  return notes.length === 0
    ? []
    : ['What each AI-built part does:', ...notes.map(([part, text]) => `  • ${part}: ${text}`)];
}
