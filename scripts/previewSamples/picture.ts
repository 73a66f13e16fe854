/**
 * The picture's size in pixels, upright at 9:16.
 */
export const pictureWidth = 1080;
export const pictureHeight = 1920;
