/*
 * Retouches the skin and then bends the picture, all in the frame's composite. The skin is painted
 * first, on a mesh that follows the landmarks where they were found. Up to two warps come next,
 * the numbered reshapes and then the author's brushed one, and after each the face reading is
 * moved along. The second warp therefore works on the landmarks as the first one left them.
 */
import { isReshape2dNeutral } from '../../../../face/reshape/reshape2dAsset';
import { CANONICAL_FACE_TRIANGLES } from '../../../../scene/geometry/canonicalFaceMesh';
import type { Composite } from '../composite';
import type { Frame } from '../frame';
import { Program, type UniformValue } from '../gl/program';
import { type MovePlace, WarpGrid, warpShader, warpVertexShader } from '../gl/warpGrid';
import { FaceMesh } from '../sight/faceMesh';
import type { FaceReading } from '../sight/faceReading';
import type { BeautyLook, MakeupLook } from './beautyLook';
import { brushedMove } from './brushedReshape';
import { makeupShader, makeupVertexShader } from './makeupShader';
import { reshapeMove } from './reshape';
import { paintSkinMaps, skinMapPlaces } from './skinMaps';

/** The engine's numbers of the makeup layers. */
const [lipstick, eyeshadow, blush, eyelashes, eyebrows] = [0, 1, 2, 3, 4];

/** Changes the person's own picture, before anything is drawn on it. */
export class BeautyStage {
  private readonly warp: Program;
  private readonly grid: WarpGrid;
  private readonly makeup: Program;
  private readonly skin: FaceMesh;
  /**
   * Three textures, picked by the last digit of the shader's sampler names.
   */
  private readonly maps: readonly WebGLTexture[];

  constructor(gl: WebGL2RenderingContext) {
    this.warp = new Program(gl, warpShader, warpVertexShader);
    this.grid = new WarpGrid(gl);
    this.makeup = new Program(gl, makeupShader, makeupVertexShader);
    this.maps = paintSkinMaps(gl);
    this.skin = new FaceMesh(gl, {
      triangles: CANONICAL_FACE_TRIANGLES,
      uvs: skinMapPlaces,
    });
  }

  draw({ composite, face }: Frame, look: BeautyLook): void {
    // Without a pose there are no landmarks to paint on or to warp around, so the picture stays as
    // it is.
    if (!face.pose) return;
    if (!look.isBare) this.paintSkin(composite, face, look);
    const { width, height } = composite.picture;
    // Computed before the brushed move on purpose: `this.move` changes `face`, and `brushedMove`
    // below fits its grid to the changed points.
    this.move(composite, face, reshapeMove(look.reshapes, face, width, height));
    if (isReshape2dNeutral(look.brushed)) return;
    this.move(composite, face, brushedMove(look.brushed, face, width, height));
  }

  private move(composite: Composite, face: FaceReading, move: MovePlace | null): void {
    // A null move means that there is nothing to bend, so the picture is not redrawn and the
    // landmarks stay.
    if (!move) return;
    composite.redraw(({ texture }) => this.grid.draw(this.warp, texture, move));
    // What is drawn on the face later has to find it where it is now.
    face.move(move);
  }

  private paintSkin(composite: Composite, face: FaceReading, look: BeautyLook): void {
    const { makeup, maps } = this;
    const { width, height } = composite.picture;
    // The mesh has to take on this frame's landmarks before it is drawn, or the makeup would lie
    // where the face was earlier.
    this.skin.follow(face.points3D);
    composite.retouch(({ texture }) => {
      makeup.use();
      makeup.setAll({
        ...lookValues(look),
        pixel: [1 / width, 1 / height],
        around: ringsAround((face.box(width, height)?.width ?? 0) * 0.012, width, height),
        leftIris: irisOf(face, 468, width),
        rightIris: irisOf(face, 473, width),
      });
      // 'map0' to 'map2' give index 0 to 2, so a sampler renamed in the shader has to keep its
      // digit at the end.
      makeup.bind((name) => (name === 'picture' ? texture : maps[Number(name.at(-1))]));
      this.skin.draw();
    });
  }
}

/**
 * The keys are the uniform names in makeupShader and have to change together with them. `paint`
 * puts the intensity behind the colour, where the shader reads it as `.a`.
 */
function lookValues(look: BeautyLook): Record<string, UniformValue> {
  const paint = ({ colour, intensity }: MakeupLook) => [...colour, intensity];
  return {
    smoothing: look.level('skin_smoothing'),
    whitening: look.level('skin_whitening'),
    sharpening: look.level('sharpening'),
    teeth: look.level('teeth'),
    darkCircles: look.level('dark_circle'),
    freckles: look.level('freckles'),
    shadows: look.level('contour'),
    lights: look.highlight,
    foundation: paint(look.foundation),
    lips: paint(look.makeup(lipstick)),
    lipStyle: look.makeup(lipstick).style,
    cheeks: paint(look.makeup(blush)),
    lids: paint(look.makeup(eyeshadow)),
    lidStyle: look.makeup(eyeshadow).style,
    brows: paint(look.makeup(eyebrows)),
    lashes: paint(look.makeup(eyelashes)),
    lenses: paint(look.lenses),
  };
}

/** Two rings of eight places, the inner one with the given radius in pixels; in fractions of the picture. */
function ringsAround(radius: number, width: number, height: number): readonly number[] {
  return Array.from({ length: 16 }, (_, tap) => {
    // Taps 0 to 7 get ring 1 and taps 8 to 15 ring 2, at twice the radius. A face box 100 pixels
    // wide gives 1.2 and 2.4 pixels; without a box the radius is 0 and smoothing changes nothing.
    const ring = 1 + (tap >> 3);
    // Steps of an eighth of a turn. The outer ring is turned 0.39 further, about half a step, so
    // its places fall between those of the inner one.
    const angle = (tap & 7) * 0.7854 + ring * 0.39;
    return [(Math.cos(angle) * radius * ring) / width, (Math.sin(angle) * radius * ring) / height];
  }).flat();
}

/** Centre in fractions of the picture, radius in pixels; the four points after the centre lie around it. */
function irisOf({ points2D, pointCount }: FaceReading, centre: number, width: number) {
  // The iris points are the last ten of 478. For a reading without them the radius is 0, which the
  // shader's `iris` takes as no iris.
  if (pointCount < 478) return [0, 0, 0];
  const [x, y] = [points2D[centre * 2]!, points2D[centre * 2 + 1]!];
  // Half the distance between two opposite rim points: x at 0.42 and 0.38 in a picture 200 pixels
  // wide gives 0.02 * 200 = 4 pixels.
  const rim = Math.abs(points2D[(centre + 1) * 2]! - points2D[(centre + 3) * 2]!) / 2;
  return [x, y, rim * width];
}
