import type { ComponentProps } from 'react';
import { useShellUi } from '../../workbench/shellUi';

const dimensions = {
  railW: 'width',
  panelW: 'width',
  reactionsH: 'height',
  layersH: 'height',
} as const;

interface SizedRegionProps extends ComponentProps<'div'> {
  /** The shell's size that the region takes. */
  readonly size: keyof typeof dimensions;
}

/** A region that a splitter resizes. Only its frame is drawn anew: the content comes from outside. */
export function SizedRegion({ size, style, ...rest }: SizedRegionProps) {
  const pixels = useShellUi((shell) => shell[size]);
  return <div {...rest} style={{ ...style, [dimensions[size]]: pixels }} />;
}
