/*
 * Decodes the viewport's capture into pixels and finds the box around the red ones. The result is
 * null without a capture as well as without red.
 */
import { useViewportStore } from '../viewportStore';

/** Where the scene shows pure red, in px, with the corner's opacity; none while it shows none. */
export async function redArea() {
  const picture = await useViewportStore.getState().viewportCapture?.();
  if (!picture) return null;
  const bitmap = await createImageBitmap(await (await fetch(picture)).blob());
  const { width, height } = bitmap;
  const context = new OffscreenCanvas(width, height).getContext('2d')!;
  context.drawImage(bitmap, 0, 0);
  const { data } = context.getImageData(0, 0, width, height);
  // The box starts inside out, so the first red pixel sets all four sides.
  let [left, top, right, bottom, count] = [width, height, -1, -1, 0];
  for (let i = 0; i < data.length; i += 4) {
    if (data[i]! < 200 || data[i + 1]! > 60 || data[i + 2]! > 60) continue;
    // Four bytes a pixel, row by row: at a width of 10, byte 92 is pixel 23, so x is 3 and y is 2.
    const [x, y] = [(i / 4) % width, Math.floor(i / 4 / width)];
    [left, right] = [Math.min(left, x), Math.max(right, x)];
    [top, bottom] = [Math.min(top, y), Math.max(bottom, y)];
    count += 1;
  }
  if (count === 0) return null;
  // Both edges belong to the box: from 3 to 5 is 3 wide.
  return { left, top, width: right - left + 1, height: bottom - top + 1, count, corner: data[3]! };
}
