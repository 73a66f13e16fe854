/*
 * Binds lucide glyphs to a default size, and three of them to a colour, stroke width or fill, so
 * that the preview panels share ready components. A caller can still pass its own size, as the
 * panel header does with 17.
 */
import {
  AppWindow,
  Check,
  ChevronDown,
  Globe,
  Info,
  Pin,
  Play,
  Settings2,
  Smartphone,
  TriangleAlert,
  Wifi,
  WifiOff,
  X,
} from 'lucide-react';
import { icon } from '../ui/icons/icon';

export const WindowIcon = icon(AppWindow, 14);
export const BrowserIcon = icon(Globe, 14);
export const PhoneIcon = icon(Smartphone, 14);
export const SettingsIcon = icon(Settings2, 14);
export const FollowedIcon = icon(Check, 14, { color: 'var(--good)' });
export const PinIcon = icon(Pin, 14);
export const OpenIcon = icon(ChevronDown, 12, { strokeWidth: 2 });
export const SignalIcon = icon(Wifi, 14);
export const NoSignalIcon = icon(WifiOff, 14);
export const InfoIcon = icon(Info, 15);
export const CloseIcon = icon(X, 14);
export const RunIcon = icon(Play, 13, { fill: 'currentColor' });
export const FailedIcon = icon(TriangleAlert, 14);
