/*
 * Draws the stages of a frame as an ordered list of cards, from the camera to the output. It only
 * reads its props: the background card takes its lines from backgroundSteps, and the custom pass
 * lands before or after the overlay stage depending on its after3D flag. Cards of stages that do
 * work here get the active tone, and a stage that is off stays in the list with a note instead of
 * vanishing. Just the custom pass, when there is none, has no card.
 */
import { Camera, Layers, MonitorPlay, PersonStanding, Sparkles } from 'lucide-react';
import type { ReactNode } from 'react';
import type { ChainPass } from '../../../document/filterManifest';
import type { BackgroundSegmentationConfig } from '../../../document/manifest/backdrop';
import { icon } from '../../../ui/icons/icon';
import { backgroundSteps, hasRivalGrade } from './backgroundSteps';
import { PipelineStageCard } from './PipelineStageCard';
import styles from './PipelineStageView.module.css';

interface PipelineStageViewProps {
  /**
   * Absent means the same as disabled: the background card stays and says that the camera passes
   * through.
   */
  readonly config?: BackgroundSegmentationConfig;
  /**
   * Switches two lines of the overlay card, the face occluder and the 3D models.
   */
  readonly hasModels: boolean;
  readonly hasFaceMask: boolean;
  /**
   * At most one pass, so at most one of the cards 2b and 3b is drawn.
   */
  readonly customPass?: ChainPass;
}

/**
 * Created at module level to keep each icon the same component type from render to render.
 */
const CameraIcon = icon(Camera, 14);
const BackgroundIcon = icon(PersonStanding, 14);
const PassIcon = icon(Sparkles, 14);
const OverlayIcon = icon(Layers, 14);
const OutputIcon = icon(MonitorPlay, 14);

/** The stages of a frame, as this filter sets them up. */
export function PipelineStageView(props: PipelineStageViewProps) {
  const { config, hasModels, hasFaceMask, customPass } = props;
  // At most one of these two is set. A missing after3D counts as before 3D, and without a pass
  // both are undefined. The text of the overlay card also hangs on passBefore3D, because only a
  // pass that runs earlier is unable to draw over the models.
  const passBefore3D = customPass?.after3D ? undefined : customPass;
  const passAfter3D = customPass?.after3D ? customPass : undefined;
  return (
    <div className={styles.view}>
      <p>
        What runs each frame, in order. The overlay stage below the shader is fixed by the SDK and
        cannot be reordered.
      </p>
      <ol className={styles.stages}>
        <PipelineStageCard icon={<CameraIcon />} title="1 · Camera frame" tone="muted">
          <code>inputImageTexture</code>
        </PipelineStageCard>
        <BackgroundStage config={config} />
        {passBefore3D && (
          <PassStage title="2b · Custom shader pass" pass={passBefore3D}>
            <p>Full-frame GLSL, reads the stage above.</p>
            {passBefore3D.enableFeedback && (
              <p>
                <strong>Feedback on</strong> — samples its own previous frame, so trails and
                accumulation persist across frames. The only stage that can.
              </p>
            )}
          </PassStage>
        )}
        <PipelineStageCard icon={<OverlayIcon />} title="3 · Overlay stage (fixed)" tone="fixed">
          <ul className={styles.overlays}>
            <Overlay label="Face mask" isOn={hasFaceMask} />
            <Overlay label="Face occluder" isOn={hasModels} />
            <Overlay label="3D models" isOn={hasModels} />
          </ul>
          <p>
            Runs AFTER every pre-3D shader pass, so a LUT cannot grade 3D models
            {passBefore3D && ', and this custom pass cannot draw over them'}. A pass marked “after
            3D” runs below.
          </p>
        </PipelineStageCard>
        {passAfter3D && (
          <PassStage title="3b · Custom shader pass (after 3D)" pass={passAfter3D}>
            <p>
              Receives the composited frame — camera, face mask, occluder and 3D models — so it
              draws over all of them.
            </p>
            {passAfter3D.enableFeedback && (
              <p>
                <strong>Feedback on</strong> — samples its own previous frame.
              </p>
            )}
          </PassStage>
        )}
        <PipelineStageCard icon={<OutputIcon />} title="4 · Output" tone="muted">
          <p>Preview / recording / stream</p>
        </PipelineStageCard>
      </ol>
    </div>
  );
}

interface PassStageProps {
  readonly title: string;
  readonly pass: ChainPass;
  readonly children: ReactNode;
}

/**
 * The card for either position of the pass. A disabled pass keeps its card, but the note replaces
 * the children, so its feedback text goes too.
 */
function PassStage({ title, pass, children }: PassStageProps) {
  // Only an explicit false hides the pass: one without the field is running. The background below
  // is the other way round and needs an explicit true.
  const isShown = pass.enabled !== false;
  return (
    <PipelineStageCard icon={<PassIcon />} title={title} tone={isShown ? 'active' : 'muted'}>
      {isShown ? children : <p>Hidden — the picture passes straight through.</p>}
    </PipelineStageCard>
  );
}

/**
 * Has three faces: disabled, enabled without a step to show, and enabled with numbered steps. The
 * warning about rival grades can join the latter two, since it depends on the config and not on
 * the steps.
 */
function BackgroundStage({ config }: Pick<PipelineStageViewProps, 'config'>) {
  const isEnabled = config?.enabled === true;
  // Empty for a disabled config, hence the separate test of isEnabled before the note on a missing
  // shader. The labels can serve as keys because the rules for the colour grade exclude one
  // another, so no label comes twice.
  const steps = backgroundSteps(config);
  return (
    <PipelineStageCard
      icon={<BackgroundIcon />}
      title="2 · Background shader"
      tone={isEnabled ? 'active' : 'muted'}
    >
      {!isEnabled && <p>Disabled — the camera passes straight through.</p>}
      {isEnabled && steps.length === 0 && <p>Custom mode with no generated shader yet.</p>}
      {steps.map(({ label, detail }, place) => (
        <p key={label}>
          {place + 1}. <strong>{label}</strong> — {detail}
        </p>
      ))}
      {hasRivalGrade(config) && (
        <p className={styles.warning}>
          LUT and background paint both own this single shader slot — whichever you generate last
          wins. Turn on “Combine with background” in the Colour LUT section to run both.
        </p>
      )}
    </PipelineStageCard>
  );
}

/**
 * An overlay that is off keeps its line, dimmed and marked: “3D models — none”.
 */
function Overlay({ label, isOn }: { readonly label: string; readonly isOn: boolean }) {
  return <li className={isOn ? undefined : styles.off}>{isOn ? label : `${label} — none`}</li>;
}
