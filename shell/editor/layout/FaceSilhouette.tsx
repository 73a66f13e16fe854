/*
 * Draws a face from SVG paths over the part of the frame that the box covers. The path strings are
 * built once, when the module loads, since nothing in them depends on the box; the box, in
 * fractions of the frame, only becomes the percentages on the svg.
 */
import { memo } from 'react';
import type { FrameBox } from '../../../scene/geometry/layoutGeometry';
import styles from './FaceSilhouette.module.css';
import {
  faceFeaturePath,
  faceMeshPath,
  faceOutlineFeatures,
  faceViewBoxWidth,
} from './faceOutline';

const mesh = faceMeshPath();
const outlines = faceOutlineFeatures.map(faceFeaturePath).join('');
const openings = (['LEFT_EYE', 'RIGHT_EYE', 'LIPS_INNER'] as const).map(faceFeaturePath).join('');
/**
 * Oval and openings go into one path, because SVG can cut holes only with subpaths of the same
 * path.
 */
const skin = faceFeaturePath('FACE_OVAL') + openings;

/** Marks where a face stands in the frame. */
export const FaceSilhouette = memo(function FaceSilhouette({ box }: { readonly box: FrameBox }) {
  return (
    <svg
      aria-hidden
      className={styles.face}
      viewBox={`0 0 ${faceViewBoxWidth} 100`}
      style={{
        left: `${box.x * 100}%`,
        top: `${box.y * 100}%`,
        width: `${box.width * 100}%`,
        height: `${box.height * 100}%`,
      }}
    >
      <path className={styles.skin} d={skin} />
      <path className={styles.mesh} d={mesh} />
      <path className={styles.opening} d={openings} />
      <path className={styles.outline} d={outlines} />
    </svg>
  );
});
