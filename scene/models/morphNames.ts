import { type BlendshapeName, blendshapeNames } from '../../scripting/triggers/blendshapeNames';

/** Lets names meet that differ only in case and punctuation. */
export const normaliseMorphName = (name: string) => name.toLowerCase().replace(/[^a-z0-9]/g, '');

const blendshapesByName: ReadonlyMap<string, BlendshapeName> = new Map(
  blendshapeNames.map((name) => [normaliseMorphName(name), name]),
);

/** The face blendshape that a morph target is named after. */
export const matchArkitBlendshape = (morphName: string): BlendshapeName | undefined =>
  blendshapesByName.get(normaliseMorphName(morphName));
