import { memo, useContext } from 'react';
import type { TextLayer } from '../../../document/filterManifest';
import { useShellUi } from '../../store/shellUi';
import { moveText, resizeText } from './dragLayer';
import styles from './LayoutCanvas.module.css';
import { BeginDragContext } from './layerDragging';
import { textLabel, textSelection } from './placedLayers';
import { textFontSize, textPosition } from './textPlace';
import type { FontFamilies } from './useLayerFonts';
import { useTextLayer } from './usePlacedLayers';

interface TextLook {
  readonly fonts: FontFamilies;
  /** In px of the engine's output. */
  readonly outputHeight: number;
}

interface TextItemProps extends TextLook {
  readonly index: number;
  readonly id: string;
  readonly isSelected: boolean;
}

/** A text layer on the canvas. */
export const TextItem = memo(function TextItem(props: TextItemProps) {
  const { index, id, isSelected, fonts, outputHeight } = props;
  const beginDrag = useContext(BeginDragContext);
  const layer = useTextLayer(index);
  if (!layer) return null;
  return (
    <button
      type="button"
      aria-pressed={isSelected}
      tabIndex={-1}
      className={styles.text}
      style={textStyle(layer, { fonts, outputHeight })}
      onPointerDown={(event) => {
        useShellUi.getState().select(textSelection(layer, id));
        beginDrag(event, { layer, index }, moveText);
      }}
    >
      {textLabel(layer)}
    </button>
  );
});

/** Outline and handle of the selected text, as large as its words. */
export function TextFrame({ index, fonts, outputHeight }: TextLook & { readonly index: number }) {
  const beginDrag = useContext(BeginDragContext);
  const layer = useTextLayer(index);
  if (!layer) return null;
  return (
    <div className={styles.textFrame} style={textStyle(layer, { fonts, outputHeight })}>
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

function textStyle(layer: TextLayer, { fonts, outputHeight }: TextLook) {
  const [x, y] = textPosition(layer);
  return {
    left: `${x * 100}%`,
    top: `${(1 - y) * 100}%`,
    fontFamily: fonts.get(layer.fontAsset ?? ''),
    fontSize: `${(textFontSize(layer) / outputHeight) * 100}cqh`,
  };
}
