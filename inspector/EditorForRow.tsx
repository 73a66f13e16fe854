/*
 * Picks the inspector for a selected row. `kindOf` sorts the row into a kind by way of the
 * manifest, and the table turns that kind into a component, which receives the same `row` and
 * `ctx`. Rows of the kind `elsewhere` are sorted a second time, by their id.
 */
import type { ReactNode } from 'react';
import { LazyPanel } from '../workbench/panel/LazyPanel';
import { type EditorKind, kindOf } from './editorKind';
import { AudioTrackInspector } from './editors/AudioTrackInspector';
import { BackdropInspector } from './editors/BackdropInspector';
import { ColourGradeInspector } from './editors/ColourGradeInspector';
import { ElsewhereNote, rowIdWithoutCount } from './editors/ElsewhereNote';
import { FaceMaskInspector } from './editors/FaceMaskInspector';
import { HairInspector } from './editors/HairInspector';
import { HandSurfaceInspector } from './editors/HandSurfaceInspector';
import { MediaLayerInspector } from './editors/MediaLayerInspector';
import { ModelLayerInspector } from './editors/ModelLayerInspector';
import { ModelObjectInspector } from './editors/ModelObjectInspector';
import { Reshape2dInspector } from './editors/Reshape2dInspector';
import { ShaderPassInspector } from './editors/ShaderPassInspector';
import { TextGroupInspector } from './editors/TextGroupInspector';
import { TextLayerInspector } from './editors/TextLayerInspector';
import { VideoOverlayInspector } from './editors/VideoOverlayInspector';
import type { EditorProps } from './inspectorContext';

/**
 * The `Record` type makes the compiler demand an entry for each `EditorKind`. `EditedElsewhere`
 * can be named before its definition because function declarations are hoisted.
 */
const editors: Readonly<Record<EditorKind, (props: EditorProps) => ReactNode>> = {
  video: VideoOverlayInspector,
  text: TextLayerInspector,
  audio: AudioTrackInspector,
  lut: ColourGradeInspector,
  backdrop: BackdropInspector,
  hair: HairInspector,
  modelLayer: ModelLayerInspector,
  modelObject: ModelObjectInspector,
  textGroup: TextGroupInspector,
  media: MediaLayerInspector,
  handSurface: HandSurfaceInspector,
  shader: ShaderPassInspector,
  reshape2d: Reshape2dInspector,
  elsewhere: EditedElsewhere,
};

/** The editor that fits the row. */
export function EditorForRow({ row, ctx }: EditorProps) {
  // No key is set, so moving between two rows of one kind keeps the mounted editor and its local
  // state, while a change of kind mounts a new one.
  const Editor = editors[kindOf(ctx.manifest, row)];
  return <Editor row={row} ctx={ctx} />;
}

function EditedElsewhere({ row, ctx }: EditorProps) {
  switch (rowIdWithoutCount(row)) {
    // Both beauty ids open the same panel, which is given no row.
    case 'meta:beauty':
    case 'block:beauty':
      return <LazyPanel name="BeautyPanel" title="Beauty" />;
    case 'meta:faceMask':
      return <FaceMaskInspector row={row} ctx={ctx} />;
    default:
      return <ElsewhereNote row={row} />;
  }
}
