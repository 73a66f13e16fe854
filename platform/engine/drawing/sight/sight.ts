/*
 * Keeps what is known of the face, the hand and the person, and makes textures for the shaders
 * from it. `prepareFor` sets what one filter needs, then `update` takes in the findings of each
 * picture. The hair and depth getters of `cutouts` draw only when read, and `update` drops both
 * results so that they never outlive their picture.
 */
import { asObject } from '../../../../base/json';
import type { FilterManifest } from '../../../../document/filterManifest';
import { picturesLookedBack } from '../../../../document/manifest/frameHistory';
import type { Findings } from '../../tracking/trackers';
import type { Cutouts, PastFrame } from '../frame';
import type { Surface } from '../gl/surface';
import { FaceSignals } from '../signals/faceSignals';
import { FaceReading } from './faceReading';
import { FrameHistory } from './frameHistory';
import { HairMatte } from './hairMatte';
import { HandReading } from './handReading';
import { HeadDepth } from './headDepth';
import { MaskTexture } from './maskTexture';

const noPast: PastFrame = { picture: null, person: null, delay: 0 };

/** All that the filter knows of the person in the picture, now and some pictures ago. */
export class Sight {
  readonly face = new FaceReading();
  readonly hand = new HandReading();
  readonly signals = new FaceSignals();
  past = noPast;
  private readonly person: MaskTexture;
  private readonly history: FrameHistory;
  private headDepth: HeadDepth | null = null;
  private hairMatte: HairMatte | null = null;
  /** Undefined until a shader asks. */
  private hair: WebGLTexture | null | undefined;
  private depth: WebGLTexture | null = null;
  private camera: Surface | null = null;
  private metadata: Readonly<Record<string, unknown>> = {};
  private delay = 0;

  constructor(private readonly gl: WebGL2RenderingContext) {
    this.person = new MaskTexture(gl);
    this.history = new FrameHistory(gl);
  }

  /** What the filter asks for decides what is worked out. */
  prepareFor(manifest: FilterManifest): void {
    this.metadata = asObject(manifest.metadata);
    this.delay = picturesLookedBack(manifest);
    this.signals.isFed = this.metadata.faceTrackingRequired === true;
    // The texture stays allocated, but `current` is null until the next mask, which is then
    // uploaded as it is instead of being blended with an older one.
    this.person.forget();
    this.history.clear();
    this.past = noPast;
  }

  update(findings: Findings, camera: Surface): void {
    const { face, hand, person } = this;
    this.camera = camera;
    this.depth = null;
    // Undefined means not drawn yet. A null from drawing is a result too, and isn't worked out
    // again in the same picture.
    this.hair = undefined;
    face.update(findings.face ?? null, camera.width, camera.height);
    hand.update(findings.hand ?? null);
    this.signals.update(face.pose);
    // Without a person in the findings, the last mask stays and goes on being used.
    if (findings.person) person.follow(findings.person);
    // Must come after `follow`, so that the camera picture is stored along with the newest mask.
    // At a delay of 0 nothing is stored and `past` stays empty.
    if (this.delay > 0) this.past = this.history.add(camera, person.pixels, this.delay);
  }

  /** Worked out when a shader first asks. */
  get cutouts(): Cutouts {
    // Inside the getters below, `this` would be the returned object.
    const sight = this;
    return {
      person: this.person.current,
      get hair() {
        return sight.drawHair();
      },
      get depth() {
        return sight.drawDepth();
      },
    };
  }

  private drawHair(): WebGLTexture | null {
    const { camera, face, gl, metadata, person } = this;
    if (!camera || !person.current || metadata.hairSegmentationRequired !== true) return null;
    if (this.hair === undefined) {
      this.hairMatte ??= new HairMatte(gl);
      this.hair = this.hairMatte.draw(camera, person.current, face, metadata.hair);
    }
    return this.hair;
  }

  private drawDepth(): WebGLTexture | null {
    const { camera, face, gl, metadata } = this;
    if (!camera || !face.pose) return null;
    this.headDepth ??= new HeadDepth(gl);
    const mesh = metadata.depthMaskMeshType === 'face' ? 'face' : 'head';
    // The pose and the camera's proportions hold for one picture, so several shaders can share one
    // drawing.
    this.depth ??= this.headDepth.draw(face.pose.matrix, camera.width / camera.height, mesh);
    return this.depth;
  }
}
