/*
 * Makes the rows of shader passes, split by whether a pass runs after the 3D stage. Each exported
 * function filters the sorted passes, reverses them so that the last to run comes first, and hands
 * `passRow` the matching `PassPlace`. That constant carries all that differs between the two
 * places, while subtitle, kind and issues are worked out from the pass and its inputs.
 */
import { asList, asObject, ownMember, stringOr } from '../../../base/json';
import { fileBaseName } from '../../../base/paths';
import type { ChainPass } from '../../filterManifest';
import { assetFileName } from '../../manifest/assetKeys';
import { isMadeForBackground } from '../../manifest/chainPasses';
import { hairPassId } from '../../manifest/hair';
import { humanizeId } from '../humanizeId';
import {
  error,
  type LayerIssue,
  type LayerKind,
  type LayerStackRow,
  type ReorderRule,
} from '../layerStackRow';
import { passInputSources } from '../passInputSources';
import type { SortedPass } from '../sortPassesByOrder';
import { isHairShaded, type StackParts } from './stackParts';

/** What the two places of a pass, before and after the 3D stage, mean for its row. */
interface PassPlace {
  readonly group: 'over-everything' | 'camera-picture';
  readonly pipelinePhase: 'before3D' | 'after3D';
  readonly reorder: ReorderRule;
  readonly where: string;
  /**
   * The kind used when no input decides it; a colour table or a sequence input takes precedence.
   */
  readonly shaderKind: LayerKind;
}

const after3D: PassPlace = {
  group: 'over-everything',
  pipelinePhase: 'after3D',
  reorder: { kind: 'passOrder', phase: 'post3D' },
  where: 'over everything',
  shaderKind: 'overlay',
};

const before3D: PassPlace = {
  group: 'camera-picture',
  pipelinePhase: 'before3D',
  reorder: { kind: 'passOrder', phase: 'pre3D' },
  where: 'on the camera picture',
  shaderKind: 'colour',
};

export function passRowsAfter3D(parts: StackParts): LayerStackRow[] {
  // Only a literal `true` puts a pass here, and the other function tests for the opposite, so no
  // pass is listed twice. `filter` copies the array, which keeps `reverse` away from the shared
  // `parts.passes`.
  return parts.passes
    .filter(({ pass }) => pass.after3D === true)
    .reverse()
    .map((sorted) => passRow(parts, sorted, after3D));
}

/** Without the passes that the hair and background rows stand for. */
export function passRowsBefore3D(parts: StackParts): LayerStackRow[] {
  // The hair pass is left out only in shader mode, when the hair row links to it. In other modes
  // it is listed like any other pass.
  const hasHairRow = isHairShaded(parts);
  return parts.passes
    .filter(
      ({ pass }) =>
        pass.after3D !== true &&
        !parts.backgroundPassIds.has(pass.id) &&
        !(hasHairRow && pass.id === hairPassId),
    )
    .reverse()
    .map((sorted) => passRow(parts, sorted, before3D));
}

/**
 * `index` is the place in the manifest's list, not in the sorted one, so the path stays right: a
 * pass at place 3 that runs first still gets `/chain/passes/3`. Without an id it is called
 * `pass_3`.
 */
function passRow(parts: StackParts, { pass, index }: SortedPass, place: PassPlace): LayerStackRow {
  const id = stringOr(pass.id) || `pass_${index}`;
  return {
    id: `pass:${id}`,
    group: place.group,
    depth: 0,
    title: stringOr(pass.name) || humanizeId(id),
    ...describePass(parts, pass, place),
    pipelinePhase: place.pipelinePhase,
    source: { kind: 'pass', path: `/chain/passes/${index}`, ref: id },
    reorder: place.reorder,
    enabled: pass.enabled !== false,
    issues: passIssues(parts, pass),
  };
}

function describePass(
  parts: StackParts,
  pass: ChainPass,
  { where, shaderKind }: PassPlace,
): Pick<LayerStackRow, 'subtitle' | 'kind'> {
  // The first input whose asset is a `lut` settles the description, even if a sequence input is
  // present as well.
  for (const key of passInputSources(pass)) {
    if (ownMember(ownMember(parts.manifest.assets, key), 'type') !== 'lut') continue;
    return { subtitle: `Colour · ${assetFileName(parts.manifest, key)}`, kind: 'colour' };
  }
  if (asList(pass.inputs).some((input) => asObject(input).type === 'sequence')) {
    return { subtitle: 'Video overlay · whole frame', kind: 'overlay' };
  }
  const file = fileBaseName(stringOr(pass.shaderFile));
  const place = isMadeForBackground(pass) ? 'behind the person' : where;
  return { subtitle: `${file || 'Shader'} · ${place}`, kind: shaderKind };
}

/**
 * Collects every problem instead of stopping at the first. Asset inputs are looked up in the
 * manifest's assets, while `previous_pass` inputs are looked up among the pass ids, so the two
 * need separate calls.
 */
function passIssues(parts: StackParts, pass: ChainPass): LayerIssue[] {
  const issues: LayerIssue[] = [];
  for (const key of passInputSources(pass)) {
    if (ownMember(parts.manifest.assets, key) === undefined) {
      issues.push(error(`Input references a missing asset: ${key}`));
    }
  }
  for (const id of passInputSources(pass, ['previous_pass'])) {
    if (!parts.passIds.has(id)) issues.push(error(`Input references a missing pass: ${id}`));
  }
  if (!pass.shader && !pass.shaderFile) issues.push(error('No shader source'));
  return issues;
}
