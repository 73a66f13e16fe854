export interface BrandMarkProps {
  /** Height in px. */
  readonly size?: number;
  /** The wide form with the name. */
  readonly lockup?: boolean;
}

/** The product's mark. */
export function BrandMark({ size = 18, lockup = false }: BrandMarkProps) {
  return (
    <img
      src={`${import.meta.env.BASE_URL}brand/kelvra-${lockup ? 'lockup' : 'mark'}.svg`}
      alt="Kelvra"
      height={size}
      width={lockup ? undefined : Math.round(size)}
      draggable={false}
    />
  );
}
