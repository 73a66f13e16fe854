/*
 * Draws the manifest's text layers: the words go onto a 2D canvas, the canvas into a texture, and
 * the painter puts that on the picture. Opening a layer reports letters that can't be drawn and
 * loads its font, whose family name the stage keeps. The texture is made again only when the words
 * or their size in pixels change, and each stage owns its one texture until dispose.
 */
import { asList, asObject, finiteOr, stringOr, vec3Or } from '../../../../base/json';
import { messageOf } from '../../../../base/messageOf';
import { parseParamBinding } from '../../../../document/manifest/textLayers';
import { undrawableCharacters } from '../../../../document/rules/checkTextLayers';
import { isWholeFont } from '../../../../import/media/fontData';
import type { FilterSetup } from '../filterSetup';
import type { Frame, Stage } from '../frame';
import { createTexture } from '../gl/surface';
import { BlamelessGap } from '../media/filterMedia';
import type { MediaTexture } from '../media/textures';

const defaultFontSize = 32;
/** Font sizes count pixels of the preview. A larger export shows the same picture, with its texts. */
const longestPreviewSide = 1280;
/** In font sizes around the words, for letters that reach out of their line. */
const padding = 0.5;

export async function openTextLayers(setup: FilterSetup): Promise<Stage[]> {
  const layers = asList(setup.files.contents.manifest.layers).map(asObject);
  const opened = layers.map(async (layer, index) => {
    if (layer.type !== 'text' || layer.enabled === false) return null;
    const pointer = `/layers/${index}`;
    // The set names a repeated letter once. The layer is still opened, and currentWords leaves out
    // what isn't ASCII.
    const missing = new Set(undrawableCharacters(stringOr(layer.text)));
    if (missing.size > 0) {
      setup.report({ pointer, reason: `phones have no letter ${[...missing].join(' ')}` });
    }
    try {
      return new TextStage(setup, layer, await openFont(setup, stringOr(layer.fontAsset)));
    } catch (error) {
      setup.reportFailure(pointer, error, 'its font: ');
      return null;
    }
  });
  return (await Promise.all(opened)).filter((stage) => stage !== null);
}

declare const fonts: FontFaceSet;
let fontCount = 0;

/** Gives the family name under which the font can be drawn with. */
async function openFont({ files }: FilterSetup, reference: string): Promise<string> {
  if (!reference) return 'sans-serif';
  const bytes = files.bytes(stringOr(files.entry(reference).file));
  const load = async () => {
    // Counted and used without an await between them, so fonts that load side by side never share
    // a family name.
    fontCount += 1;
    // The slice copies just the font's own bytes; the buffer behind a view may hold more than the
    // view shows.
    const face = new FontFace(`filter-font-${fontCount}`, bytes.slice().buffer as ArrayBuffer);
    await face.load().catch((error) => {
      // Phones are less strict with a font that is all there.
      throw isWholeFont(bytes) ? new BlamelessGap(messageOf(error)) : error;
    });
    fontSet().add(face);
    return face;
  };
  const face = await files.part('font', bytes, load, (old) => fontSet().delete(old));
  return face.family;
}

/**
 * A worker has no document; its font set is the global one.
 */
const fontSet = () => (typeof document === 'undefined' ? fonts : document.fonts);

class TextStage implements Stage {
  private readonly words: string;
  private readonly colour: string;
  private drawn: (MediaTexture & { readonly key: string }) | null = null;

  constructor(
    private readonly setup: FilterSetup,
    private readonly layer: Readonly<Record<string, unknown>>,
    private readonly family: string,
  ) {
    this.words = stringOr(layer.text);
    // Parts from 0 to 1 become 0 to 255: 0.5 gives 128.
    const [red, green, blue] = vec3Or(layer.color, [1, 1, 1]).map((part) => Math.round(part * 255));
    this.colour = `rgb(${red} ${green} ${blue})`;
  }

