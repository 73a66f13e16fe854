/*
 * Offers the built-in environments together with the imported ones, and imports new ones from a
 * file. A choice leaves through onChange as a name plus its pair of files, so the owner can store
 * both in one edit. Imported environments are remembered by name in the component's state only:
 * after a remount the list starts again from the one in use. An import adds its result to that
 * list first and then reports it as the new choice.
 */
import { useEffect, useState } from 'react';
import { messageOf } from '../../base/messageOf';
import { findReferencedFile } from '../../document/manifest/projectFiles';
import { reflectionEnvironments } from '../../document/manifest/reflection';
import type { ProjectAsset } from '../../document/projectRecord';
import { InspectorButton } from '../fields/InspectorButton';
import { SelectRow } from '../fields/SelectRow';
import { FieldRow } from '../pieces/FieldRow';
import {
  canImportEnvironment,
  type EnvironmentFiles,
  importEnvironment,
} from './importEnvironment';

interface EnvironmentPickerProps {
  readonly environment: string;
  readonly diffuseFile?: string;
  readonly specularFile?: string;
  readonly assets: readonly ProjectAsset[];
  /** Built-in environments have no files. */
  readonly onChange: (environment: string, files?: EnvironmentFiles) => void;
}

/**
 * Keyed by the entries of reflectionEnvironments, so one that is added there needs a label here
 * before the code compiles.
 */
const ENVIRONMENT_LABELS: Readonly<Record<(typeof reflectionEnvironments)[number], string>> = {
  studiohdr: 'Studio HDR (recommended)',
  studio: 'Studio (legacy)',
  neutral: 'Neutral',
  daylight: 'Daylight',
  viewport: 'Viewport (preview lights)',
};

const builtInOptions = reflectionEnvironments.map((value) => ({
  value: value as string,
  label: ENVIRONMENT_LABELS[value],
}));

/** The picture of a room that 3D objects mirror. */
export function EnvironmentPicker(props: EnvironmentPickerProps) {
  const { environment, diffuseFile, specularFile, assets, onChange } = props;
  // Maps a name to its files, or to undefined where the pair is not known.
  const [imported, setImported] = useState<ReadonlyMap<string, EnvironmentFiles | undefined>>(
    new Map(),
  );
  // Goes from choosing to baking when importEnvironment calls back, and to idle at the end; the
  // button shows as working in both middle steps.
  const [step, setStep] = useState<'idle' | 'choosing' | 'baking'>('idle');
  const [error, setError] = useState('');
  // Starts as true, so the button is enabled until the answer of canImportEnvironment arrives.
  const [canImport, setCanImport] = useState(true);
  useEffect(() => {
    canImportEnvironment().then(setCanImport);
  }, []);

  // The current one is remembered, so that it can be had back after a look at another.
  const isBuiltIn = builtInOptions.some(({ value }) => value === environment);
  // This sets state while rendering. The has check is what ends it: the render that follows finds
  // the name in the map and does not set it again.
  if (!isBuiltIn && !imported.has(environment)) {
    // Both files or none: if only the diffuse file is given, the name is remembered without files,
    // and choosing it again reports none.
    const files =
      diffuseFile && specularFile ? { diffuse: diffuseFile, specular: specularFile } : undefined;
    setImported(new Map(imported).set(environment, files));
  }

  // An undone import has taken its files along.
  const isThere = (file: string) => findReferencedFile(assets, file) !== undefined;
  // This hides entries and does not delete them, so an import whose files come back is offered
  // again. The current name stays whatever its files do, because the select needs an option for
  // its value; an entry without files has nothing to look up and stays as well.
  const offered = [...imported].filter(
    ([name, files]) =>
      name === environment || !files || (isThere(files.diffuse) && isThere(files.specular)),
  );

  const runImport = async () => {
    setError('');
    setStep('choosing');
    try {
      const added = await importEnvironment(() => setStep('baking'));
      // Without a result there is nothing to remember or report, and the finally block still
      // returns the step to idle.
      if (!added) return;
      // The updater form matters after the await: the map this function closed over dates from the
      // render in which the button was pressed.
      setImported((known) => new Map(known).set(added.name, added.files));
      onChange(added.name, added.files);
    } catch (failure) {
      setError(messageOf(failure));
    } finally {
      setStep('idle');
    }
  };

  return (
    <>
      <SelectRow
        label="Environment"
        name="Reflection environment"
        hint="The baked lighting environment the whole filter reflects. Studio HDR is the sharp studio softbox that makes metal and glass read correctly. One env per filter."
        value={environment}
        options={[
          ...builtInOptions,
          ...offered.map(([name]) => ({ value: name, label: `${name} (imported)` })),
        ]}
        onChange={(name) => onChange(name, imported.get(name))}
      />
      <FieldRow
        label="Custom HDR"
        error={error}
        hint="Import a Radiance .hdr equirectangular environment. The native engine bakes portable cubemaps into the project and reflects them live."
      >
        <InspectorButton
          working={step !== 'idle'}
          disabled={!canImport}
          disabledReason={canImport ? undefined : 'The engine on this computer can’t import one.'}
          onClick={runImport}
        >
          {step === 'baking' ? 'Baking…' : 'Import HDR…'}
        </InspectorButton>
      </FieldRow>
    </>
  );
}
