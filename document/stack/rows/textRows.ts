/*
 * Arranges text layers into group rows and loose rows, the last drawn first. `textRows` makes the
 * text rows before the group rows, because a group's count, linked paths and enabled state come
 * from its finished members. It also holds the two holder helpers that the 3D model layer shares,
 * so a change to them affects both kinds of holder.
 */
import { asObject, stringOr } from '../../../base/json';
import { pluralize } from '../../../base/pluralize';
import { joinPointer } from '../../manifest/pointer';
import { parseParamBinding } from '../../manifest/textLayers';
import { humanizeId } from '../humanizeId';
import {
  error,
  fixed,
  type LayerIssue,
  type LayerStackRow,
  noIssues,
  type ReorderRule,
  warning,
} from '../layerStackRow';
import { type IndexedLayer, layerId, type StackParts } from './stackParts';

const groupOrder = fixed('Text draws last, after the game sprites and every shader.');
const textOrder: ReorderRule = { kind: 'textOrder' };

/** The text groups with their texts, then the texts outside any group; the last drawn first. */
export function textRows(parts: StackParts): LayerStackRow[] {
  const groups = asObject(parts.metadata.studioGroups);
  // Every group starts with an empty list, so a text group without members still gets a row.
  const members = new Map<string, LayerStackRow[]>(Object.keys(groups).map((key) => [key, []]));
  const ungrouped: LayerStackRow[] = [];
  // `toReversed` copies, which leaves the shared `parts.texts` in manifest order. Reversing before
  // grouping puts the last drawn first inside each group as well.
  for (const text of parts.texts.toReversed()) {
    const key = stringOr(text.layer.studioParent);
    // An empty parent, or one that names no group, gives undefined, and the text is listed as
    // ungrouped.
    const group = key === '' ? undefined : members.get(key);
    if (group) group.push(textRow(parts, text, `group:${key}`));
    else ungrouped.push(textRow(parts, text));
  }
  // Each group row is followed directly by its members. Groups come in the key order of
  // `studioGroups`, and the ungrouped texts are added after them all.
  const grouped = [...members]
    .filter(([key]) => asObject(groups[key]).kind === 'text')
    .map(([key, rows]) => [groupRow(key, asObject(groups[key]).name, rows), ...rows]);
  return ([] as LayerStackRow[]).concat(...grouped, ungrouped);
}

/**
 * A name that is empty or only spaces falls back to the readable form of the key.
 */
function groupRow(key: string, name: unknown, members: readonly LayerStackRow[]): LayerStackRow {
  const count = members.length;
  return {
    id: `group:${key}`,
    group: 'over-everything',
    depth: 0,
    title: stringOr(name).trim() || humanizeId(key),
    subtitle: holderSubtitle(count, 'text object'),
    kind: 'text',
    source: {
      kind: 'block',
      path: joinPointer('/metadata/studioGroups', key),
      ref: key,
      also: members.map(({ source }) => source.path),
    },
    reorder: groupOrder,
    enabled: isHolderEnabled(members),
    issues: noIssues,
    childCount: count,
  };
}

/**
 * The depth follows from the parent: 1 inside a group, 0 outside. Words that parse as a parameter
 * binding change the subtitle and are checked against the declared parameters; plain words raise
 * no issue.
 */
function textRow(parts: StackParts, text: IndexedLayer, parentId?: string): LayerStackRow {
  const { layer, index } = text;
  const id = layerId(text);
  const words = stringOr(layer.text);
  const parameter = parseParamBinding(words);
  return {
    id: `layer:${id}`,
    group: 'over-everything',
    parentId,
    depth: parentId === undefined ? 0 : 1,
    title: humanizeId(id),
    subtitle: textSubtitle(words, parameter),
    kind: 'text',
    source: { kind: 'layer', path: `/layers/${index}`, ref: id },
    reorder: textOrder,
    enabled: layer.enabled !== false,
    issues: parameter === undefined ? noIssues : bindingIssues(parts, parameter),
  };
}

function textSubtitle(words: string, parameter: string | undefined): string {
  if (parameter !== undefined) return `Text · ${parameter} · set by the script`;
  return words === '' ? 'Text · no words yet' : `Text · “${words}”`;
}

/**
 * An undeclared parameter is only a warning in a game, where the script can set it, but an error
 * in any other filter.
 */
function bindingIssues(parts: StackParts, parameter: string): readonly LayerIssue[] {
  if (parts.parameterNames.has(parameter)) return noIssues;
  return [
    parts.isGame
      ? warning(
          `Set by the script. Declare a parameter named ${parameter} if your app should set it too.`,
        )
      : error(`No parameter named ${parameter}`),
  ];
}

/** "2 text objects" for a holder of two. */
export function holderSubtitle(count: number, noun: string): string {
  if (count === 0) return 'Nothing in this layer yet';
  return pluralize(count, noun);
}

/**
 * An empty holder counts as enabled, which needs its own test because `some` is false for an empty
 * list. Otherwise one enabled member is enough.
 */
export function isHolderEnabled(members: readonly LayerStackRow[]): boolean {
  return members.length === 0 || members.some(({ enabled }) => enabled);
}
