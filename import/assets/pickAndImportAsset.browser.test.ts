/*
 * Runs pickAndImportAsset from the choice of a file to the open project, with real pictures, clips
 * and models. The host hands out whatever a test has put in picked, unless the test passes a file
 * directly. Where a dialog asks something, the import must be started without awaiting it, then
 * answered through the dialog's store, and only then awaited; otherwise the test would hang.
 * Results are read from the returned import, the project and the notices.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { sniffImageSize } from '../../base/imageSize';
import type { KelvraNative } from '../../bridge/engine/kelvraNative';
import type { OpenedFile, VideoSequenceRequest } from '../../bridge/hostRecords';
import { maskTexture, patchFaceMask } from '../../document/manifest/faceMask';
import { findProjectFile } from '../../document/manifest/projectFiles';
import { useProjectStore } from '../../document/store/projectStore';
import { readGltfJson } from '../../gltf/readGltf';
import dracoUrl from '../../gltf/testing/packed/draco.glb?url';
import meshoptUrl from '../../gltf/testing/packed/meshopt.glb?url';
import { isPackedModel } from '../../gltf/unpack/unpackGlb';
import springyUrl from '../../scripts/fixtures/spring_bones/assets/bone_chain.glb?url';
import { useToastStore } from '../../ui/notices/toastStore';
import animatedUrl from '../media/fixtures/animated.png?url';
import clipUrl from '../media/fixtures/portrait.webm?url';
import {
  assetNames,
  drawnPicture,
  fetchBytes,
  noticeTitles,
  openProject,
  pngPicture,
  startImporting,
  wavSound,
} from '../testing';
import { useVideoImportRequest, type VideoImportOptions } from '../video-dialog/videoImportRequest';
import { audioFileFilters } from './fileFilters';
import { importBundledFont } from './fonts';
import type { PickedFile } from './importedFile';
import { attendModelImports, ModelImportRequests } from './modelImportRequests';
import { pickAndImportAsset } from './pickAndImportAsset';

let picked: PickedFile[] = [];
const host = {
  // A single choice gets the first file, or null as after a cancel when picked is empty.
  openFile: async () => (picked[0] as OpenedFile | undefined) ?? null,
  openFiles: async () => picked as OpenedFile[],
};
/**
 * The default content is one letter, so the name promises a format that the bytes don't have.
 */
const text = (fileName: string, content = 'x') => ({
  fileName,
  data: new TextEncoder().encode(content),
});
const sound = (fileName: string, sample?: number) => ({ fileName, data: wavSound(sample) });

beforeEach(() => startImporting(host));

/** Answers the next question of the video dialog. */
async function answerVideo(answer: Partial<VideoImportOptions> | null): Promise<void> {
  // The question is not there at once, because the clip is looked into first.
  const request = await vi.waitUntil(() => useVideoImportRequest.getState().request);
  // Two seconds at 4 frames a second give the 8 frames that a test below finds in the name.
  const defaults = { maxEdge: null, fps: 4, startSeconds: 0, endSeconds: 2 } as const;
  request.resolve(
    answer && { ...defaults, compression: 'lossless', includeAudio: false, ...answer },
  );
}

type Refusal = [files: PickedFile[], kind: 'lut' | undefined, title: string];

test('each refusal says why and changes nothing', async () => {
  const png = await pngPicture(10);
  const other = await pngPicture(12);
  const webp = await drawnPicture('image/webp', 8, 8);
  // Without its last 100 bytes the file ends before the model does.
  const cutModel = (await fetchBytes(springyUrl)).subarray(0, -100);
  // Names and contents disagree on purpose. WebP is refused whether the name or the bytes say so,
  // and the script with zero bytes stands for text saved with two bytes a letter. The 10-pixel PNG
  // fails only as a LUT, which needs a side of at least 16.
  const cases: Refusal[] = [
    [[text('a.cube')], undefined, 'a.cube is not a LUT Kelvra can use'],
    [[{ fileName: 'a.png', data: png }], 'lut', 'a.png is not a LUT Kelvra can use'],
    [[text('a.png'), text('b.mp4')], undefined, 'Choose one clip or a set of PNG frames'],
    [
      [
        { fileName: 'a1.png', data: png },
        { fileName: 'a2.png', data: other },
      ],
      undefined,
      'The PNG frames do not form one sequence',
    ],
    [[text('a.mp4')], undefined, 'Could not read a.mp4'],
    [[text('a.gif')], undefined, 'Could not import a.gif'],
    [[text('a.jpg')], undefined, 'Could not import a.jpg'],
    [[{ fileName: 'a.glb', data: cutModel }], undefined, 'Could not import a.glb'],
    [[text('a.fbx')], undefined, '"a.fbx" is not a valid FBX file'],
    [[{ fileName: 'a.webp', data: png }], undefined, 'Could not import a.webp'],
    [[{ fileName: 'b.png', data: webp }], undefined, 'Could not import b.png'],
    [[text('a.lua', 'a\0b\0')], undefined, 'Could not import a.lua'],
    ...['a.ogg', 'a.wav', 'a.mp3', 'a.ttf', 'notes.txt', 'a.gltf'].map(
      (name): Refusal => [[text(name)], undefined, `Could not import ${name}`],
    ),
  ];
  // An empty list of filters sets no limit, so each file gets as far as the check that is meant to
  // refuse it. Notices pile up over the cases, hence the look at the last one.
  for (const [files, kind, title] of cases) {
    picked = files;
    expect(await pickAndImportAsset([], kind, true)).toBeNull();
    expect(noticeTitles().at(-1)).toBe(title);
  }
  // Here the filters do count: a .glb is not among the audio extensions, so it is turned away for
  // the place and not for its contents.
  picked = [text('a.glb')];
  expect(await pickAndImportAsset(audioFileFilters, 'audio')).toBeNull();
  expect(noticeTitles().at(-1)).toBe('a.glb can’t be used here');
  expect(assetNames()).toEqual([]);
});

