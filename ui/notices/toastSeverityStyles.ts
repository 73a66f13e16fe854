/*
 * Maps each severity to the icon, colours and name that its card shows. The `Record` type makes a
 * severity without an entry a type error, so the card can look one up without a fallback.
 */
import { CircleAlert, CircleCheck, Info } from 'lucide-react';
import type { ReactNode } from 'react';
import { type IconProps, icon } from '../icons/icon';
import type { ToastSeverity } from './toastRecord';

interface ToastSeverityStyle {
  readonly Icon: (props: IconProps) => ReactNode;
  readonly iconColour: string;
  readonly frameColour: string;
  /**
   * Lower-cased for the tooltip of the card's button: "Error" gives "Dismiss error".
   */
  readonly label: string;
}

export const toastSeverityStyles: Readonly<Record<ToastSeverity, ToastSeverityStyle>> = {
  success: {
    Icon: icon(CircleCheck),
    iconColour: 'var(--good)',
    frameColour: 'color-mix(in srgb, var(--good) 45%, transparent)',
    label: 'Success',
  },
  info: {
    Icon: icon(Info),
    iconColour: 'var(--accent)',
    frameColour: 'var(--edge)',
    label: 'Info',
  },
  error: {
    Icon: icon(CircleAlert),
    iconColour: 'var(--bad)',
    frameColour: 'color-mix(in srgb, var(--bad) 55%, transparent)',
    label: 'Error',
  },
};
