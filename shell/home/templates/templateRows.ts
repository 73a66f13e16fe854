/*
 * Works out what the template gallery shows from the catalogue's entries: which are hand-authored,
 * which categories occur, what matches a search and what to say when there is nothing
 * hand-authored. The functions are pure and leave the entries unchanged.
 */
import type { ContentKind } from '../../../document/stack/projectContents';
import type { TemplateEntry } from '../../../import/templates/templateCatalogue';

export const templatesLead = 'Everything here opens as editable layers. Nothing is locked.';

export const isHandAuthored = ({ source }: TemplateEntry): boolean => source === 'template';

export interface TemplateCategory {
  readonly id: ContentKind;
  readonly label: string;
  readonly colour: string;
  readonly count: number;
}

/** The categories in use, in the templates' order. */
export function templateCategoryChips(entries: readonly TemplateEntry[]): TemplateCategory[] {
  const chips = new Map<ContentKind, TemplateCategory>();
  for (const { category: id, categoryLabel: label, categoryColour: colour } of entries) {
    // Setting a key again keeps its first place in the map, so `face`, `colour`, `face` gives
    // `face` 2, then `colour` 1. Entries without a category get no chip.
    if (id) chips.set(id, { id, label, colour, count: (chips.get(id)?.count ?? 0) + 1 });
  }
  return [...chips.values()];
}

export function templateMatchesQuery(entry: TemplateEntry, query: string): boolean {
  // A query of spaces trims to nothing, which is found in any text, so it matches every entry.
  const wanted = query.trim().toLowerCase();
  return [entry.name, entry.description, entry.contents.label, entry.id].some((text) =>
    text.toLowerCase().includes(wanted),
  );
}

/** Says why the gallery has no templates to show. */
export function templatesEmptyNote(count: number, handAuthoredCount: number): string {
  if (handAuthoredCount > 0) return '';
  if (count === 0) {
    return 'No templates yet. Add a package directory under templates/ and it appears here — see templates/README.md for the contract.';
  }
  return `No hand-authored templates yet. These ${count} are the engine fixture packages committed to this repository — real, openable, and written to exercise the SDK rather than to start a filter.`;
}
