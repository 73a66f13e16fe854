/*
 * Lays out a warp choice and one signed slider for each shown reshape parameter, plus a button
 * that opens the separate 2D editor. Controls read their part of the beauty state with useBeauty
 * and write through change, which takes a function from the old state to the new. The chosen warp
 * feeds back into the sliders: it decides which are disabled and what their hints say.
 */
import { Button } from '../../../ui/controls/Button';
import { SegmentedControl } from '../../../ui/controls/SegmentedControl';
import { openReshapeEditor } from '../../reshape/reshapeSession';
import { defaultBeautyState, defaultReshapeEngine } from '../beautyState';
import { type ReshapeParameter, reshapeKeys, reshapeParameters } from '../reshapeParameters';
import styles from './BeautyPanel.module.css';
import { BeautyNote, BeautySection } from './BeautySection';
import { BeautySlider } from './BeautySlider';
import { useBeauty, useBeautyEditing } from './beautyEditing';

/**
 * The values are text, so WarpChoice turns the engine number into a string on the way in and back
 * into 1 or 2 on the way out.
 */
const reshapeWarpOptions = [
  { value: '2', label: 'Head mesh (new)' },
  { value: '1', label: 'Classic' },
] as const;

/** The depths, whose effect a picture from the front hardly shows. */
const hiddenReshapeIds: ReadonlySet<number> = new Set([30, 31, 32, 33, 34, 35, 36, 37, 38]);
/**
 * Hides sliders, not settings: the parameters from noseTipDepth (30) to browsDepth (38) keep their
 * keys in the state, and ResetSliders still counts and clears them.
 */
const shownParameters = reshapeParameters.filter(({ id }) => !hiddenReshapeIds.has(id));

export function ReshapeTab() {
  return (
    <>
      <BeautySection
        title="Reshape"
        keys="reshape · signed, 0 is untouched"
        action={<ResetSliders />}
      >
        <WarpChoice />
        {shownParameters.map((parameter) => (
          <ReshapeSlider key={parameter.key} parameter={parameter} />
        ))}
      </BeautySection>
      <BeautySection
        title="2D Face Reshape (custom features)"
        keys="metadata.faceReshape2d · additive"
      >
        <p className={styles.text}>
          Draw bloat, shrink and drag features on a template face; each becomes a slider from 0 to
          100. They are built on the face landmarks, symmetric, and stored apart from the sliders
          above.
        </p>
        <div>
          <Button onClick={openReshapeEditor}>Open 2D reshape editor…</Button>
        </div>
      </BeautySection>
      <BeautyNote>
        Every slider works both ways; its hint tells which way is above zero. Several sliders on one
        feature ease off once the skin would distort: mouth and nose share the skin above the lip,
        and the brows share theirs with the forehead. A single slider is never eased off. Ranges
        differ (eye ±1.3, nose size ±0.5, mouth width ±0.7), because the mesh warp accepts no more.
      </BeautyNote>
    </>
  );
}

/**
 * An unset engine counts as not classic. WarpChoice shows defaultReshapeEngine in that case, so
 * the two agree as long as that default is not 1.
 */
const useIsClassic = () => useBeauty((state) => state.reshapeEngine === 1);

function WarpChoice() {
  const { change } = useBeautyEditing();
  // The default is for display; the state keeps no engine of its own until a choice is made.
  const engine = useBeauty((state) => state.reshapeEngine ?? defaultReshapeEngine);
  return (
    <>
      <SegmentedControl
        aria-label="Reshape warp"
        value={String(engine)}
        onChange={(value) =>
          change((state) => ({ ...state, reshapeEngine: value === '1' ? 1 : 2 }))
        }
        items={reshapeWarpOptions}
      />
      <p className={styles.text}>
        {engine === 1
          ? 'Classic: the original warp. The SDKs render the head mesh.'
          : 'Head mesh: the new warp (forehead moves the hairline, follows head tilt). Studio, iOS, Android and web render it.'}
      </p>
    </>
  );
}

/**
 * Replaces one key in a copy of the reshape values, so the other sliders keep theirs. Under the
 * classic warp a slider for the head mesh is disabled but its value stays in the state, ready for
 * a switch back.
 */
function ReshapeSlider({ parameter }: { readonly parameter: ReshapeParameter }) {
  const { key, label, maxAbs, headMeshOnly } = parameter;
  const { change } = useBeautyEditing();
  const value = useBeauty(({ reshape }) => reshape[key]);
  const isClassic = useIsClassic();
  return (
    <BeautySlider
      label={label}
      hint={hintOf(parameter, isClassic)}
      maxAbs={maxAbs}
      value={value}
      onChange={(next) =>
        change((state) => ({ ...state, reshape: { ...state.reshape, [key]: next } }))
      }
      disabled={headMeshOnly && isClassic}
    />
  );
}

/**
 * Adds to the hint where a parameter works. For browLength, the classic warp asks for a switch to
 * Head mesh, and the head mesh then brings the Studio preview text; browArch gets the head mesh
 * text there; lip keeps its plain hint under both.
 */
function hintOf({ hint, headMeshOnly, sdkPreviewOnly }: ReshapeParameter, isClassic: boolean) {
  if (!headMeshOnly) return hint;
  // Comes before the preview check, since under the classic warp neither kind can be used.
  if (isClassic) return `${hint} Switch the warp to Head mesh to use this.`;
  return sdkPreviewOnly
    ? `${hint} Studio preview only: not in the iOS, Android or web SDKs until it has been hand-tested.`
    : `${hint} Head mesh only: Studio, iOS, Android and web.`;
}

function ResetSliders() {
  const { change } = useBeautyEditing();
  // Goes through all keys, hidden ones included, so a depth from a loaded project keeps the button
  // enabled although no slider shows it. A missing value counts as zero.
  const isOff = useBeauty(({ reshape }) => reshapeKeys.every((key) => !reshape[key]));
  // Resets the slider values alone; the chosen warp stays.
  return (
    <Button
      reasonOnHover
      variant="quiet"
      disabled={isOff}
      disabledReason="Every slider is already at zero."
      onClick={() => change((state) => ({ ...state, reshape: defaultBeautyState().reshape }))}
    >
      Reset every slider
    </Button>
  );
}
