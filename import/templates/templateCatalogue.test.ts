/*
 * Checks how catalogue entries are derived from manifests, and how the files behind them are read
 * or refused. The listed entries come from the packages in this build; the failures are brought
 * about by altered entries and a faked response.
 */
import { expect, test, vi } from 'vitest';
import type { FilterManifest } from '../../document/filterManifest';
import { bundledFonts } from './bundledFonts';
import { loadTemplateFiles } from './loadTemplateFiles';
import { readBundledBytes } from './readBundledBytes';
import { buildTemplateEntry, listTemplates } from './templateCatalogue';

test('an entry says as much as its manifest does', () => {
  // A description that isn't text becomes empty, and a missing name falls back to the id.
  expect(
    buildTemplateEntry('plain', 'templates/plain', { description: 7 } as unknown as FilterManifest),
  ).toMatchObject({
    name: 'plain',
    description: '',
    contents: { label: 'Empty' },
    category: null,
    categoryColour: 'var(--muted)',
    categoryLabel: 'Empty',
  });
  const contents = listTemplates().map(({ id, contents: { kinds } }) => `${id}: ${kinds}`);
  expect(contents).toEqual(
    expect.arrayContaining([
      'blinkflyer: colour,text,game',
      'cat_ears: beauty,colour,overlay',
      'loki_magic: model,colour',
      'multitrack_audio: colour,audio',
    ]),
  );
});

test('changing a listed manifest leaves the shipped one alone', () => {
  const [entry] = listTemplates();
  // Each listing clones the manifests, so the second one still has the shipped name.
  Object.assign(entry!.manifest, { displayName: 'Mine' });
  expect(listTemplates()[0]!.name).toBe(entry!.name);
});

test('a package that is not in this build is refused', async () => {
  const [entry] = listTemplates();
  await expect(loadTemplateFiles({ ...entry!, path: 'templates/gone' })).rejects.toThrow(
    'no files were bundled for templates/gone',
  );
  await expect(
    loadTemplateFiles({ ...entry!, manifest: undefined as unknown as FilterManifest }),
  ).rejects.toThrow(`${entry!.id} has no manifest in this build`);
});

test('data URLs are read as they are written', async () => {
  expect(await readBundledBytes('data:image/png;base64,AP8=')).toEqual(Uint8Array.of(0, 255));
  // Percent signs stand for bytes, so é comes out as its two UTF-8 bytes.
  expect(await readBundledBytes('data:text/plain,a%20%C3%A9')).toEqual(
    Uint8Array.of(97, 32, 0xc3, 0xa9),
  );
  // The address has no comma and so no data. The message quotes just its first 40 characters:
  // "data:" and 35 more.
  await expect(readBundledBytes(`data:${'x'.repeat(60)}`)).rejects.toThrow(
    `malformed data URL: data:${'x'.repeat(35)}`,
  );
});

test('a shipped file that is missing is named', async () => {
  // Replaces one fetch only; later ones go to the network again.
  vi.spyOn(globalThis, 'fetch').mockResolvedValueOnce(new Response(null, { status: 404 }));
  await expect(readBundledBytes('/fonts/a.ttf')).rejects.toThrow('404 reading /fonts/a.ttf');
});

test('the first built-in font is the default', () => {
  expect(bundledFonts[0]?.label).toBe('Instrument Sans');
});