  draw(frame: Frame): void {
    const { layer, setup } = this;
    const { picture } = frame.composite;
    const words = this.currentWords();
    if (!words.trim()) return;
    const fontSize = finiteOr(layer.fontSize, 0) || defaultFontSize;
    const { width, height } = frame.outputSize;
    // Never below 1, so a small output doesn't shrink the font.
    const enlargement = Math.max(1, Math.max(width, height) / longestPreviewSide);
    // Font pixels follow the height of the picture drawn on, which may differ from the output's.
    // For an output of 2560 by 1440 the enlargement is 2: size 32 becomes 64 pixels on a picture
    // 1440 high, and 32 on one 720 high.
    const scale = (enlargement * picture.height) / height;
    const pixels = Math.max(1, Math.round(fontSize * scale));
    const text = this.drawText(words, pixels);
    // A position that isn't a pair puts the text in the middle. Its y runs against the picture's:
    // 0.25 lands at 0.75 of the height.
    const [x, y] = asList(layer.position).length === 2 ? asList(layer.position) : [];
    const box = {
      centreX: finiteOr(x, 0.5) * picture.width,
      centreY: (1 - finiteOr(y, 0.5)) * picture.height,
      width: text.width,
      height: text.height,
    };
    setup.painter.paint(picture, text, box, { opacity: finiteOr(layer.opacity, 1) });
  }

  dispose(): void {
    if (this.drawn) this.setup.gl.deleteTexture(this.drawn.texture);
    this.drawn = null;
  }

  /** A parameter takes the place of the whole text. */
  private currentWords(): string {
    const parameter = parseParamBinding(this.words);
    const words = parameter === undefined ? this.words : this.setup.parameters.text(parameter);
    // Phones leave out all other letters, whatever the font.
    return words.replace(/\P{ASCII}/gu, '');
  }

  private drawText(words: string, pixels: number): MediaTexture {
    // Font and colour are fixed for a stage, so size and words are all that can make the texture
    // stale.
    const key = `${pixels} ${words}`;
    if (this.drawn?.key === key) return this.drawn;
    this.dispose();
    const { gl } = this.setup;
    const canvas = drawWords(words, `${pixels}px "${this.family}"`, pixels, this.colour);
    const texture = createTexture(gl, gl.TEXTURE_2D);
    gl.pixelStorei(gl.UNPACK_PREMULTIPLY_ALPHA_WEBGL, true);
    gl.texImage2D(gl.TEXTURE_2D, 0, gl.RGBA8, gl.RGBA, gl.UNSIGNED_BYTE, canvas);
    // This setting belongs to the whole context and would otherwise change later uploads too.
    gl.pixelStorei(gl.UNPACK_PREMULTIPLY_ALPHA_WEBGL, false);
    this.drawn = { texture, width: canvas.width, height: canvas.height, frameCount: 0, key };
    return this.drawn;
  }
}

function drawWords(words: string, font: string, pixels: number, colour: string): OffscreenCanvas {
  const lines = words.split('\n');
  const lineHeight = pixels * 1.2;
  // One pixel is enough for measuring; the real size follows from the widest line.
  const canvas = new OffscreenCanvas(1, 1);
  const paint = canvas.getContext('2d')!;
  paint.font = font;
  const widest = Math.max(...lines.map((line) => paint.measureText(line).width));
  canvas.width = Math.min(4096, Math.ceil(widest + 2 * padding * pixels));
  // Two lines at 32 pixels take 2 times 38.4 and 32 of padding, 109 after rounding up. Beyond 4096
  // the canvas stops growing and the text is cut.
  canvas.height = Math.min(4096, Math.ceil(lineHeight * lines.length + 2 * padding * pixels));
  // A new canvas size resets the context, the font included, so it is set once more.
  Object.assign(paint, { font, fillStyle: colour, textAlign: 'center', textBaseline: 'middle' });
  lines.forEach((line, at) => {
    // Lines spread evenly around the middle: two of them lie half a line height above and below
    // it.
    const middle = canvas.height / 2 + (at - (lines.length - 1) / 2) * lineHeight;
    paint.fillText(line, canvas.width / 2, middle);
  });
  return canvas;
}
