/*
 * Binds icons from lucide-react to the settings the shell uses, so components import a finished
 * icon by its role and not by its drawing. Changing a picture or its weight here changes it
 * wherever the shell shows it.
 */
import {
  Brush,
  Camera,
  ChevronDown,
  ChevronLeft,
  Clapperboard,
  FolderOpen,
  Image,
  Lightbulb,
  Maximize,
  Moon,
  MousePointer2,
  Move,
  MoveDiagonal,
  PanelLeft,
  Pin,
  Play,
  Plus,
  Redo2,
  RotateCw,
  Save,
  ScanFace,
  Square,
  Sun,
  Undo2,
} from 'lucide-react';
import { icon } from '../../ui/icons/icon';

/**
 * Icons of the tool rail. Most share one number; sun and moon have their own, the same for both,
 * because they take turns in one button.
 */
export const SidebarIcon = icon(PanelLeft, 18);
export const PointerIcon = icon(MousePointer2, 18);
export const MoveIcon = icon(Move, 18);
export const RotateIcon = icon(RotateCw, 18);
export const ResizeIcon = icon(MoveDiagonal, 18);
export const PinIcon = icon(Pin, 18);
export const BrushIcon = icon(Brush, 18);
export const PlusIcon = icon(Plus, 18, { strokeWidth: 2 });
export const SunIcon = icon(Sun, 17);
export const MoonIcon = icon(Moon, 17);

export const ChevronLeftIcon = icon(ChevronLeft, 16, { strokeWidth: 2 });
export const ChevronDownIcon = icon(ChevronDown, 12, { strokeWidth: 2 });
export const UndoIcon = icon(Undo2, 14, { strokeWidth: 1.9 });
export const RedoIcon = icon(Redo2, 14, { strokeWidth: 1.9 });
export const SaveIcon = icon(Save, 14, { strokeWidth: 1.9 });
export const CameraIcon = icon(Camera, 14);
export const VideoIcon = icon(Clapperboard, 14);
export const ImageIcon = icon(Image, 14);
export const ImportIcon = icon(FolderOpen, 14);
/**
 * Filled with currentColor, so the solid shape follows the text colour of whatever holds it.
 */
export const PlayIcon = icon(Play, 14, { fill: 'currentColor' });
export const StopIcon = icon(Square, 12, { fill: 'currentColor' });

/**
 * Used by the buttons over the 3D scene.
 */
export const FitViewIcon = icon(Maximize, 14);
export const LightsIcon = icon(Lightbulb, 14);
export const FaceGuideIcon = icon(ScanFace, 14);
