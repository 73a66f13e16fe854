/** Digits after the decimal point in the number's shortest text. */
export function decimalsOf(value: number): number {
  const [mantissa = '', exponent = '0'] = String(value).split('e');
  const digits = mantissa.split('.')[1]?.length ?? 0;
  return Math.max(0, digits - Number(exponent));
}

/** The number to so many decimals, halves upwards, without floating-point noise. */
export function roundToDecimals(value: number, decimals: number): number {
  const shifted = Number(`${value}e${decimals}`);
  if (Number.isNaN(shifted)) return Number(value.toFixed(Math.min(decimals, 100)));
  return Number(`${Math.round(shifted)}e-${decimals}`);
}

/** The value on the grid of steps that starts at `min`, within the bounds. */
export function snapToStep(value: number, min: number, max: number, step: number): number {
  const onGrid = Math.round((value - min) / step) * step + min;
  const clamped = Math.min(Math.max(onGrid, min), max);
  // Fewer decimals than a bound has could round the value back out of the bounds.
  return roundToDecimals(clamped, Math.max(...[step, min, max].map(decimalsOf)));
}