test('a damaged picture is not called too large', async () => {
  const data = await pngPicture(4);
  // The first byte of its width.
  data[16] = 5;
  // The width now reads 5 × 2^24 + 4 = 83,886,084. Times a height of 4 that makes 335,544,336
  // pixels, above the limit of 2^28 = 268,435,456. Only the checksum of the head, which no longer
  // fits, shows that the number is wrong.
  picked = [{ fileName: 'a.png', data }];
  expect(await pickAndImportAsset([])).toBeNull();
  expect(useToastStore.getState().items[0]?.detail).toContain('may be damaged');
});

test('half an animated picture is refused, though browsers show its start', async () => {
  const data = await fetchBytes(animatedUrl);
  // These 300 bytes stop short of the closing chunk. A browser still gives a size for them, so the
  // refusal has to come from the walk through the chunks.
  picked = [{ fileName: 'a.png', data: data.subarray(0, 300) }];
  expect(await pickAndImportAsset([])).toBeNull();
  expect(useToastStore.getState().items[0]?.detail).toContain('ends too early');
  // Bytes behind the closing chunk do no harm, as the walk stops there.
  picked = [{ fileName: 'a.png', data: new Uint8Array([...data, 1, 2, 3]) }];
  expect(await pickAndImportAsset([])).not.toBeNull();
});

test('files of one name get keys of their own, and frames their numeric order', async () => {
  const data = await pngPicture(10);
  picked = [{ fileName: 'walk_2.png', data }];
  expect(await pickAndImportAsset([], undefined, true)).toMatchObject({
    key: 'walk_2',
    asset: { type: 'texture', metadata: { width: 10, height: 10 } },
  });
  // The picture holds walk_2 already, and the number at the end counts on, so the sound becomes
  // walk_3 and not walk_2_2.
  expect((await pickAndImportAsset([], 'audio', false, sound('walk_2.wav')))?.key).toBe('walk_3');
  expect(openProject().assets[1]?.manifestKey).toBe('walk_3');

  // Two extra bytes make the files differ: the length of the name and its sixth character. walk_2
  // and walk_1 have the same length, walk_10 and walk_1 the same character, but no two share both.
  picked = ['walk_2.png', 'walk_10.png', 'walk_1.png'].map((fileName) => ({
    fileName,
    data: new Uint8Array([...data, fileName.length, fileName.charCodeAt(5)]),
  }));
  const frames = await pickAndImportAsset([], undefined, true);
  expect(frames?.key).toBe('walk (3 frames)');
  // By number the order is 1, 2, 10. Sorted as text, walk_10 would come before walk_2.
  expect(frames?.asset.frames).toEqual([2, 0, 1].map((index) => picked[index]?.data));
  expect(frames?.manifest.assets?.['walk (3 frames)']).toMatchObject({ folder: 'walk', fps: 24 });
});

test('a file that comes in again takes the place of its earlier version', async () => {
  const bring = (file: PickedFile) => pickAndImportAsset([], undefined, false, file, 'replace');
  await bring({ fileName: 'glow.png', data: await pngPicture(4) });
  await bring(text('glow.frag'));
  // Another extension makes another file, so this is no new version of the picture. Its key
  // becomes glow_2, as the picture has glow.
  await bring(sound('glow.wav', 1));
  // The other sample value gives other bytes, by which the check below can tell that the new
  // version is the one in place.
  await bring(sound('glow.wav', 2));
  expect(assetNames()).toEqual(['glow.png', 'glow.frag', 'glow.wav']);
  const { assets, manifest } = openProject();
  expect(noticeTitles()).toEqual(['Replaced glow.wav']);
  expect(findProjectFile(manifest, assets, 'glow_2')?.data).toEqual(wavSound(2));

  // The shader has no entry, and must not take another file's along.
  useProjectStore.getState().removeAsset(assets[1]!.id);
  expect(Object.keys(openProject().manifest.assets!)).toEqual(['glow', 'glow_2']);
});

