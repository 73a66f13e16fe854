/*
 * Holds the lists of extensions that file dialogs offer, each kept as a string with single spaces
 * between the extensions.
 */
import type { FileFilter } from '../../bridge/hostRecords';

/**
 * Gives a list of one, which can be passed on as it is or spread into a longer list.
 */
const filter = (name: string, extensions: string): readonly FileFilter[] => [
  { name, extensions: extensions.split(' ') },
];

export const imageFileFilters = filter('Images', 'png jpg jpeg webp');
export const videoFileFilters = filter('Video and frame sequences', 'mp4 mov webm gif png');
export const mediaFileFilters = filter(
  'Images, clips and frame sequences',
  'png jpg jpeg webp gif mp4 mov webm',
);
export const modelFileFilters = filter('3D models', 'glb gltf vrm');
export const lutFileFilters = filter('Colour LUT', 'cube png');
export const audioFileFilters = filter('Audio', 'mp3 wav flac m4a aac ogg');
export const fontFileFilters = filter('Fonts', 'ttf otf');

const everything = filter(
  'Everything Studio can import',
  'glb gltf vrm fbx png jpg jpeg webp gif mp4 mov webm mp3 wav flac m4a aac ogg cube ttf otf lua frag vert glsl',
);

/**
 * Derived from the full list, so that an extension added there counts here, too. The '*' of the
 * last filter below stays out of it.
 */
export const importableExtensions: ReadonlySet<string> = new Set(
  everything.flatMap(({ extensions }) => extensions),
);

/**
 * PNG is missing from the LUT filter here, because in this list it stands among the images.
 */
export const filesImportFilters: readonly FileFilter[] = [
  ...everything,
  ...filter('3D models', 'glb gltf vrm fbx'),
  ...filter('Images and animations', 'png jpg jpeg webp gif'),
  ...filter('Video', 'mp4 mov webm'),
  ...audioFileFilters,
  ...filter('Colour LUT', 'cube'),
  ...fontFileFilters,
  ...filter('All files', '*'),
];
