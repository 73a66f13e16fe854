/*
 * Draws the speed and repeat controls of a clip. The values are read from the clip's entry in the
 * manifest's assets and written back to that entry, not to a layer.
 */
import { asObject, finiteOr, ownMember } from '../../base/json';
import { joinPointer, mergeAtPointer } from '../../document/manifest/pointer';
import { SliderRow } from '../fields/SliderRow';
import { SwitchRow } from '../fields/SwitchRow';
import type { InspectorContext } from '../inspectorContext';

interface SequencePlaybackProps {
  /** The clip, whose settings every layer that shows it shares; none leaves the controls off. */
  readonly assetKey: string | undefined;
  readonly ctx: InspectorContext;
  readonly speedName: string;
  readonly speedHint?: string;
  readonly repeatName: string;
}

/** How fast a clip plays and whether it starts over. */
export function SequencePlayback(props: SequencePlaybackProps) {
  const { assetKey, ctx, speedName, speedHint, repeatName } = props;
  // Settings that the entry lacks show as 24 fps and as repeating: only a stored false turns the
  // switch off.
  const entry = asObject(ownMember(ctx.manifest.assets, assetKey ?? ''));
  const isOff = assetKey === undefined;
  // Without a clip there is no entry to write to, so a change is dropped here even though the
  // controls are disabled as well.
  const change = (patch: object) =>
    !isOff && ctx.edit((now) => mergeAtPointer(now, joinPointer('/assets', assetKey), patch));
  return (
    <>
      <SliderRow
        label="Speed"
        name={speedName}
        hint={speedHint}
        min={1}
        max={60}
        step={1}
        disabled={isOff}
        value={finiteOr(entry.fps, 24)}
        format={(fps) => `${fps} fps`}
        onChange={(fps) => change({ fps })}
      />
      <SwitchRow
        label="Repeat"
        name={repeatName}
        hint="Loops until the filter stops."
        checked={entry.loop !== false}
        disabled={isOff}
        onChange={(loop) => change({ loop })}
      />
    </>
  );
}
