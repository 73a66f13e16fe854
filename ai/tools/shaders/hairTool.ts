/*
 * Switches hair segmentation on or off in the project store. Unusable mode, colour and intensity
 * values are replaced, not refused, so the call fails only without an open project.
 */
import { hexToUnitRgb } from '../../../base/colour';
import { clampFinite, type JsonObject } from '../../../base/json';
import type { AiToolResult } from '../../../bridge/aiRecords';
import { useProjectStore } from '../../../document/store/projectStore';
import { noProject, openProject } from '../openFilter';
import { hexColourIn } from '../toolArguments';

const usualTint = [0.6, 0.2, 0.8, 1];
const usualIntensity = 0.8;

export function setHairTool(args: JsonObject): AiToolResult {
  if (!openProject()) return noProject;
  const { setHairConfig } = useProjectStore.getState();
  // A missing value switches hair off too, unlike in setBackgroundShader.
  if (!args.enabled) {
    setHairConfig(null);
    return { ok: true, enabled: false };
  }
  const mode = args.mode === 'disappear' || args.mode === 'shader' ? args.mode : 'color';
  // Spreading false adds nothing, so the other modes carry no tint.
  setHairConfig({ enabled: true, mode, ...(mode === 'color' && tintIn(args)) });
  return {
    ok: true,
    enabled: true,
    mode,
    note: 'Hair segmentation on; hairMatte is now available to shaders.',
  };
}

function tintIn(args: JsonObject) {
  const colour = hexColourIn(args.color);
  const { r, g, b } = hexToUnitRgb(colour ?? '');
  // A given intensity that is no number becomes 0, not the usual 0.8; 1.5 becomes 1.
  return {
    color: colour ? [r, g, b, 1] : usualTint,
    intensity: Object.hasOwn(args, 'intensity')
      ? clampFinite(args.intensity, 0, 1)
      : usualIntensity,
  };
}
