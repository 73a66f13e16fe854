/** "Glow Strength" becomes "glowStrength". What else is no identifier stays and is refused later. */
export function headerSymbolFromName(name: string): string {
  return name
    .trim()
    .toLowerCase()
    .replace(/ (.)/gs, (_, next: string) => next.toUpperCase());
}
