/*
 * Opens the manifest's enabled media layers for one side of the 3D objects and turns each into a
 * stage. The media load side by side, and a layer that fails is reported under its place in the
 * manifest and left out. On each draw a stage first moves its reactions on, then finds its box on
 * the picture or on the face, and paints the frame that belongs to the reactions' time.
 */
import { asObject, clampFinite, finiteOr, stringOr } from '../../../../base/json';
import type { MediaLayer } from '../../../../document/filterManifest';
import { isFaceAttached, mediaTransform } from '../../../../scene/geometry/layoutGeometry';
import type { FilterSetup } from '../filterSetup';
import type { Frame, Stage } from '../frame';
import type { PictureBox } from '../gl/painter';
import { type FilterMediaItem, frameAt } from '../media/filterMedia';
import { MediaReactions } from './mediaReactions';

/** The pictures and clips that lie behind the 3D objects, or on top of them. */
export async function openMediaLayers(
  setup: FilterSetup,
  place: 'before3D' | 'after3D',
): Promise<Stage[]> {
  const layers = (setup.files.contents.manifest.layers ?? []).map((layer) => asObject(layer));
  const opened = layers.map(async (layer, index) => {
    // A stage value other than before3D, even a missing one, counts as after3D, so a layer turns
    // up in exactly one of the two calls.
    const isHere = (layer.stage === 'before3D') === (place === 'before3D');
    if (layer.type !== 'media' || !isHere || layer.enabled === false) return null;
    try {
      const media = await setup.files.media(stringOr(layer.source), 'premultiplied');
      const reactions = new MediaReactions(
        layer as unknown as MediaLayer,
        setup.triggers,
        `/layers/${index}`,
      );
      return new MediaStage(setup, layer as unknown as MediaLayer, media, reactions);
    } catch (error) {
      setup.reportFailure(`/layers/${index}`, error);
      return null;
    }
  });
  // Promise.all keeps the manifest's order, whichever file loads first.
  return (await Promise.all(opened)).filter((stage) => stage !== null);
}

class MediaStage implements Stage {
  constructor(
    private readonly setup: FilterSetup,
    private readonly layer: MediaLayer,
    private readonly media: FilterMediaItem,
    private readonly reactions: MediaReactions,
  ) {}

  draw(frame: Frame): void {
    const { layer, media, reactions, setup } = this;
    // Has to come before the return below: the clip and its gestures go on while the face is away.
    reactions.update(frame.step);
    const { picture } = frame.composite;
    const box = layerBox(layer, frame);
    if (!box) return;
    setup.painter.paint(picture, media, layer.fit === 'stretch' ? box : fitted(box, media), {
      frame: frameAt(media, reactions.time),
      opacity: clampFinite(finiteOr(layer.opacity, 1), 0, 1) * reactions.opacity,
      blendMode: layer.blendMode,
    });
  }
}

/** Null for a layer on a face that isn't there. */
function layerBox(layer: MediaLayer, { composite, face }: Frame): PictureBox | null {
  const { position, size, rotation: degrees } = mediaTransform(layer);
  const { width, height } = composite.picture;
  const rotation = (degrees * Math.PI) / 180;
  const [x, y] = position;
  const [w, h] = size;
  if (!isFaceAttached(layer)) {
    return {
      centreX: x * width,
      centreY: y * height,
      width: w * width,
      height: h * height,
      rotation,
    };
  }
  const box = face.box(width, height);
  if (!box) return null;
  // On a face the position is an offset from the centre of its box, turned with the head. With x
  // 0, y -0.5, a box 200 high and a roll of 90 degrees, down is -100 and the centre moves 100
  // along x.
  const [cos, sin] = [Math.cos(box.roll), Math.sin(box.roll)];
  const [right, down] = [x * box.width, y * box.height];
  return {
    centreX: box.centreX + right * cos - down * sin,
    centreY: box.centreY + right * sin + down * cos,
    width: w * box.width,
    height: h * box.height,
    rotation: box.roll + rotation,
  };
}

/** The largest box of the picture's own shape inside the layer's. */
function fitted(box: PictureBox, media: FilterMediaItem): PictureBox {
  // The tighter side decides: a 200 by 100 picture in a 100 by 100 box takes 0.5 and becomes 100
  // by 50.
  const scale = Math.min(box.width / media.width, box.height / media.height);
  return { ...box, width: media.width * scale, height: media.height * scale };
}
