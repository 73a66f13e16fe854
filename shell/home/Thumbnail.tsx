/*
 * Shows a picture or, failing that, an icon for the kind of content, over a tint of that kind. It
 * is decoration for screen readers, so the name has to stand beside it.
 */
import { Music, StickyNote, Type } from 'lucide-react';
import { layerKindColors } from '../../document/stack/layerKindColors';
import type { ContentKind } from '../../document/stack/projectContents';
import { classNames } from '../../ui/controls/classNames';
import { icon } from '../../ui/icons/icon';
import {
  BoxIcon,
  HomeBrushIcon,
  HomeFaceIcon,
  HomeGamepadIcon,
  HomeImageIcon,
  HomeSlidersIcon,
} from './homeIcons';
import styles from './Thumbnail.module.css';

interface ThumbnailProps {
  /** Address of the picture; without one, the pattern hints at what the filter is about. */
  readonly picture?: string | null;
  readonly kind?: ContentKind | null;
  readonly className?: string;
}

/**
 * The satisfies clause makes a new ContentKind fail to compile until it has an icon here.
 */
const kindIcons = {
  face: HomeFaceIcon,
  model: BoxIcon,
  beauty: HomeBrushIcon,
  background: HomeImageIcon,
  colour: HomeSlidersIcon,
  overlay: icon(StickyNote),
  text: icon(Type),
  audio: icon(Music),
  game: HomeGamepadIcon,
} as const satisfies Record<ContentKind, unknown>;

/** Stands for a filter in lists and galleries. */
export function Thumbnail({ picture, kind, className }: ThumbnailProps) {
  // An empty picture string counts as no picture. With neither picture nor kind, a bare span
  // remains; the tint below depends on the kind alone and so stays under a picture.
  const Icon = kind && !picture ? kindIcons[kind] : undefined;
  const style = kind ? ({ '--tint': layerKindColors[kind] } as React.CSSProperties) : undefined;
  return (
    <span aria-hidden className={classNames(styles.thumbnail, className)} style={style}>
      {Icon && <Icon />}
      {picture && <img src={picture} alt="" loading="lazy" className={styles.picture} />}
    </span>
  );
}
