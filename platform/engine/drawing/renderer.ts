/*
 * Takes one picture and its findings through a fixed row of steps: upload, copy at the drawn size
 * into `camera`, copy from there into the composite, then beauty, then the filter. The later
 * stages get what they need through one `Frame` built anew for each draw, while the surfaces, the
 * clock and the beauty look live on between draws. Opening a package swaps the filter and starts
 * look and clock afresh; reading back gives what the latest draw left in the composite.
 */
import type { BeautyOp } from '../../../bridge/engine/kelvraNative';
import type { PackageContents } from '../../../document/packageContents';
import { parseReshape2dAsset } from '../../../face/reshape/reshape2dAsset';
import type { Findings } from '../tracking/trackers';
import { BeautyLook } from './beauty/beautyLook';
import { BeautyStage } from './beauty/beautyStage';
import { Composite } from './composite';
import { Filter } from './filter';
import { FilterClock } from './filterClock';
import type { Frame } from './frame';
import { Program } from './gl/program';
import { createTexture, Surface } from './gl/surface';
import { Graphics } from './graphics';
import { Sight } from './sight/sight';

/** A picture to draw the filter on, with what the trackers found in it. */
export interface PictureToDraw {
  /** RGBA, top row first. */
  readonly pixels: Uint8Array;
  readonly width: number;
  readonly height: number;
  readonly isMirrored: boolean;
  /** Leaves the right half bare, for comparison. */
  readonly isBeautySplit?: boolean;
  /** The drawn picture can be smaller than the one that came. */
  readonly scale: number;
  readonly seconds: number;
  readonly findings: Findings;
}

/**
 * The size after scaling, which a buffer for `read` has to fit: width times height times 4 bytes,
 * so 921600 for 640 by 360.
 */
export interface DrawnPicture {
  readonly width: number;
  readonly height: number;
}

const copyShader = `#version 300 es
precision highp float;
uniform sampler2D picture;
uniform bool isMirrored;
in vec2 textureCoordinate;
out vec4 fragColor;

void main() {
  vec2 at = textureCoordinate;
  fragColor = texture(picture, isMirrored ? vec2(1.0 - at.x, at.y) : at);
}
`;

/** Draws one filter at a time; the next one takes its place when it is ready. */
export class FilterRenderer {
  private readonly graphics: Graphics;
  private readonly copy: Program;
  private readonly sight: Sight;
  private readonly look = new BeautyLook();
  private beauty: BeautyStage | null = null;
  private filter: Filter | null = null;
  private composite: Composite | null = null;
  private camera: Surface | null = null;
  private upload: { texture: WebGLTexture; width: number; height: number } | null = null;
  private readonly clock = new FilterClock();

  constructor(
    private readonly gl: WebGL2RenderingContext,
    luaAddress?: string,
  ) {
    this.graphics = new Graphics(gl, luaAddress);
    this.copy = new Program(gl, copyShader);
    this.sight = new Sight(gl);
  }

  get notDrawn(): readonly string[] {
    return this.filter?.missing.notDrawn ?? [];
  }

  get broken(): readonly string[] {
    return this.filter?.missing.broken ?? [];
  }

  async open(contents: PackageContents): Promise<void> {
    // The old filter stays in place and can go on drawing during this wait, and also if opening
    // fails, because nothing is replaced before the next one is there.
    const next = await Filter.open(this.graphics, contents);
    this.filter?.close();
    this.filter = next;
    this.sight.prepareFor(contents.manifest);
    this.look.clear();
    // Comes after the clearing, so that what the manifest starts with is not wiped along with the
    // last look.
    this.look.startWith(contents.manifest);
    this.graphics.parts.dropUnwanted();
    this.clock.restart();
  }

  get sounds() {
    return this.filter?.sounds;
  }

  get game() {
    return this.filter?.game;
  }

  applyBeauty(ops: readonly BeautyOp[]): void {
    for (const op of ops) this.look.apply(op);
  }

  brushReshape(asset: unknown): void {
    this.look.brushed = parseReshape2dAsset(asset);
  }

  draw(picture: PictureToDraw): DrawnPicture {
    const { filter, sight } = this;
    // 1280 by 720 at a scale of 0.5 gives 640 by 360; the lower bound of 1 keeps a tiny scale from
    // asking for an empty surface.
    const width = Math.max(1, Math.round(picture.width * picture.scale));
    const height = Math.max(1, Math.round(picture.height * picture.scale));
    const { composite, camera } = this.surfaces(width, height);
    this.takePicture(picture, camera);
    composite.picture.copyFrom(camera);
    this.clock.advance(picture.seconds);
    // Needs the new picture in `camera`, and has to run before the frame below picks up face, hand
    // and cutouts.
    sight.update(picture.findings, camera);
    const frame: Frame = {
      composite,
      camera,
      seconds: this.clock.seconds,
      step: this.clock.step,
      outputSize: { width: picture.width, height: picture.height },
      face: sight.face,
      signals: sight.signals,
      hand: sight.hand,
      cutouts: sight.cutouts,
      past: sight.past,
    };
    if (!this.look.isPlain) {
      this.beauty ??= new BeautyStage(this.gl);
      this.beauty.draw(frame, this.look);
      // Sits between beauty and filter: the camera's picture comes back over beauty's work, and
      // the filter still draws afterwards. A width of 641 gives 321 here.
      if (picture.isBeautySplit) composite.picture.copyFrom(camera, Math.ceil(width / 2));
    }
    filter?.draw(frame);
    return { width, height };
  }

  /** The picture drawn last: RGBA, top row first. */
  read(into: Uint8Array): void {
    const { gl, composite } = this;
    // Before the first draw there is nothing to read, and `into` stays as it was.
    if (!composite) return;
    const { picture } = composite;
    gl.bindFramebuffer(gl.FRAMEBUFFER, picture.framebuffer);
    gl.readPixels(0, 0, picture.width, picture.height, gl.RGBA, gl.UNSIGNED_BYTE, into);
  }

  private surfaces(width: number, height: number) {
    // Both surfaces are made and dropped together, so the camera's size speaks for the composite
    // too. With no camera yet, the first comparison is already true and the second doesn't run.
    if (this.camera?.width !== width || this.camera.height !== height) {
      this.camera?.dispose();
      this.composite?.dispose();
      this.camera = new Surface(this.gl, width, height);
      this.composite = new Composite(this.gl, width, height);
    }
    return { camera: this.camera, composite: this.composite! };
  }

  private takePicture(picture: PictureToDraw, camera: Surface): void {
    const { gl, copy } = this;
    const { width, height, pixels } = picture;
    if (this.upload?.width !== width || this.upload.height !== height) {
      if (this.upload) gl.deleteTexture(this.upload.texture);
      this.upload = { texture: createTexture(gl, gl.TEXTURE_2D), width, height };
      // Storage made this way can't change its size, hence a new texture whenever the incoming
      // size changes. The call works on the bound texture, so `createTexture` has to leave it
      // bound.
      gl.texStorage2D(gl.TEXTURE_2D, 1, gl.RGBA8, width, height);
    }
    const { texture } = this.upload;
    gl.activeTexture(gl.TEXTURE0);
    gl.bindTexture(gl.TEXTURE_2D, texture);
    const size = [width, height, gl.RGBA, gl.UNSIGNED_BYTE] as const;
    gl.texSubImage2D(gl.TEXTURE_2D, 0, 0, 0, ...size, pixels);
    camera.use();
    copy.use();
    copy.set('isMirrored', picture.isMirrored);
    copy.bind(() => texture);
    copy.drawFullFrame();
  }
}
