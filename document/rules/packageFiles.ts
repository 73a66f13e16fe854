import { fileBaseName, withoutAssetsFolder } from '../../base/paths';

/** The package's paths, indexed for the ways in which the engine looks files up. */
export interface PackageFiles {
  readonly paths: ReadonlySet<string>;
  /** The first path of each file name: the one that the engine's scan by name finds. */
  readonly byBaseName: ReadonlyMap<string, string>;
}

export type PathMatch = 'exact' | 'stripped' | 'assets-prefix' | 'basename-scan';

export function indexPackageFiles(packagePaths: Iterable<string>): PackageFiles {
  const paths = new Set(packagePaths);
  const byBaseName = new Map<string, string>();
  for (const path of paths) {
    const name = fileBaseName(path);
    if (!byBaseName.has(name)) byBaseName.set(name, path);
  }
  return { paths, byBaseName };
}

/** How the engine finds a path that the manifest names, if it does. */
export function resolvePackagePath(files: PackageFiles, path: string): PathMatch | undefined {
  return findFile(files, path)?.match;
}

/** The file that the engine loads for a path that the manifest names. */
export function locatePackageFile(files: PackageFiles, path: string): string | undefined {
  return findFile(files, path)?.path;
}

function findFile(
  { paths, byBaseName }: PackageFiles,
  path: string,
): { match: PathMatch; path: string } | undefined {
  if (path === '') return undefined;
  if (paths.has(path)) return { match: 'exact', path };
  const stripped = withoutLeadingSeparators(path);
  if (stripped === '') return undefined;
  if (paths.has(stripped)) return { match: 'stripped', path: stripped };
  const prefixed = `assets/${stripped}`;
  if (paths.has(prefixed)) return { match: 'assets-prefix', path: prefixed };
  const name = fileBaseName(stripped);
  const namesake = name !== '' && name !== stripped ? byBaseName.get(name) : undefined;
  return namesake === undefined ? undefined : { match: 'basename-scan', path: namesake };
}

/** The lookup of beauty textures, which takes paths with or without their "assets/". */
export function packageHasPath({ paths }: PackageFiles, path: string): boolean {
  const inAssets = withoutAssetsFolder(path);
  return paths.has(inAssets) || paths.has(`assets/${inAssets}`) || paths.has(path);
}

/** The lookup of pass shaders, which may also lie in the manifest itself. */
export function resolvePassShaderFile(
  files: PackageFiles,
  inlineShaders: ReadonlySet<string>,
  path: string,
): PathMatch | 'inline' | undefined {
  if (inlineShaders.has(path)) return 'inline';
  const match = resolvePackagePath(files, path);
  if (match && match !== 'basename-scan') return match;
  const name = fileBaseName(path);
  return name !== path && inlineShaders.has(name) ? 'inline' : match;
}

/** The lookup of game scripts, which is content with any path that ends in the script's. */
export function resolveGameScriptPath(
  files: PackageFiles,
  path: string,
): PathMatch | 'suffix' | undefined {
  return findScript(files, path)?.match;
}

/** The script that the engine runs for the path that a game names. */
export function locateGameScript(files: PackageFiles, path: string): string | undefined {
  return findScript(files, path)?.path;
}

function findScript(
  files: PackageFiles,
  path: string,
): { match: PathMatch | 'suffix'; path: string } | undefined {
  const found = findFile(files, path);
  if (found && found.match !== 'basename-scan') return found;
  const tail = withoutLeadingSeparators(path);
  const ending = tail === '' ? undefined : [...files.paths].find((file) => file.endsWith(tail));
  return ending === undefined ? found : { match: 'suffix', path: ending };
}

/** Lower-cased text after the last dot of the file name; empty when it has none. */
export function pathExtension(path: string): string {
  const name = fileBaseName(path);
  const dot = name.lastIndexOf('.');
  return dot < 0 ? '' : name.slice(dot + 1).toLowerCase();
}

function withoutLeadingSeparators(path: string): string {
  return path.replace(/^[/\\]+/, '');
}
