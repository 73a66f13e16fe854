/*
 * Carries out a removal that the user asked for, with its questions and notices. The plan is made
 * first, since it tells whether the row can go and what would go along. A group with texts gets
 * its own question, where declining dissolves the group instead of stopping. Other rows are asked
 * about only if the plan lists something besides them.
 */
import { pluralize } from '../base/pluralize';
import type { FilterManifest } from '../document/filterManifest';
import { removeTextGroup, textLayersInGroup } from '../document/manifest/textLayers';
import { type LayerStackRow, textGroupOf } from '../document/stack/layerStackRow';
import { editManifest } from '../document/store/editManifest';
import { useProjectStore } from '../document/store/projectStore';
import { toast } from '../ui/notices/toast';
import { type LayerRemovalPlan, planLayerRemoval } from './planLayerRemoval';
import { tidy, withoutLayer } from './withoutLayer';

/** Removes the row with all that exists only for it; asks first when that is more than the row. */
export function removeLayerRow(row: LayerStackRow): void {
  const { project } = useProjectStore.getState();
  if (!project) return;
  const plan = planLayerRemoval(row, project.manifest, project.assets);
  if (plan.blocked) {
    toast.info(`“${row.title}” cannot be removed`, plan.blocked);
    return;
  }
  const texts = textsInside(row, project.manifest);
  if (texts > 0 && !window.confirm(groupQuestion(row.title, texts))) {
    ungroupTexts(row, texts);
    return;
  }
  // A group with texts has been confirmed above and must not be asked about twice.
  const mustAsk = texts === 0 && plan.alsoRemoves.length > 0;
  if (mustAsk && !window.confirm(dependantsQuestion(row.title, plan))) return;
  useProjectStore.getState().updateContents(withoutLayer(project, plan));
  toast.success(`Removed “${row.title}”`, 'Undo brings it back.');
}

/**
 * Zero stands both for a row that is no text group and for a group without texts. Neither gets the
 * group's question.
 */
function textsInside(row: LayerStackRow, manifest: FilterManifest): number {
  const group = textGroupOf(row);
  return group === undefined ? 0 : textLayersInGroup(manifest, group).length;
}

/** Takes the grouping away and leaves the texts. */
export function ungroupTexts({ source, title }: LayerStackRow, texts: number, advice = ''): void {
  editManifest((manifest) => tidy(manifest, removeTextGroup(manifest, source.ref ?? '')));
  const stayed =
    texts === 1
      ? 'text layer stayed exactly where it was.'
      : 'text layers stayed exactly where they were.';
  // The advice is added straight after the sentence and so brings its own leading space, which is
  // trimmed when it stands alone.
  toast.success(`Ungrouped “${title}”`, texts > 0 ? `${texts} ${stayed}${advice}` : advice.trim());
}

/**
 * The wording relies on the two buttons of the browser's confirm dialog, where Cancel here still
 * changes the project.
 */
function groupQuestion(title: string, texts: number): string {
  return [
    `Remove “${title}”?`,
    '',
    `OK also removes the ${pluralize(texts, 'text layer')} inside it.`,
    'Cancel keeps the text and removes only the grouping.',
    '',
    'Undo brings it all back either way.',
  ].join('\n');
}

function dependantsQuestion(title: string, { alsoRemoves }: LayerRemovalPlan): string {
  return [
    `Remove “${title}”?`,
    '',
    'This also removes:',
    ...alsoRemoves.map((line) => `  · ${line}`),
    '',
    'Undo brings it all back.',
  ].join('\n');
}
