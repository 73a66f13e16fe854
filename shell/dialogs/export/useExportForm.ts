/*
 * Keeps what the author enters for an export and turns it into the request that the export takes.
 * The fields hold the text as typed; the id becomes a slug and the type is resolved only when the
 * request is made. A chosen type first affects just a copy of the project, and reaches the stored
 * project when `keepChosenType` is called.
 */
import { useMemo, useState } from 'react';
import type { ExportOutputs } from '../../../bridge/hostRecords';
import { withManifestType } from '../../../document/manifest/gameType';
import { resolvePackageType } from '../../../document/package/packageType';
import type { ProjectRecord } from '../../../document/projectRecord';
import { useProjectStore } from '../../../document/store/projectStore';
import {
  defaultExportOutputs,
  type ExportMetadata,
  exportMetadataDefaults,
  exportSlug,
  validateExportMetadata,
} from './exportMetadata';
import type { ExportRequest } from './exportRequest';
import { useExportPreviewSource } from './previewSource';

const pictureOutputs: ExportOutputs = {
  ...defaultExportOutputs,
  mp4: false,
  webp: false,
  gif: false,
};

/** Keeps the poster's frame at the same share of a preview of another length. */
export function rescalePosterTime(time: number, length: number, newLength: number): number {
  // Moving from 6 to 10 seconds takes a poster at 3 to 5. The result keeps half a second from both
  // ends: 0.5 of 6 seconds would become 0.25 in a 3 second preview and is raised to 0.5. The
  // divisor is at least 1, so a length of 0 can't divide by zero.
  const scaled = (time * newLength) / Math.max(length, 1);
  return Math.min(Math.max(scaled, 0.5), newLength - 0.5);
}

/** What the author enters in the export dialog. It lasts while the dialog is open on one project. */
export function useExportForm(project: ProjectRecord) {
  const source = useExportPreviewSource();
  // Computed once, on the first render. Later changes to the project don't overwrite what was
  // typed, and another project needs a newly mounted form.
  const [metadata, setMetadata] = useState(() => exportMetadataDefaults(project));
  const [previewLength, setPreviewLength] = useState(6);
  const [posterTime, setPosterTime] = useState(3);
  const [quality, setQuality] = useState<ExportRequest['previewQuality']>('high');
  const [folder, setFolder] = useState<string | null>(null);
  const [overwrite, setOverwrite] = useState(false);
  // Undefined until the author picks a type, which keeps "not chosen" apart from choosing the type
  // the project already has.
  const [chosenType, setChosenType] = useState<string>();

  const shipped = useMemo(() => {
    if (!chosenType) return project;
    return { ...project, manifest: withManifestType(project.manifest, chosenType) };
  }, [project, chosenType]);

  const defaultOutputs = source.isPicture ? pictureOutputs : defaultExportOutputs;
  // The choice is stored with the sort of source it was made for. If GIF is turned off for a video
  // and the source then becomes a picture, the picture defaults apply; going back to a video finds
  // GIF still off, unless the outputs were changed in between.
  const [chosen, setChosen] = useState({ outputs: defaultOutputs, isPicture: source.isPicture });
  const outputs = chosen.isPicture === source.isPicture ? chosen.outputs : defaultOutputs;

  return {
    source,
    metadata,
    outputs,
    previewLength,
    posterTime,
    quality,
    folder,
    overwrite,
    chosenType,
    /** The project as it leaves, of the type that is chosen here. */
    shipped,
    packageType: resolvePackageType(project.manifest, chosenType),
    problem: validateExportMetadata(metadata)[0],

    changeMetadata: (changes: Partial<ExportMetadata>) =>
      setMetadata((now) => ({ ...now, ...changes })),
    changeOutputs: (changes: Partial<ExportOutputs>) =>
      setChosen({ outputs: { ...outputs, ...changes }, isPicture: source.isPicture }),
    choosePreviewLength: (length: number) => {
      // `previewLength` is still the old length here, which the rescaling needs beside the new
      // one.
      setPosterTime(rescalePosterTime(posterTime, previewLength, length));
      setPreviewLength(length);
    },
    setPosterTime,
    setQuality,
    setFolder,
    setOverwrite,
    // Sets the type in two places: `chosenType` decides the shipped manifest and the package type,
    // while the metadata is what the validation reads.
    chooseType: (filterType: string) => {
      setChosenType(filterType);
      setMetadata((now) => ({ ...now, filterType }));
    },
  };
}

export type ExportForm = ReturnType<typeof useExportForm>;

/**
 * Does not validate; a caller has to look at the form's `problem` first.
 */
export function exportRequest(
  form: ExportForm,
  parentDirectory: string,
  onProgress: ExportRequest['onProgress'],
): ExportRequest {
  const { metadata, packageType } = form;
  return {
    metadata: { ...metadata, id: exportSlug(metadata.id), filterType: packageType },
    outputs: form.outputs,
    durationSeconds: form.previewLength,
    posterTimeSeconds: form.posterTime,
    previewQuality: form.quality,
    parentDirectory,
    overwrite: form.overwrite,
    sourceVideoName: form.source.videoFileName,
    onProgress,
  };
}

/** The type is the project's too, once the author ships it. */
export function keepChosenType({ chosenType }: ExportForm): void {
  if (chosenType) useProjectStore.getState().setManifestType(chosenType);
}
