import type { LucideIcon, LucideProps } from 'lucide-react';
import type { ReactNode } from 'react';

export interface IconProps {
  /** Width and height in px. */
  readonly size?: number;
  readonly className?: string;
}

type StrokedIcon = (props: IconProps) => ReactNode;

/** The kit's line weight on a glyph of the icon library, at the size this icon is mostly drawn. */
export function icon(Glyph: LucideIcon, defaultSize = 16, extra?: LucideProps): StrokedIcon {
  return function Icon({ size = defaultSize, className }) {
    return (
      <Glyph
        size={size}
        strokeWidth={1.8}
        className={className}
        aria-hidden
        focusable={false}
        {...extra}
      />
    );
  };
}
