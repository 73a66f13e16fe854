/*
 * Turns a light's settings into a hex colour and a separate intensity. The tint and the warmth of
 * its temperature are multiplied as linear values, scaled until the brightest channel is full, and
 * only then encoded as sRGB.
 */
import { clampUnit, unitRgbToHex } from '../base/colour';
import { clampFinite, type Vec3 } from '../base/json';

export function srgbToLinear(channel: number): number {
  const c = clampUnit(channel);
  return c <= 0.04045 ? c / 12.92 : ((c + 0.055) / 1.055) ** 2.4;
}

export function linearToSrgb(channel: number): number {
  const c = clampUnit(channel);
  return c <= 0.0031308 ? 12.92 * c : 1.055 * c ** (1 / 2.4) - 0.055;
}

/** The colour of a glowing black body, after Tanner Helland's fit of its curve. */
export function kelvinToLinearRgb(kelvin: number): Vec3 {
  // The fit works in hundreds of kelvin, so 6600 K becomes 66, where its branches meet. Green then
  // comes to about 255.6, which srgbToLinear holds to 1.
  const t = clampFinite(kelvin, 1000, 40000) / 100;
  const red = t <= 66 ? 255 : 329.698727446 * (t - 60) ** -0.1332047592;
  const green =
    t <= 66
      ? 99.4708025861 * Math.log(t) - 161.1195681661
      : 288.1221695283 * (t - 60) ** -0.0755148492;
  // Up to 19 the blue is set to zero, as the logarithm would go negative there and has no finite
  // value at 10.
  const blue = t >= 66 ? 255 : t <= 19 ? 0 : 138.5177312231 * Math.log(t - 10) - 305.0447927307;
  return [srgbToLinear(red / 255), srgbToLinear(green / 255), srgbToLinear(blue / 255)];
}

/**
 * Falls off with distance itself, not its square. The lower bound of 0.05 rules out division by
 * zero and caps the result at 320.
 */
export const lightIntensity = (strength: number, distance: number): number =>
  clampFinite(strength, 0, 16) / clampFinite(distance, 0.05, 100);

/** A light's colour at full brightness: how bright it shines is its intensity's matter alone. */
export function lightColour(colour: Vec3, kelvin: number): string {
  const warmth = kelvinToLinearRgb(kelvin);
  const linear = colour.map((channel, i) => srgbToLinear(channel) * warmth[i]!);
  // The small floor keeps a black light from dividing by zero, so it stays black.
  const brightest = Math.max(...linear, 0.0001);
  const [r = 0, g = 0, b = 0] = linear.map((channel) => linearToSrgb(channel / brightest));
  return unitRgbToHex(r, g, b);
}
