import { photo, poseAt } from './performance.mjs';
import { drawPortrait, pictureHeight, pictureWidth } from './portrait.mjs';

/**
 * A frame of the video, or the photo, as base64 text of a JPEG file.
 * @param {number | 'photo'} frame
 * @param {number} quality
 */
export function drawFrame(frame, quality) {
  const canvas = Object.assign(document.createElement('canvas'), {
    width: pictureWidth,
    height: pictureHeight,
  });
  const { pose, expression } = frame === 'photo' ? photo : poseAt(frame);
  drawPortrait(canvas.getContext('2d'), pose, expression);
  return canvas.toDataURL('image/jpeg', quality).split(',')[1];
}
