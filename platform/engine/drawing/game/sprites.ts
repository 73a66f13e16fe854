/*
 * Holds the sprites that a game's script makes and paints them over the frame's picture. The
 * script knows a sprite only by its number: create hands it out, and the other calls look it up
 * and answer false or undefined when it is gone. Places and sizes stay fractions until draw turns
 * them into pixels, so they do not depend on the size of the picture.
 */
import { asObject, booleanOr, finiteOr } from '../../../../base/json';
import type { Frame } from '../frame';
import type { Painter } from '../gl/painter';
import { type FilterMediaItem, frameAt } from '../media/filterMedia';

interface Sprite {
  texture: string;
  /** Centre and size in fractions of the picture, from its top left corner. */
  x: number;
  y: number;
  width: number;
  height: number;
  /** Radians, clockwise. */
  rotation: number;
  opacity: number;
  /**
   * Lower ones are painted first and so lie beneath. Among equals the older sprite is beneath, as
   * the map keeps the order of creation and the sort is stable.
   */
  z: number;
  visible: boolean;
  /** Null while a clip plays by itself. */
  frame: number | null;
}

/**
 * Also the list of numbers that create takes from the script; other keys of its table, save
 * visible, are ignored.
 */
const defaults = { x: 0.5, y: 0.5, width: 0.1, height: 0.1, rotation: 0, opacity: 1, z: 0 };

/** The pictures that a game's script moves about. */
export class Sprites {
  private readonly sprites = new Map<number, Sprite>();
  /**
   * Never goes back, not even on clear, so an old number cannot reach a newer sprite.
   */
  private lastId = 0;

  constructor(
    private readonly media: ReadonlyMap<string, FilterMediaItem>,
    private readonly most: number,
    private readonly reportUse: (texture: string) => void,
  ) {}

  readonly api = {
    create: (texture: unknown, place: unknown) => this.create(texture, place),
    // A resting sprite costs nothing here, so a new one does as well.
    acquire: (texture: unknown, place: unknown) => this.create(texture, place),
    release: (id: number) => void this.sprites.delete(id),
    destroy: (id: number) => void this.sprites.delete(id),
    clear: () => this.sprites.clear(),
    // Unlike create, this accepts a texture that was not loaded; draw passes over the sprite until
    // it has one that was.
    setAsset: (id: number, texture: unknown) => {
      this.reportUse(`${texture}`);
      return this.change(id, { texture: `${texture}` });
    },
    setPosition: (id: number, x: number, y: number) => this.change(id, { x, y }),
    setSize: (id: number, width: number, height: number) => this.change(id, { width, height }),
    setRotation: (id: number, rotation: number) => this.change(id, { rotation }),
    setOpacity: (id: number, opacity: number) => this.change(id, { opacity }),
    setZ: (id: number, z: number) => this.change(id, { z }),
    setVisible: (id: number, visible: unknown) => this.change(id, { visible: visible === true }),
    setFrame: (id: number, frame: number) => this.change(id, { frame }),
    play: (id: number) => this.change(id, { frame: null }),
  };

  position(id: number): readonly [number, number] | undefined {
    const sprite = this.sprites.get(id);
    return sprite && [sprite.x, sprite.y];
  }

  draw({ composite: { picture }, seconds }: Frame, painter: Painter): void {
    const { width, height } = picture;
    const inOrder = [...this.sprites.values()].sort((one, other) => one.z - other.z);
    for (const sprite of inOrder) {
      const media = this.media.get(sprite.texture);
      if (!media || !sprite.visible || sprite.opacity <= 0) continue;
      const size = { width: sprite.width * width, height: sprite.height * height };
      // Equal sides mean something that is to keep its shape, whatever that of the screen.
      if (sprite.width === sprite.height) {
        // A sprite of 0.1 by 0.1 on a picture of 720 by 1280 would be 72 by 128. The smaller side,
        // 72, becomes its width, and media of 200 by 100 then makes it 36 high.
        const side = Math.min(size.width, size.height);
        Object.assign(size, { width: side, height: (side * media.height) / media.width });
      }
      const box = { ...size, centreX: sprite.x * width, centreY: sprite.y * height };
      painter.paint(
        picture,
        media,
        { ...box, rotation: sprite.rotation },
        {
          opacity: Math.min(1, sprite.opacity),
          frame: sprite.frame ?? frameAt(media, seconds),
        },
      );
    }
  }

  /**
   * Gives undefined when the limit is reached or the texture is not loaded. The use is reported
   * before that, so a missing file is noticed even though no sprite comes of it.
   */
  private create(texture: unknown, place: unknown): number | undefined {
    this.reportUse(`${texture}`);
    if (this.sprites.size >= this.most || !this.media.has(`${texture}`)) return undefined;
    const given = asObject(place);
    const numbers = Object.fromEntries(
      Object.entries(defaults).map(([name, value]) => [name, finiteOr(given[name], value)]),
    ) as typeof defaults;
    this.lastId += 1;
    this.sprites.set(this.lastId, {
      ...numbers,
      texture: `${texture}`,
      visible: booleanOr(given.visible, true),
      frame: null,
    });
    return this.lastId;
  }

  /**
   * One NaN refuses the whole change: a position with a bad x leaves y as it was too.
   */
  private change(id: number, change: Partial<Sprite>): boolean {
    const sprite = this.sprites.get(id);
    if (!sprite || Object.values(change).some(Number.isNaN)) return false;
    Object.assign(sprite, change);
    return true;
  }
}
