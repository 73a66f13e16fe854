import { photo, poseAt } from './performance';
import { pictureHeight, pictureWidth } from './picture';
import { drawPortrait } from './portrait';

export { frameCount, framesPerSecond } from './performance';

/** A frame of the video, or the photo, as base64 text of a JPEG file. */
export function drawFrame(frame: number | 'photo', quality: number): string {
  const canvas = Object.assign(document.createElement('canvas'), {
    width: pictureWidth,
    height: pictureHeight,
  });
  const context = canvas.getContext('2d');
  if (!context) throw new Error('This browser has no 2D canvas.');
  const { pose, expression } = frame === 'photo' ? photo : poseAt(frame);
  drawPortrait(context, pose, expression);
  return canvas.toDataURL('image/jpeg', quality).split(',')[1] ?? '';
}
