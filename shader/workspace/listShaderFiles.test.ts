/*
 * Checks listShaderFiles on one small project that has a file for each placement and one file that
 * nothing uses. The expected rows stand in the order of the assets, not of the passes.
 */
import { expect, test } from 'vitest';
import type { ProjectAsset } from '../../document/projectRecord';
import { listShaderFiles } from './listShaderFiles';

const shader = (name: string): ProjectAsset => ({
  id: name,
  type: 'shader',
  name: `${name}.frag`,
  originalPath: `shaders/${name}.frag`,
  metadata: {},
});

test('every shader file is found where the filter runs it', () => {
  const assets = ['mask', 'hair', 'grade', 'backdrop', 'cutout', 'left'].map(shader);
  // The hair file is named both here and in the metadata: it keeps its pass but is placed as hair.
  // The second pass gives a bare file name, which must still find the asset under shaders/.
  const passes = [
    { id: 'hair', shaderFile: 'shaders/hair.frag' },
    { id: 'a', shaderFile: 'grade.frag', after3D: true },
    { id: 'background_segmentation', shaderFile: 'shaders/backdrop.frag' },
    { id: 'c', shaderFile: 'shaders/cutout.frag' },
  ];
  const metadata = {
    backgroundSegmentationRequired: true,
    backgroundSegmentation: { mode: 'blur' },
    faceMask: { fragmentShaderFile: 'shaders/mask.frag' },
    hair: { fragmentShaderFile: 'shaders/hair.frag' },
  };
  const files = listShaderFiles({ manifest: { metadata, chain: { passes } }, assets });
  expect(files.map(({ attach, pass, orphan }) => [attach, pass?.id, orphan])).toEqual([
    ['mask', undefined, false],
    ['hair', 'hair', false],
    ['post', 'a', false],
    ['bg', 'background_segmentation', false],
    // It reads the cut-out, and the layer list has it on the camera picture.
    ['camera', 'c', false],
    ['camera', undefined, true],
  ]);
  expect(listShaderFiles(null)).toEqual([]);
});
