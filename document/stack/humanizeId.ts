/** A title made from an id: "face_maskLayer-2" reads "Face mask Layer 2". */
export function humanizeId(id: string): string {
  const words = id.replace(/[\s_-]+|(?<=[a-z0-9])(?=[A-Z])/g, ' ').trim();
  return words === '' ? id : words.charAt(0).toUpperCase() + words.slice(1);
}
