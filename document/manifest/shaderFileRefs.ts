import { isObject } from '../../base/json';

export function normaliseFilePath(path: string): string {
  return path.replaceAll('\\', '/').replace(/^\.\//, '');
}

export interface ShaderFileMove {
  readonly oldPath: string;
  readonly oldName: string;
  readonly newPath: string;
  /** Paths of the project's other files: a reference that names one of them stays. */
  readonly otherPaths: ReadonlySet<string>;
}

/** Points every "…shaderFile" member that meant the old file at the new path. */
export function rewriteShaderFileRefs<Value>(value: Value, move: ShaderFileMove): Value {
  if (Array.isArray(value)) {
    const items = value.map((item) => rewriteShaderFileRefs(item, move));
    return items.some((item, index) => item !== value[index]) ? (items as Value) : value;
  }
  if (!isObject(value)) return value;
  const members = Object.entries(value).map(([name, member]): [string, unknown] => {
    const isReference = typeof member === 'string' && /shaderFile$/i.test(name);
    if (isReference) return [name, meansOldFile(member, move) ? move.newPath : member];
    return [name, rewriteShaderFileRefs(member, move)];
  });
  return members.some(([name, member]) => member !== value[name])
    ? (Object.fromEntries(members) as Value)
    : value;
}

function meansOldFile(reference: string, { oldPath, oldName, otherPaths }: ShaderFileMove) {
  const path = normaliseFilePath(reference);
  if (path === oldPath) return true;
  return !otherPaths.has(path) && path.split('/').at(-1) === oldName;
}
