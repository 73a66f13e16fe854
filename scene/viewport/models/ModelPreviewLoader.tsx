/*
 * Turns one project asset into something on stage. The outer component lets through only a model
 * with bytes; the inner one loads them and shows either the preview or a label with the reason for
 * the failure. Loading suspends, so a Suspense boundary has to stand above.
 */
import { pinPlacement } from '../../geometry/pinPlacement';
import { SceneLabel } from '../stage/SceneLabel';
import styles from '../stage/SceneLabel.module.css';
import { ModelPreview } from './ModelPreview';
import type { ShownModel } from './shownModels';
import { useLoadedModel } from './useLoadedModel';

interface ModelPreviewLoaderProps extends ShownModel {
  readonly enableGizmo?: boolean;
  readonly isSelected?: boolean;
  readonly showPhysicsDebug?: boolean;
  /** The author clicked it. */
  readonly onPick?: () => void;
}

/** A model of the project on stage; one that can't be read says so in its place. */
export function ModelPreviewLoader(props: ModelPreviewLoaderProps) {
  const { type, data } = props.asset;
  // The check needs a component of its own: ReadModel calls its hook without condition and counts
  // on bytes being there.
  return type === 'model' && data ? <ReadModel {...props} data={data} /> : null;
}

function ReadModel(props: ModelPreviewLoaderProps & { readonly data: Uint8Array }) {
  const { data, enableGizmo = true, isSelected = false, showPhysicsDebug = false } = props;
  const { asset, faceAnchor } = props;
  const loaded = useLoadedModel(data);
  if ('failure' in loaded) {
    return (
      <SceneLabel centred position={pinPlacement(faceAnchor).position} className={styles.failure}>
        <strong>{asset.name} can't be shown</strong> {loaded.failure}
      </SceneLabel>
    );
  }
  return (
    <ModelPreview
      {...props}
      loaded={loaded}
      hasGizmo={enableGizmo && isSelected}
      showPhysicsDebug={showPhysicsDebug}
    />
  );
}
