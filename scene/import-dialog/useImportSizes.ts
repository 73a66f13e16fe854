import { useEffect, useState } from 'react';
import { keepWholeModel, type ModelImportOptions } from '../../import/assets/modelImportRequests';
import { rewriteModel } from '../../import/assets/rewriteModel';
import { nextPaint } from '../../ui/nextPaint';

/** In bytes; null when it can't be measured, undefined while that has yet to be tried. */
export type ImportSize = number | null | undefined;

export type MeasuredOptions = Omit<ModelImportOptions, 'recenterOrigin'>;

const keyOf = (options: MeasuredOptions) =>
  [options.includeAnimation, options.includeBlendshapes, options.convertVrmNames].join();

interface Measured {
  readonly data: Uint8Array | undefined;
  readonly sizes: ReadonlyMap<string, number | null>;
}

/**
 * What the model would weigh with each set of options, found by really rewriting it. That takes a
 * while for a large file, so it is done once for each, and never before the page has been drawn.
 */
export function useImportSizes(
  data: Uint8Array | undefined,
  wanted: readonly MeasuredOptions[],
): (options: MeasuredOptions) => ImportSize {
  const [measured, setMeasured] = useState<Measured>({ data, sizes: new Map() });
  const sizes = measured.data === data ? measured.sizes : undefined;
  const missing = data && wanted.find((options) => !sizes?.has(keyOf(options)));
  const missingKey = missing && keyOf(missing);

  // biome-ignore lint/correctness/useExhaustiveDependencies: the key stands for the options
  useEffect(() => {
    if (!data || !missing || missingKey === undefined) return;
    let isWanted = true;
    nextPaint().then(() => {
      if (!isWanted) return;
      const size = measure(data, missing);
      setMeasured((before) => ({
        data,
        sizes: new Map(before.data === data ? before.sizes : []).set(missingKey, size),
      }));
    });
    return () => {
      isWanted = false;
    };
  }, [data, missingKey]);

  return (options) => (data ? sizes?.get(keyOf(options)) : null);
}

function measure(data: Uint8Array, options: MeasuredOptions): number | null {
  try {
    return rewriteModel(data, { ...keepWholeModel, ...options }).byteLength;
  } catch {
    return null;
  }
}
