/*
 * Binds each glyph that the dialogs draw to a fixed size once, at module level, so a render gets
 * the same component every time and React doesn't mount the icon anew.
 */
import {
  ArrowRight,
  Check,
  ChevronLeft,
  CircleAlert,
  Download,
  File,
  Info,
  Lock,
  X,
} from 'lucide-react';
import { icon } from '../icons/icon';

export const CheckIcon = icon(Check, 13);
export const AlertIcon = icon(CircleAlert, 15);
export const InfoIcon = icon(Info, 15);
export const FileIcon = icon(File, 12);
export const LockIcon = icon(Lock, 11);
export const BackChevronIcon = icon(ChevronLeft, 12);

export const DownloadIcon = icon(Download, 19);
export const UpToDateIcon = icon(Check, 19);
export const VersionArrowIcon = icon(ArrowRight, 15, { color: 'var(--dim)' });
export const UpdateCloseIcon = icon(X, 14);
