import { isObject } from '../../base/json';

export interface FaceAnchorPreset {
  readonly id: string;
  readonly label: string;
  /** What is usually pinned there. */
  readonly hint: string;
  /** The point is the mean of these vertices; without any it has a rule of its own. */
  readonly vertices: readonly number[];
}

const preset = (id: string, label: string, hint: string, ...vertices: number[]) => ({
  id,
  label,
  hint,
  vertices,
});

export const FACE_ANCHOR_PRESETS: readonly FaceAnchorPreset[] = [
  preset('philtrum', 'Upper lip (philtrum)', 'Mustache', 164),
  preset('upperLip', 'Upper lip centre', 'Lip jewellery', 0),
  preset('lowerLip', 'Lower lip centre', 'Lip jewellery', 17),
  preset('mouthCenter', 'Mouth centre', 'Masks over the mouth', 13, 14),
  preset('mouthLeft', 'Mouth corner (left)', '', 61),
  preset('mouthRight', 'Mouth corner (right)', '', 291),
  preset('chin', 'Chin', 'Beard, goatee', 152),
  preset('noseTip', 'Nose tip', 'Clown nose', 1),
  preset('noseBridge', 'Nose bridge', 'Glasses', 168),
  preset('glabella', 'Between the brows', 'Bindi, third eye', 9),
  preset('forehead', 'Forehead', 'Headbands, horns', 10),
  preset('foreheadLeft', 'Forehead (left)', 'Horn', 103),
  preset('foreheadRight', 'Forehead (right)', 'Horn', 332),
  preset('cheekLeft', 'Cheek (left)', '', 50),
  preset('cheekRight', 'Cheek (right)', '', 280),
  preset('eyeLeft', 'Eye (left)', 'Monocle, eye patch', 33, 133, 159, 145),
  preset('eyeRight', 'Eye (right)', 'Monocle, eye patch', 263, 362, 386, 374),
  preset('faceMeshCenter', 'Face centre', 'Full-face masks'),
  preset('headCenter', 'Head centre', 'Same as the canonical origin'),
];

/** Exact, letter case included: the ids stand in manifests that the runtime reads, too. */
export const isAnchorPresetId = (value: unknown): value is string =>
  FACE_ANCHOR_PRESETS.some(({ id }) => id === value);

/** The named face point that a model's `faceAnchor` pins it to. */
export function anchorPresetId(faceAnchor: unknown): string | undefined {
  const id = isObject(faceAnchor) ? faceAnchor.preset : undefined;
  return isAnchorPresetId(id) ? id : undefined;
}
