/*
 * Derives the file names of an export from its id and the source video's name.
 */
import type { ExportOutputs } from './hostRecords';

export type DeliverableNames = Readonly<Record<'filter' | keyof ExportOutputs, string>>;

const defaultVideoName = 'model-video.mp4';

/** The files of an export folder; the host writes them and the export dialog announces them. */
export function deliverableNames(id: string, sourceVideoName?: string): DeliverableNames {
  return {
    filter: `${id}.kelvra`,
    metadata: `${id}_manifest.json`,
    mp4: `${id}_${exportVideoFileName(sourceVideoName)}`,
    webp: `${id}_preview_web.webp`,
    gif: `${id}_preview.gif`,
    png: `${id}_preview.png`,
  };
}

export function exportVideoFileName(sourceVideoName = defaultVideoName): string {
  // The parameter's default covers only `undefined`; an empty name or a trailing slash is caught
  // here.
  const name = sourceVideoName.split(/[/\\]/).at(-1) || defaultVideoName;
  const extension = /\.mp4$/i.exec(name)?.[0] ?? '.mp4';
  // "My clip (2).MP4" becomes "My_clip_2_", then "My_clip_2".
  const stem = name
    .replace(/\.[^.]*$/, '')
    .replace(/[^A-Za-z0-9._-]+/g, '_')
    .replace(/^_+|_+$/g, '');
  // A stem with no permitted character, as in "ü.webm", is empty by now.
  return (stem || 'model-video') + extension;
}
