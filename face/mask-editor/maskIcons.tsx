/*
 * Gives the mask editor's icons names by role, so that components import a role and the Lucide
 * glyph behind it can be changed in one place. The tool icons share the value 18, while the state,
 * undo and message icons take smaller ones.
 */
import {
  Brush,
  Check,
  ChevronDown,
  CircleAlert,
  Droplet,
  Eraser,
  Eye,
  EyeOff,
  Image,
  Info,
  Lock,
  MousePointer2,
  Redo2,
  RotateCcw,
  Stamp,
  TriangleAlert,
  Undo2,
} from 'lucide-react';
import { icon } from '../../ui/icons/icon';

export const MaskSelectIcon = icon(MousePointer2, 18);
export const MaskBrushIcon = icon(Brush, 18);
export const MaskEraserIcon = icon(Eraser, 18);
export const MaskStampIcon = icon(Stamp, 18);
export const MaskSmudgeIcon = icon(Droplet, 18);
export const MaskImageIcon = icon(Image, 18);
export const MaskShownIcon = icon(Eye, 13);
export const MaskHiddenIcon = icon(EyeOff, 13);
export const MaskLockIcon = icon(Lock, 13);
export const MaskUndoIcon = icon(Undo2, 14);
export const MaskRedoIcon = icon(Redo2, 14);
export const MaskResetIcon = icon(RotateCcw, 13);
/**
 * Lucide draws with a stroke width of 2 by default, so 2.4 makes this tick, which has the smallest
 * value of the set, a little heavier.
 */
export const MaskCheckIcon = icon(Check, 12, { strokeWidth: 2.4 });
export const MaskWarningIcon = icon(TriangleAlert, 15);
export const MaskErrorIcon = icon(CircleAlert, 17);
export const MaskMenuIcon = icon(ChevronDown, 13);
export const MaskInfoIcon = icon(Info, 15);
