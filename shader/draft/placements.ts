/*
 * Ties each place a shader can run, as authors think of it, to an attach point and to the texts
 * that present it. One table carries both, and the order of its keys doubles as the order of
 * choice. The other two exports read straight from that table, so a new place needs just an entry
 * there. The Record type makes the compiler ask for that entry as soon as ShaderPlacement grows.
 */
import type { HeaderAttachPoint } from '../header/headerRequest';
import type { ShaderPlacement } from './shaderDraft';

export interface PlacementTexts {
  /**
   * Places may share one, so the place can't be worked out from it: bg, camera and hair are all
   * pre_3d.
   */
  readonly attachPoint: HeaderAttachPoint;
  /** Colour of its dot. */
  readonly dot: string;
  readonly title: string;
  readonly body: string;
  readonly context: string;
  readonly place: string;
  readonly placeShort: string;
  /** What its shaders always read. */
  readonly primary: string;
}

/** In the order offered. */
export const SHADER_PLACEMENTS: Readonly<Record<ShaderPlacement, PlacementTexts>> = {
  bg: {
    attachPoint: 'pre_3d',
    dot: 'var(--t-bg)',
    title: 'Behind the person',
    body: 'Runs before any 3D, with the person cut-out switched on for you.',
    context: 'Behind the person · the cut-out is switched on for you',
    place: 'Runs behind the person',
    placeShort: 'behind the person',
    primary: 'The camera picture, with the person cut out',
  },
  camera: {
    attachPoint: 'pre_3d',
    dot: 'var(--t-colour)',
    title: 'On the camera picture',
    body: 'Runs before any 3D. Everything you add sits on top of it.',
    context: 'On the camera picture · runs before any 3D',
    place: 'Runs on the camera picture',
    placeShort: 'on the camera',
    primary: 'The camera picture',
  },
  hair: {
    attachPoint: 'pre_3d',
    dot: 'var(--t-beauty)',
    title: 'On the hair',
    body: 'Runs before any 3D, with the hair cut-out switched on for you.',
    context: 'On the hair · the hair cut-out is switched on for you',
    place: 'Runs on the hair',
    placeShort: 'on the hair',
    primary: 'The camera picture, with the hair cut out',
  },
  post: {
    attachPoint: 'post_3d',
    dot: 'var(--accent)',
    title: 'Over everything',
    body: 'Runs last, after the 3D objects. Good for glows and grain.',
    context: 'Over everything · runs after the 3D',
    place: 'Runs over everything',
    placeShort: 'over everything',
    primary: 'Everything under this pass — camera, mask and 3D',
  },
  mask: {
    attachPoint: 'face_mask',
    dot: 'var(--t-beauty)',
    title: 'On a face mask',
    body: 'Runs on the tracked face-mask mesh, on the mask you pick.',
    context: 'On the face mask · saves to that layer’s shader field',
    place: 'Runs on the tracked face-mask mesh',
    placeShort: 'on the face mask',
    primary: 'The mask texture Studio builds for you',
  },
};

/**
 * Object.keys returns these keys in the order they are written, so moving an entry in the table
 * also moves it here: bg, camera, hair, post, mask.
 */
export const shaderPlacementOrder = Object.keys(SHADER_PLACEMENTS) as readonly ShaderPlacement[];

export function attachPointForPlacement(placement: ShaderPlacement): HeaderAttachPoint {
  return SHADER_PLACEMENTS[placement].attachPoint;
}
