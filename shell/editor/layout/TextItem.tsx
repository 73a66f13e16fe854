/*
 * Shows a text layer as a button, and the selected one a second time as a frame with a resize
 * handle. Both take their style from one function and repeat the same words, which makes the frame
 * as large as the text without measuring it. A press on either starts a drag through the function
 * from the context; the button also selects the layer first.
 */
import { memo, useContext } from 'react';
import type { TextLayer } from '../../../document/filterManifest';
import { textFontSize, textPosition } from '../../../document/stack/textPlace';
import { useShellUi } from '../../../workbench/shellUi';
import type { StageTool } from '../rail/stageTools';
import { moveText, resizeText } from './dragLayer';
import styles from './LayoutCanvas.module.css';
import { BeginDragContext } from './layerDragging';
import { textLabel, textSelection } from './placedLayers';
import type { FontFamilies } from './useLayerFonts';

interface TextFrameProps {
  readonly layer: TextLayer;
  readonly index: number;
  readonly fonts: FontFamilies;
  /** In px of the engine's output. */
  readonly outputHeight: number;
}

interface TextItemProps extends TextFrameProps {
  readonly id: string;
  readonly isSelected: boolean;
  readonly tool: StageTool;
}

/** A text layer on the canvas: press to select, drag to place, or to resize with that tool. */
export const TextItem = memo(function TextItem(props: TextItemProps) {
  const { layer, index, id, isSelected, tool, outputHeight } = props;
  const beginDrag = useContext(BeginDragContext);
  return (
    <button
      type="button"
      aria-pressed={isSelected}
      tabIndex={-1}
      className={styles.text}
      style={textStyle(props)}
      onPointerDown={(event) => {
        useShellUi.getState().select(textSelection(layer, id));
        // Tools other than resizing all move the text, rotating included, since a text has no
        // angle.
        beginDrag(event, { layer, index }, (start, text) =>
          tool === 'resize' ? resizeText(start, text, outputHeight) : moveText(start, text),
        );
      }}
    >
      {textLabel(layer)}
    </button>
  );
});

/** Outline and handle of the selected text, as large as its words. */
export function TextFrame(props: TextFrameProps) {
  const { layer, index, outputHeight } = props;
  // The handle resizes whichever tool is chosen, unlike a drag on the text itself.
  const beginDrag = useContext(BeginDragContext);
  return (
    <div className={styles.textFrame} style={textStyle(props)}>
      <span aria-hidden>{textLabel(layer)}</span>
      <button
        type="button"
        tabIndex={-1}
        aria-label="Resize the text"
        data-corner="br"
        className={styles.handle}
        onPointerDown={(event) =>
          beginDrag(event, { layer, index }, (start, text) => resizeText(start, text, outputHeight))
        }
      />
    </div>
  );
}

/**
 * A text counts y from the bottom edge and CSS from the top, so a position of [0.5, 0.9] gives
 * left 50% and top 10%. The font size becomes a share of the container's height: 80 px in an
 * output of 1600 make 5cqh, and the text keeps its proportion when the canvas changes size. A font
 * that is not in the map leaves the family unset.
 */
function textStyle({ layer, fonts, outputHeight }: TextFrameProps) {
  const [x, y] = textPosition(layer);
  return {
    left: `${x * 100}%`,
    top: `${(1 - y) * 100}%`,
    fontFamily: fonts.get(layer.fontAsset ?? ''),
    fontSize: `${(textFontSize(layer) / outputHeight) * 100}cqh`,
  };
}
