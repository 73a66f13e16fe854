/*
 * Turns the manifests bundled with the program into the entries of the template list. Templates
 * and fixtures go through the same steps: the folder gives id and path, a clone of the manifest
 * gives the texts and the layer stack, and the stack gives the contents and category. The source
 * and preview are added last, and the joined list is sorted by name.
 */
import { isObject, nonEmptyStringOr, stringOr } from '../../base/json';
import type { FilterManifest } from '../../document/filterManifest';
import { layerKindColors } from '../../document/stack/layerKindColors';
import { buildLayerStack } from '../../document/stack/layerStack';
import {
  type ContentKind,
  type ProjectContents,
  projectContents,
} from '../../document/stack/projectContents';

/** One filter that ships with the program. */
export interface TemplateEntry {
  /** Name of the package's folder. */
  readonly id: string;
  readonly name: string;
  readonly description: string;
  /**
   * Without a slash in front, such as templates/cat_ears; the file loader adds one to find the
   * package's files.
   */
  readonly path: string;
  /** A fixture is a real filter too, but written to try out the engine. */
  readonly source: 'template' | 'fixture';
  /** Address of a preview picture. */
  readonly thumbnail: string | null;
  readonly contents: ProjectContents;
  /**
   * The first kind among the contents, or null when there are none.
   */
  readonly category: ContentKind | null;
  readonly categoryColour: string;
  readonly categoryLabel: string;
  readonly manifest: FilterManifest;
}

export const templateManifests = import.meta.glob<unknown>('/templates/*/manifest.json', {
  eager: true,
  import: 'default',
});
export const fixtureManifests = import.meta.glob<unknown>('/scripts/fixtures/*/manifest.json', {
  eager: true,
  import: 'default',
});
export const templatePreviews = import.meta.glob<string>('/templates/*/preview.{png,jpg,webp}', {
  eager: true,
  import: 'default',
  query: '?url',
});

/** All templates and fixtures by name, each with a manifest of its own. */
export function listTemplates(): TemplateEntry[] {
  return sortTemplatesByName([
    ...listPackages(templateManifests, 'template'),
    ...listPackages(fixtureManifests, 'fixture'),
  ]);
}

function listPackages(
  manifests: Readonly<Record<string, unknown>>,
  source: TemplateEntry['source'],
): TemplateEntry[] {
  return Object.entries(manifests).flatMap(([key, manifest]) => {
    const folder = key.slice(0, key.lastIndexOf('/'));
    const id = folder.slice(folder.lastIndexOf('/') + 1);
    // Folders that start with an underscore, and manifests that aren't objects, are left out
    // without an error.
    if (id.startsWith('_') || !isObject(manifest)) return [];
    const ownManifest = structuredClone(manifest) as FilterManifest;
    const entry = buildTemplateEntry(id, folder.slice(1), ownManifest);
    // These two replace the defaults of buildTemplateEntry, which knows neither the source nor the
    // folder's pictures.
    return [{ ...entry, source, thumbnail: previewIn(folder) }];
  });
}

function previewIn(folder: string): string | null {
  // If a folder has several previews, png wins over jpg and jpg over webp.
  const paths = ['png', 'jpg', 'webp'].map((extension) => `${folder}/preview.${extension}`);
  const found = paths.find((path) => path in templatePreviews);
  return found ? (templatePreviews[found] ?? null) : null;
}

export function buildTemplateEntry(
  id: string,
  path: string,
  manifest: FilterManifest,
): TemplateEntry {
  const contents = projectContents(buildLayerStack(manifest));
  const category = contents.kinds[0] ?? null;
  return {
    id,
    name: nonEmptyStringOr(manifest.displayName, nonEmptyStringOr(manifest.name, id)),
    description: stringOr(manifest.description),
    path,
    source: 'fixture',
    thumbnail: null,
    contents,
    category,
    categoryColour: category ? layerKindColors[category] : 'var(--muted)',
    categoryLabel: contents.words[0] ?? 'Empty',
    manifest,
  };
}

export function sortTemplatesByName(entries: readonly TemplateEntry[]): TemplateEntry[] {
  // Gives a new array and leaves the one passed in as it was.
  return entries.toSorted((a, b) => a.name.localeCompare(b.name));
}
