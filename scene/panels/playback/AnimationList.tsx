/*
 * Lists the project's models, with the clips and the transport of one of them opened beneath its
 * name. Which row is open isn't kept here: a click on a name writes the model's id to the playback
 * store, and every row compares that id with its own, so opening one row closes another. The
 * opened parts take no props and read the store's clips, which fits only because they are drawn
 * inside the row of the selected model.
 */
import { ChevronRight, Eye, EyeOff, Square } from 'lucide-react';
import type { ProjectAsset } from '../../../document/projectRecord';
import { useProjectStore } from '../../../document/store/projectStore';
import { useAssetShown } from '../../../document/store/useAssetShown';
import { IconButton } from '../../../ui/controls/IconButton';
import { Tooltip } from '../../../ui/controls/Tooltip';
import { icon } from '../../../ui/icons/icon';
import styles from './AnimationList.module.css';
import { formatSeconds } from './formatClock';
import { PauseIcon, PlayIcon } from './playbackIcons';
import { useAnimationPlaybackStore } from './playbackStore';
import { useModelAssets } from './useModelAssets';

const ChevronIcon = icon(ChevronRight, 14);
const EyeIcon = icon(Eye, 14);
const HiddenIcon = icon(EyeOff, 14);
const StopIcon = icon(Square, 12, { fill: 'currentColor' });

/** The classic editor's list of models and their clips. */
export function AnimationList() {
  const models = useModelAssets();
  if (models.length === 0) return <p className={styles.empty}>No 3D models in project</p>;
  return (
    <section className={styles.list}>
      <h3 className={styles.title}>Animations</h3>
      <ul>
        {models.map((model) => (
          <ModelRow key={model.id} model={model} />
        ))}
      </ul>
    </section>
  );
}

/**
 * Subscribes to a yes or no instead of the id, so a new target redraws only the rows whose answer
 * changes. A click on the row that is already open doesn't close it: the store keeps the target
 * and its clips, but pauses and rewinds to 0.
 */
function ModelRow({ model }: { readonly model: ProjectAsset }) {
  const isTarget = useAnimationPlaybackStore(
    (playback) => playback.selectedAnimationModelId === model.id,
  );
  // Visibility lives in the project store, apart from the playback target, so hiding a model
  // leaves its row open and its clips in place.
  const isVisible = useAssetShown(model);
  const visibilityAction = isVisible ? 'Hide model' : 'Show model';
  return (
    <li data-target={isTarget} className={styles.model}>
      <div className={styles.row}>
        <Tooltip text={visibilityAction}>
          <IconButton
            label={visibilityAction}
            onClick={() => useProjectStore.getState().setAssetVisibility(model.id, !isVisible)}
          >
            {isVisible ? <EyeIcon /> : <HiddenIcon />}
          </IconButton>
        </Tooltip>
        <button
          type="button"
          aria-expanded={isTarget}
          className={styles.name}
          data-hidden={!isVisible}
          onClick={() => useAnimationPlaybackStore.getState().setSelectedAnimationModelId(model.id)}
        >
          <ChevronIcon className={styles.chevron} />
          {model.name}
        </button>
        {isTarget && <RowTransport />}
      </div>
      {isTarget && <Clips />}
    </li>
  );
}

/**
 * Stop also rewinds to 0, while pause keeps the time, so play goes on from there.
 */
function RowTransport() {
  const hasClips = useAnimationPlaybackStore((playback) => playback.clips.length > 0);
  const isPlaying = useAnimationPlaybackStore((playback) => playback.isPlaying);
  // The store's actions are made once and don't change, so they can be read without a
  // subscription.
  const { play, pause, stop } = useAnimationPlaybackStore.getState();
  if (!hasClips) return null;
  return (
    <>
      <Tooltip text="Stop">
        <IconButton label="Stop" onClick={stop}>
          <StopIcon />
        </IconButton>
      </Tooltip>
      <Tooltip text={isPlaying ? 'Pause' : 'Play'}>
        <IconButton label={isPlaying ? 'Pause' : 'Play'} onClick={isPlaying ? pause : play}>
          {isPlaying ? <PauseIcon /> : <PlayIcon />}
        </IconButton>
      </Tooltip>
    </>
  );
}

/**
 * Choosing another model empties the store's clips at once, and this text fills the gap until
 * setClips brings the new ones.
 */
function Clips() {
  const clips = useAnimationPlaybackStore((playback) => playback.clips);
  if (clips.length === 0) return <p className={styles.clip}>Loading animation clips...</p>;
  // Clips of one model may share a name, so the place in the list is the key.
  return clips.map(({ name, duration }, index) => (
    <p key={index} className={styles.clip}>
      {name} ({formatSeconds(duration)})
    </p>
  ));
}
