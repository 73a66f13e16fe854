/*
 * Paints a small panorama of a room with its lamps and turns it into the prefiltered texture that
 * shiny materials mirror. A name picks one of the fixed rooms, paintRoom works out each pixel from
 * the direction it stands for, and lampLight says what a lamp adds there. The finished texture is
 * kept in the layer's environments under the room's key, so a later call finds it there instead of
 * painting again.
 */
import {
  DataTexture,
  EquirectangularReflectionMapping,
  FloatType,
  LinearFilter,
  PMREMGenerator,
  type Texture,
} from 'three';
import type { Vec3 } from '../../../../base/json';
import type { ThreeLayer } from './threeLayer';

interface Softbox {
  /** Where its middle hangs: degrees to the right of the camera's back, and above the horizon. */
  readonly at: readonly [across: number, up: number];
  readonly size: readonly [across: number, up: number];
  /**
   * Added equally to red, green and blue, and may go far above 1, which is why the picture is made
   * of floats.
   */
  readonly light: number;
}

/** A room as shiny things see it: what is above, around and below, and its lamps. */
interface Room {
  readonly above: Vec3;
  readonly around: Vec3;
  readonly below: Vec3;
  readonly lamps: readonly Softbox[];
}

const studio: Room = {
  above: [0.34, 0.35, 0.38],
  around: [0.34, 0.34, 0.36],
  below: [0.3, 0.29, 0.28],
  lamps: [
    { at: [-50, 45], size: [40, 26], light: 9 },
    { at: [65, 35], size: [26, 40], light: 5 },
    { at: [180, 40], size: [70, 14], light: 4 },
  ],
};

const rooms: ReadonlyMap<string, Room> = new Map([
  ['studiohdr', studio],
  [
    'studio',
    { ...studio, lamps: studio.lamps.map((lamp) => ({ ...lamp, light: lamp.light / 2 })) },
  ],
  [
    'neutral',
    { above: [0.8, 0.8, 0.8], around: [0.6, 0.6, 0.6], below: [0.4, 0.4, 0.4], lamps: [] },
  ],
  [
    'daylight',
    {
      above: [0.45, 0.65, 1],
      around: [0.9, 0.95, 1],
      below: [0.3, 0.26, 0.2],
      lamps: [{ at: [40, 55], size: [10, 10], light: 40 }],
    },
  ],
]);

const [width, height] = [128, 64];

/** "viewport" means the lights of the scene view, which are those of the studio. */
export const hasEnvironment = (name: string) => rooms.has(name) || name === 'viewport';

/** What models mirror. Names of other rooms, such as imported ones, mean the studio. */
export function environmentMap(layer: ThreeLayer, name: string): Texture {
  // Unknown names share the studio's key, and with it one texture.
  const key = rooms.has(name) ? name : 'studiohdr';
  const known = layer.environments.get(key);
  if (known) return known;
  const picture = new DataTexture(paintRoom(rooms.get(key)!), width, height, undefined, FloatType);
  picture.mapping = EquirectangularReflectionMapping;
  picture.magFilter = LinearFilter;
  picture.minFilter = LinearFilter;
  picture.needsUpdate = true;
  layer.begin();
  const generator = new PMREMGenerator(layer.renderer);
  const { texture } = generator.fromEquirectangular(picture);
  // The generator's working buffers and the painted source can go now. The texture lives on in the
  // cache and is shared, so callers must not dispose of it.
  generator.dispose();
  picture.dispose();
  layer.end();
  layer.environments.set(key, texture);
  return texture;
}

function paintRoom({ above, around, below, lamps }: Room): Float32Array<ArrayBuffer> {
  const pixels = new Float32Array(width * height * 4);
  for (let y = 0; y < height; y += 1) {
    // Row 0 looks at the floor: it gives about -88.6 degrees, and row 63 about 88.6.
    const up = ((y + 0.5) / height - 0.5) * 180;
    const other = up > 0 ? above : below;
    // At 25 degrees the colour is half the horizon's; from 50 degrees on, nothing of the horizon
    // is left.
    const share = Math.min(1, Math.abs(up) / 50);
    for (let x = 0; x < width; x += 1) {
      const across = ((x + 0.5) / width - 0.5) * 360;
      const light = lamps.reduce((sum, lamp) => sum + lampLight(lamp, across, up), 0);
      const colour = around.map((part, i) => part + (other[i]! - part) * share + light);
      pixels.set([...colour, 1], (y * width + x) * 4);
    }
  }
  return pixels;
}

function lampLight({ at, size, light }: Softbox, across: number, up: number): number {
  // The shorter way around the circle: a lamp at 180 seen from -178 gives 182 - 180, so 2 degrees
  // and not 358.
  const turn = Math.abs(((across - at[0] + 540) % 360) - 180);
  const inside = Math.max(turn / size[0], Math.abs(up - at[1]) / size[1]) * 2;
  // On the lamp's edge inside is 1. A lamp 40 degrees wide shines fully up to 17 degrees from its
  // middle, half at 20, and not at all from 23.
  return light * Math.min(1, Math.max(0, (1.15 - inside) / 0.3));
}
