/*
 * Remembers which rule is being edited and corrects that choice during render when the asset or
 * the rules change. A picked target stays put when the rules change; an unpicked one moves to the
 * first rule once its own is absent.
 */
import { useState } from 'react';
import { asObject } from '../../../base/json';
import { allMaterialsKey, type MaterialRules } from '../../materialFx';

interface TargetChoice {
  readonly target: string;
  /** The author chose it; otherwise it follows the rules that there are. */
  readonly isPicked: boolean;
  readonly assetName: string;
  readonly rules: MaterialRules | undefined;
}

/** Which rule the panel edits, when its host doesn't say. */
export function useMaterialTarget(assetName: string, rules: MaterialRules | undefined) {
  const [choice, setChoice] = useState<TargetChoice>(() => ({
    target: allMaterialsKey,
    isPicked: false,
    assetName,
    rules,
  }));
  let current = choice;
  if (assetName !== current.assetName) {
    // Compared before the choice is reset, as the reset wipes both values.
    const isMoved = current.isPicked || current.target !== allMaterialsKey;
    current = { target: allMaterialsKey, isPicked: false, assetName, rules };
    if (isMoved) current = followRules(current);
  } else if (rules !== current.rules) {
    current = followRules({ ...current, rules });
  }
  // Setting state during render makes React render again at once. The new choice holds the current
  // asset and rules, so the next pass finds nothing to change and the loop ends.
  if (current !== choice) setChoice(current);
  const pick = (target: string) => setChoice({ ...current, target, isPicked: true });
  return [current.target, pick] as const;
}

/**
 * Unpicked "*" with only a rule for Glass becomes Glass. With no rules, or when the target has
 * one, the same object is returned.
 */
function followRules(choice: TargetChoice): TargetChoice {
  const keys = Object.keys(asObject(choice.rules));
  return choice.isPicked || keys.length === 0 || keys.includes(choice.target)
    ? choice
    : { ...choice, target: keys[0]! };
}