test('a new version of a picture on the painted mask says that the mask shows the old one', async () => {
  const bring = async (fileName: string, width: number) => {
    const file = { fileName, data: await pngPicture(width) };
    return pickAndImportAsset([], undefined, false, file, 'replace');
  };
  await bring('badge.png', 4);
  await bring('skin.png', 4);
  const { manifest, assets } = openProject();
  // The painted mask refers to one picture by its path and to the other by its asset id, so that
  // both ways of finding it are tried.
  useProjectStore.getState().updateContents({
    assets,
    manifest: patchFaceMask(manifest, { textureFile: maskTexture.path }),
    faceMaskDoc: { layers: [{ textureFile: 'assets/skin.png' }, { assetId: assets[0]!.id }] },
  });
  await bring('badge.png', 5);
  await bring('skin.png', 5);
  // From here the mask uses skin.png directly and not the painted picture, so the next version
  // does reach it and the usual notice is due.
  useProjectStore.getState().updateManifest(patchFaceMask(manifest, { textureFile: 'skin.png' }));
  await bring('skin.png', 6);
  // Thirteen characters are just enough to tell the two notices apart.
  const details = useToastStore.getState().items.map(({ detail }) => detail?.slice(0, 13));
  expect(details).toEqual(['The face mask', 'The face mask', 'Whatever used']);
});

test('a clip comes in with its sound, while the engine rests; one undo takes both back', async () => {
  // Gathers each call in order: the engine has to be paused once and then set going again.
  const pauses: boolean[] = [];
  window.kelvraNative = {
    setPaused: async (paused: boolean) => pauses.push(paused),
  } as unknown as KelvraNative;
  picked = [{ fileName: 'my.clip.webm', data: await fetchBytes(clipUrl) }];
  const importing = pickAndImportAsset([]);
  // The clip is upright, and a maxEdge of 28 comes out as its width, with a height of 50.
  await answerVideo({ includeAudio: true, maxEdge: 28 });
  const clip = await importing;
  expect(clip?.key).toBe('my_clip (8 frames)');
  expect(clip?.asset.metadata).toMatchObject({ width: 28, height: 50, mimeType: 'video/webm' });
  // The sound goes in ahead of the sequence, which is why it comes first here and among the
  // manifest's keys.
  expect(assetNames()).toEqual(['my_clip.wav', 'my_clip (8 frames)']);
  expect(Object.keys(clip?.manifest.assets ?? {})).toEqual(['my_clip', 'my_clip (8 frames)']);
  expect(clip?.manifest.audio).toEqual({
    tracks: [{ asset: 'my_clip', autoplay: true, loop: true, volume: 1 }],
  });
  expect(pauses).toEqual([true, false]);
  useProjectStore.getState().undo();
  expect(assetNames()).toEqual([]);
  // The window outlives this test, and later imports would find the object there.
  delete window.kelvraNative;
});

test('the host gets a clip by its path, and the height that belongs to the chosen lines', async () => {
  const frame = await pngPicture(28, 50);
  const requests: VideoSequenceRequest[] = [];
  const extractVideoSequence = async (request: VideoSequenceRequest) => {
    requests.push(request);
    return { success: true, frames: [frame], sampleBytes: 9 } as const;
  };
  // Takes the place of the host from beforeEach, with a method for taking frames added.
  startImporting({ ...host, extractVideoSequence });
  picked = [{ filePath: '/a.webm', fileName: 'a.webm', data: await fetchBytes(clipUrl) }];
  const importing = pickAndImportAsset([]);
  const { measureFrameBytes } = await vi.waitUntil(() => useVideoImportRequest.getState().request);
  // Asks for a sample 28 pixels wide at second 1. The 9 is the sampleBytes of the host's answer,
  // and the request must have named 50 lines, the height that goes with that width.
  expect(await measureFrameBytes(28, 1, 'palette')).toBe(9);
  await answerVideo({ maxEdge: 28 });
  expect(await importing).toMatchObject({ asset: { metadata: { width: 28, height: 50 } } });
  expect(requests).toMatchObject([
    { sourcePath: '/a.webm', lines: 50, startSeconds: 1, sampleOnly: true, mode: 'palette' },
    { sourcePath: '/a.webm', lines: 50, maxFrames: 120, mode: 'lossless' },
  ]);
  // With a path the host can open the clip itself, so no request may carry the video along.
  expect(requests.some(({ video }) => video)).toBe(false);
});

