/*
 * Pins down how metadata gets its defaults, is checked, and is written to file and file names.
 * Most cases start from the defaults of a small project and change a few values, so the defaults
 * themselves must stay valid for the validation cases to mean anything.
 */
import { expect, test } from 'vitest';
import type { ProjectRecord } from '../../../document/projectRecord';
import {
  exportFileNames,
  exportMetadataDefaults,
  exportMetadataJson,
  exportSlug,
  validateExportMetadata,
} from './exportMetadata';
import { rescalePosterTime } from './useExportForm';

function project(manifest: ProjectRecord['manifest']): ProjectRecord {
  // Built in UTC, so the expected ISO string holds in any time zone.
  const created = Date.UTC(2026, 0, 2);
  return { version: '1.0', id: 'x', name: 'Party Hat', created, modified: 0, assets: [], manifest };
}

test('the form starts from the distribution record, the manifest and the project, in this order', () => {
  expect(exportMetadataDefaults(project({ name: 'My Filter!', type: 'game' }))).toEqual({
    displayName: 'Party Hat',
    filterType: 'game',
    description: '',
    id: 'my_filter',
    version: '1.0.0',
    tags: ['game'],
    author: 'Kelvra Team',
    minSDKVersion: '3.0.0',
    created: '2026-01-02T00:00:00.000Z',
  });
  // An empty description counts as the author's choice and wins over the manifest's "x". An empty
  // author falls back to "Ada", empty tags to the default type, and an ID without letters or
  // digits to a fixed name.
  const studioDistribution = { id: '!!', description: '', tags: [], version: '2.1.0', author: '' };
  const stored = exportMetadataDefaults(
    project({ description: 'x', author: 'Ada', metadata: { studioDistribution } }),
  );
  expect(stored).toMatchObject({
    id: 'untitled_filter',
    description: '',
    tags: ['effect'],
    version: '2.1.0',
    author: 'Ada',
  });
});

test.each([
  [{ id: '!?' }, 'ID must contain at least one letter or number.'],
  [{ id: '-x' }, 'ID must start with a letter or number.'],
  [{ version: '2.0' }, 'Version must use semantic versioning, for example 2.0.0.'],
  [{ version: '2.0.0-beta.1', minSDKVersion: '2.0.0+build5' }, undefined],
  [{ created: 'soon' }, 'Created must be a valid ISO date.'],
])('%o: %s', (changes, problem) => {
  // One change at a time on valid defaults, so the first message must come from it; undefined
  // means no problem was found.
  const metadata = { ...exportMetadataDefaults(project({})), ...changes };
  expect(validateExportMetadata(metadata)[0]).toBe(problem);
});

test('the metadata file holds trimmed values under a slug', () => {
  const metadata = exportMetadataDefaults(project({ name: 'a' }));
  const text = exportMetadataJson({
    ...metadata,
    id: ' A  b.',
    tags: ['a ', '', 'b'],
    author: ' x ',
  });
  // Compared as text, because parsing would lose the indentation and the key's depth.
  expect(text).toContain('\n    "id": "a_b",\n');
  expect(JSON.parse(text)).toMatchObject({ tags: ['a', 'b'], author: 'x' });
  expect(exportSlug(' -- ')).toBe('--');
  // Directories and extension of a Windows path are dropped before the clip's name is slugged.
  expect(exportFileNames('My Hat', 'C:\\clips\\my clip.mov')).toMatchObject({
    folder: 'my_hat',
    package: 'my_hat.kelvra',
    mp4: 'my_hat_my_clip.mp4',
  });
});

test('the poster keeps its place in a preview of another length', () => {
  // 3 of 6 seconds becomes 5 of 10. 5.5 of 6 would be about 3.67 of 4, and is held at 3.5, half a
  // second before the end.
  expect([rescalePosterTime(3, 6, 10), rescalePosterTime(5.5, 6, 4)]).toEqual([5, 3.5]);
});
