import { fileExtension } from '../../document/package/assetKind';

/** What the classic drop zone takes, by media type. */
const accepted: Readonly<Record<string, string>> = {
  'model/gltf-binary': 'glb',
  'model/gltf+json': 'gltf',
  'model/vnd.fbx': 'fbx',
  'image/png': 'png',
  'image/jpeg': 'jpg jpeg',
  'image/webp': 'webp',
  'image/gif': 'gif',
  'video/mp4': 'mp4',
  'video/webm': 'webm',
  'video/quicktime': 'mov',
  'video/x-msvideo': 'avi',
  'application/octet-stream': 'cube lua wav mp3 flac',
  'font/ttf': 'ttf',
  'font/otf': 'otf',
  'font/woff': 'woff',
  'font/woff2': 'woff2',
  'audio/wav': 'wav',
  'audio/mpeg': 'mp3',
  'audio/flac': 'flac',
  'text/plain': 'lua',
};

/** Any file at all may come under these, so that its extension has to tell. */
const vagueTypes: ReadonlySet<string> = new Set(['application/octet-stream', 'text/plain']);

const extensions = new Set(Object.values(accepted).flatMap((list) => list.split(' ')));

export const isAcceptedFile = ({ name, type }: File): boolean =>
  extensions.has(fileExtension(name)) || (Object.hasOwn(accepted, type) && !vagueTypes.has(type));
