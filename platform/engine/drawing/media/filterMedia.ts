import { booleanOr, finiteOr, stringOr } from '../../../../base/json';
import { messageOf } from '../../../../base/messageOf';
import { pageBreaks } from '../../../../base/pageBreaks';
import { picturesReadEverywhere } from '../../../../base/pictureFormat';
import type { ManifestAssetEntry } from '../../../../document/filterManifest';
import {
  findEntryKeyByFileName,
  findReferencedFile,
  isSamePath,
  resolveAssetKey,
} from '../../../../document/manifest/projectFiles';
import { fileExtension } from '../../../../document/package/assetKind';
import { sumOfFile } from '../../../../document/package/zip/fileSum';
import type { PackageContents } from '../../../../document/packageContents';
import type { KeptParts } from '../keptParts';
import {
  type AlphaForm,
  loadColourTable,
  loadPicture,
  loadSequence,
  type MediaTexture,
} from './textures';

/** A picture or clip of the filter with what its asset entry says of it. */
export interface FilterMediaItem extends MediaTexture {
  readonly fps: number;
  readonly loops: boolean;
}

const defaultFps = 24;

/** Keeps a part from being drawn here, but the filter is not to blame. */
export class BlamelessGap extends Error {}

/** The files of the open package, decoded when a layer first asks for them. */
export class FilterFiles {
  private readonly paths: readonly { readonly path: string }[];

  constructor(
    private readonly gl: WebGL2RenderingContext,
    private readonly parts: KeptParts,
    readonly contents: PackageContents,
  ) {
    this.paths = [...contents.assets.keys()].map((path) => ({ path }));
  }

  /** The asset entry that a key or a path means. */
  entry(reference: string): ManifestAssetEntry {
    const { manifest } = this.contents;
    const key = resolveAssetKey(manifest, reference);
    const entry = key === undefined ? undefined : manifest.assets?.[key];
    if (reference === '') throw new BlamelessGap('no file is chosen');
    if (!entry) throw new Error(`there is no asset "${reference}"`);
    return entry;
  }

  bytes(path: string): Uint8Array {
    const file = findReferencedFile(this.paths, path);
    const bytes = file && this.contents.assets.get(file.path);
    if (!bytes) throw new Error(`the file "${path}" is missing`);
    return bytes;
  }

  text(path: string): string {
    return new TextDecoder().decode(this.bytes(path));
  }

  /** A thing made from a file; the same bytes are never read twice. */
  async part<Value>(
    kind: string,
    bytes: Uint8Array | readonly Uint8Array[],
    make: () => Value | Promise<Value>,
    dispose: (value: Value) => void,
  ): Promise<Value> {
    const files = bytes instanceof Uint8Array ? [bytes] : bytes;
    const pageBreak = pageBreaks();
    const sums: string[] = [];
    for (const file of files) sums.push(`${file.length}-${await sumOfFile(file, pageBreak)}`);
    return this.parts.get(`${kind} ${sums.join()}`, make, dispose);
  }

  async media(reference: string, alpha: AlphaForm): Promise<FilterMediaItem> {
    const entry = this.entry(reference);
    const texture = await this.texture(entry, alpha);
    return {
      ...texture,
      fps: Math.max(0.01, finiteOr(entry.fps, defaultFps)),
      loops: booleanOr(entry.loop, true),
    };
  }

  /** What a mask names by its file: a clip's folder may be called like another file's key. */
  artwork(file: string, alpha: AlphaForm): Promise<FilterMediaItem> {
    return this.media(findEntryKeyByFileName(this.contents.manifest.assets, file) ?? file, alpha);
  }

  private texture(entry: ManifestAssetEntry, alpha: AlphaForm): Promise<MediaTexture> {
    const { gl } = this;
    if (entry.type !== 'sequence') return this.file(stringOr(entry.file), alpha);
    const frames = this.sequenceFrames(entry);
    const load = () => loadSequence(gl, frames, alpha);
    return this.part(`sequence ${alpha}`, frames, load, this.release);
  }

  /** A picture or a colour table, by its path in the package. */
  file(path: string, alpha: AlphaForm): Promise<MediaTexture> {
    const { gl, release } = this;
    const bytes = this.bytes(path);
    if (path.toLowerCase().endsWith('.cube')) {
      const load = () => loadColourTable(gl, new TextDecoder().decode(bytes));
      return this.part('colour table', bytes, load, release);
    }
    const load = () =>
      loadPicture(gl, bytes, alpha).catch((error) => {
        throw picturesReadEverywhere.has(fileExtension(path))
          ? error
          : new BlamelessGap(messageOf(error));
      });
    return this.part(`picture ${alpha}`, bytes, load, release);
  }

  private readonly release = ({ texture }: MediaTexture) => this.gl.deleteTexture(texture);

  private sequenceFrames({ folder, file, frameCount }: ManifestAssetEntry): Uint8Array[] {
    const place = stringOr(folder) || stringOr(file);
    // The author may have a clip stop early.
    const count = Math.max(0, finiteOr(frameCount, 0)) || undefined;
    return [...this.contents.assets]
      .filter(([path]) => isSamePath(path.slice(0, path.lastIndexOf('/') + 1), place))
      .sort(([a], [b]) => (a < b ? -1 : 1))
      .slice(0, count)
      .map(([, bytes]) => bytes);
  }
}

/** Which frame of a clip shows after so many seconds. */
export function frameAt({ frameCount, fps, loops }: FilterMediaItem, seconds: number): number {
  const frame = Math.max(0, Math.floor(seconds * fps));
  if (frameCount <= 1) return 0;
  return loops ? frame % frameCount : Math.min(frame, frameCount - 1);
}
