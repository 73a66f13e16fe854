import type { Reflection } from '../../document/manifest/reflection';

/** The values that the model may set, in the order in which it knows them. */
export function reflectionSummary({
  iblEnabled,
  iblIntensity,
  environment,
  matcapEnabled,
  matcapStrength,
  envReflect,
  liveReflectEnabled,
}: Reflection): Reflection {
  return {
    iblEnabled,
    iblIntensity,
    environment,
    matcapEnabled,
    matcapStrength,
    envReflect,
    liveReflectEnabled,
  };
}
