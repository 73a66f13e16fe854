/** Two decimals with their sign, which zero has none of. */
export function formatSignedValue(value: number): string {
  const text = value.toFixed(2);
  if (Number(text) === 0) return '0.00';
  return value > 0 ? `+${text}` : text;
}
