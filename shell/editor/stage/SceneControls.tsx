/*
 * Provides the stage header's controls for the 3D view: the backdrop choice and three buttons.
 * Both components work on stores that belong to the loaded scene module, which they get as a prop
 * instead of importing it, so the header doesn't pull in the 3D code. Values are subscribed to for
 * display, while actions are fetched from the store when needed.
 */
import { IconButton } from '../../../ui/controls/IconButton';
import { Select } from '../../../ui/controls/Select';
import { Tooltip } from '../../../ui/controls/Tooltip';
import type { AppParts } from '../../../workbench/appParts';
import { FaceGuideIcon, FitViewIcon, LightsIcon } from '../shellIcons';
import { useReadableStore } from '../useReadableStore';
import styles from './Stage.module.css';

interface SceneProps {
  /**
   * Must already be loaded, because the stores are read without a check; Stage renders these
   * controls only once it has the module.
   */
  readonly scene: AppParts['SceneView'];
}

/** What stands behind the 3D scene. */
export function BackdropSelect({ scene }: SceneProps) {
  const value = useReadableStore(scene.useViewportStore, (store) => store.viewportBackground, '');
  return (
    <Select
      aria-label="Backdrop"
      className={styles.backdrop}
      value={value}
      options={scene.VIEWPORT_BACKGROUNDS}
      onChange={scene.useViewportStore.getState().setViewportBackground}
    />
  );
}

interface SceneButtonsProps extends SceneProps {
  /**
   * Held by Stage rather than a scene store, since the button here and the outline in SceneView
   * both need it.
   */
  readonly hasFaceGuide: boolean;
  readonly setFaceGuide: (isOn: boolean) => void;
}

export function SceneButtons({ scene, hasFaceGuide, setFaceGuide }: SceneButtonsProps) {
  // The same flag opens the lighting editor over the scene, so pressing the button shows or hides
  // that too.
  const areLightsShown = useReadableStore(
    scene.useLightsEditorStore,
    (store) => store.visible,
    false,
  );
  return (
    <div className={styles.buttons}>
      <Tooltip text="Frame the scene again">
        <IconButton
          label="Fit to view"
          onClick={() => scene.useViewportStore.getState().requestFit()}
        >
          <FitViewIcon />
        </IconButton>
      </Tooltip>
      <Tooltip text="Show the 3D lights so you can aim them in the view">
        <IconButton
          label="Lights"
          selected={areLightsShown}
          onClick={() => scene.useLightsEditorStore.getState().setVisible(!areLightsShown)}
        >
          <LightsIcon />
        </IconButton>
      </Tooltip>
      <Tooltip text="A dashed outline showing where a face is expected">
        <IconButton
          label="Face guide"
          selected={hasFaceGuide}
          onClick={() => setFaceGuide(!hasFaceGuide)}
        >
          <FaceGuideIcon />
        </IconButton>
      </Tooltip>
    </div>
  );
}
