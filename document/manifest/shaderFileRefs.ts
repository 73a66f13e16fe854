/*
 * Walks a JSON value recursively and swaps matching shader references, handing back the very same
 * array or object wherever nothing beneath it changed.
 */
import { isObject } from '../../base/json';

/** Points every "…shaderFile" member that means the file at its new path. */
export function rewriteShaderFileRefs<Value>(
  value: Value,
  meansFile: (reference: string) => boolean,
  newPath: string,
): Value {
  if (Array.isArray(value)) {
    const items = value.map((item) => rewriteShaderFileRefs(item, meansFile, newPath));
    return items.some((item, index) => item !== value[index]) ? (items as Value) : value;
  }
  if (!isObject(value)) return value;
  const members = Object.entries(value).map(([name, member]): [string, unknown] => {
    // Only the end of the name counts, whatever its case, so both shaderFile and
    // fragmentShaderFile are references.
    const isReference = typeof member === 'string' && /shaderFile$/i.test(name);
    if (isReference) return [name, meansFile(member) ? newPath : member];
    return [name, rewriteShaderFileRefs(member, meansFile, newPath)];
  });
  return members.some(([name, member]) => member !== value[name])
    ? (Object.fromEntries(members) as Value)
    : value;
}
