/*
 * Turns lucide drawings into the icon components of the home screen, each made once at load
 * through the shared icon helper. Callers import these names and not the library's, so a drawing
 * can be swapped here without touching them.
 */
import {
  ArrowRight,
  ArrowUp,
  BookOpen,
  Box,
  Brush,
  Camera,
  Download,
  Ellipsis,
  Folder,
  Gamepad2,
  House,
  Image,
  LayoutGrid,
  LogOut,
  Moon,
  Paperclip,
  Plus,
  SlidersHorizontal,
  Smile,
  Sun,
  SunMedium,
} from 'lucide-react';
import { icon } from '../../ui/icons/icon';

/**
 * The size has to be given here because the stroke options come after it as the third argument.
 */
export const HomePlusIcon = icon(Plus, 16, { strokeWidth: 2.4 });
export const HomeOpenFileIcon = icon(Download, 16, { strokeWidth: 1.9 });
export const HomeAiSparkIcon = icon(SunMedium);
export const HomeAttachIcon = icon(Paperclip);
export const HomeSendIcon = icon(ArrowUp, 16, { strokeWidth: 2 });
export const HomeCameraIcon = icon(Camera);
export const HomeSunIcon = icon(Sun);
export const HomeMoonIcon = icon(Moon);
export const HomeMoreIcon = icon(Ellipsis, 16, { strokeWidth: 2 });
export const HomeFaceIcon = icon(Smile);
export const HomeSlidersIcon = icon(SlidersHorizontal);
export const HomeImageIcon = icon(Image);
export const HomeBrushIcon = icon(Brush);
export const HomeGamepadIcon = icon(Gamepad2);
export const HomeArrowRightIcon = icon(ArrowRight, 16, { strokeWidth: 2 });

export const SignOutIcon = icon(LogOut);

export const HouseIcon = icon(House);
export const FolderIcon = icon(Folder);
/**
 * Stands for My Library, Assets and the model kind alike, so a new drawing changes all three.
 */
export const BoxIcon = icon(Box);
export const TilesIcon = icon(LayoutGrid);
export const BookIcon = icon(BookOpen);
