/** The platform's screen colour picker; `open` fails when the author cancels. */
export interface EyeDropper {
  open(): Promise<{ readonly sRGBHex: string }>;
}

export function getEyeDropper(): EyeDropper | null {
  const { EyeDropper } = globalThis as { EyeDropper?: new () => EyeDropper };
  return EyeDropper ? new EyeDropper() : null;
}
