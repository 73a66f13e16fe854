/*
 * Logs a line for each placed text with the numbers that decide its size and place on the canvas.
 * The effect runs on mount and again when the layers, the output height or one of the engine's
 * sizes change, so one edit can write several lines.
 */
import { useEffect } from 'react';
import { textFontSize } from '../../../document/stack/textPlace';
import { useProjectStore } from '../../../document/store/projectStore';
import { type FrameSize, useEnginePreview } from '../../../engine/useEnginePreview';
import { placedLayers } from './placedLayers';
import { useOutputHeight } from './useFrameAspect';

declare global {
  /** Set it in the console before the canvas shows, to be told how texts are placed. */
  var KELVRA_TEXT_DEBUG: unknown;
}

/** Draws nothing: writes where each text stands whenever the layers change. */
export function TextGeometryLog() {
  const layers = useProjectStore(({ project }) => project?.manifest.layers);
  const outputHeight = useOutputHeight();
  const renderSize = useEnginePreview((preview) => preview.renderSize);
  const frameSize = useEnginePreview((preview) => preview.frameSize);

  useEffect(() => {
    const sizes = `renderSize=${describe(renderSize, 'null(using 1080)')} frameSize=${describe(frameSize, 'null')}`;
    for (const { layer, index } of placedLayers({ layers }).texts) {
      const fontSize = textFontSize(layer);
      // The same sum that sizes the text on the canvas: 40 px in an output 1920 px high make 2.083
      // percent of the height.
      const share = ((fontSize / outputHeight) * 100).toFixed(3);
      console.log(
        `[TextGeom] ${layer.id} idx=${index} fontSize=${fontSize} ${sizes} divisor=${outputHeight} cqh=${share} pos=[${layer.position}] anchor=top`,
      );
    }
  }, [layers, outputHeight, renderSize, frameSize]);

  return null;
}

/**
 * Gives, for example, "1080x1920", or the caller's words while the engine has no size to report.
 */
function describe(size: FrameSize | null, none: string): string {
  return size ? `${size.width}x${size.height}` : none;
}