test('a cancelled question, or another project by then, adds nothing', async () => {
  picked = [{ fileName: 'a.webm', data: await fetchBytes(clipUrl) }];
  const cancelled = pickAndImportAsset([]);
  await answerVideo(null);
  expect(await cancelled).toBeNull();

  const late = pickAndImportAsset([]);
  await vi.waitUntil(() => useVideoImportRequest.getState().request);
  // The project changes while the question is open. The answer that follows belongs to the old
  // project and must not bring the clip into the new one.
  useProjectStore.getState().createNewProject('Other');
  await answerVideo({});
  expect(await late).toBeNull();
  // Neither case is a fault, so there is no notice, either.
  expect([assetNames(), noticeTitles()]).toEqual([[], []]);
});

test('a model comes in as its dialog says; unasked while there is no dialog', async () => {
  picked = [{ fileName: 'Tail.VRM', data: await fetchBytes(springyUrl) }];
  // No host attends yet, so this must come back without a question, and with all that the file
  // holds.
  const whole = await pickAndImportAsset([]);
  expect(whole).toMatchObject({
    key: 'Tail',
    asset: { name: 'Tail.glb', metadata: { animationCount: 1, vertexCount: 16 } },
    manifest: { metadata: { requires3DRenderer: true } },
  });
  expect(whole?.asset.rigBones).toContain('Hair_01');
  expect(whole?.manifest.assets?.Tail?.springBones).toMatchObject({
    enabled: false,
    chains: [{ name: 'Hair', limit: 60, joints: expect.arrayContaining([{ bone: 'Hair_01' }]) }],
  });

  const leave = attendModelImports();
  const asked = pickAndImportAsset([]);
  const request = await vi.waitUntil(() => ModelImportRequests.getState().request);
  request.resolve({
    convertVrmNames: false,
    includeBlendshapes: true,
    includeAnimation: false,
    recenterOrigin: false,
  });
  // The same file had one animation when it came in whole, so the 0 is the work of the answer.
  expect((await asked)?.asset.metadata.animationCount).toBe(0);
  const abandoned = pickAndImportAsset([]);
  await vi.waitUntil(() => ModelImportRequests.getState().request);
  // The only host leaves with its question open. That answers it with null, without which the
  // import would wait for ever.
  leave();
  expect(await abandoned).toBeNull();
});

test('a photo that only a note turns is stored upright', async () => {
  const photo = await drawnPicture('image/jpeg', 8, 4);
  // One entry: the picture is to be turned by a quarter.
  const note = 'MM\0*\0\0\0\b\0\x01\x01\x12\0\x03\0\0\0\x01\0\x06\0\0\0\0\0\0';
  // The length of the segment counts its own two bytes, six for the Exif header and the 26 of the
  // note. That is 34, which fits into the one byte after the zero.
  const exif = [...`\xff\xe1\0${String.fromCharCode(8 + note.length)}Exif\0\0${note}`];
  const head = Uint8Array.from(exif, (character) => character.charCodeAt(0));
  // The segment goes in right behind the first two bytes, which mark the start of a JPEG.
  const data = new Uint8Array(
    await new Blob([photo.slice(0, 2), head, photo.slice(2)]).arrayBuffer(),
  );
  const file = { fileName: 'photo.jpg', data };
  const imported = await pickAndImportAsset([], undefined, false, file);
  // Drawn 8 by 4, the picture has to be 4 by 8 both in what the project notes and in the stored
  // bytes.
  expect(imported?.asset.metadata).toMatchObject({ width: 4, height: 8 });
  expect(sniffImageSize(imported!.asset.data!)).toEqual({ width: 4, height: 8 });
});

test('a compressed model is stored unpacked', async () => {
  // One file for each way of packing, so that both decoders get to work.
  for (const url of [dracoUrl, meshoptUrl]) {
    const data = await fetchBytes(url);
    const model = await pickAndImportAsset([], 'model', false, { fileName: 'a.glb', data });
    expect(isPackedModel(readGltfJson(model!.asset.data!).value!)).toBe(false);
  }
});

test('a font of the program that is missing says so', async () => {
  // Nothing is expected to answer at this address, so reading the font fails. No title is passed,
  // and the notice falls back on the default one.
  expect(
    await importBundledFont({ url: 'http://127.0.0.1:1/font.ttf', fileName: 'x.ttf' }),
  ).toBeNull();
  expect(noticeTitles()).toEqual(['That font could not be loaded']);
});
