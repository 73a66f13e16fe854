import type { KeyboardEvent } from 'react';
import type { Vec3 } from '../../../base/json';
import { listLights, updateLight } from '../../../document/manifest/lighting';
import { editManifest } from '../../../document/store/editManifest';
import { Tooltip } from '../../../ui/controls/Tooltip';
import { turnDirection } from '../../viewport/lights/handleGeometry';
import styles from './LightingEditor.module.css';
import { formatNumberList } from './lightLabels';

/** What each arrow key adds, in steps: around the head, and up. */
const arrowSteps: Readonly<Record<string, readonly [around: number, up: number]>> = {
  ArrowRight: [1, 0],
  ArrowLeft: [-1, 0],
  ArrowUp: [0, 1],
  ArrowDown: [0, -1],
};

interface LightAimProps {
  readonly id: string;
  readonly direction: Vec3;
}

/** Says where the light comes from, and turns it for those who can't drag its handle. */
export function LightAim({ id, direction }: LightAimProps) {
  const turn = (event: KeyboardEvent) => {
    const steps = arrowSteps[event.key];
    if (!steps) return;
    event.preventDefault();
    const degrees = event.shiftKey ? 15 : 5;
    editManifest((manifest) => {
      const light = listLights(manifest).find((other) => other.id === id);
      if (!light) return manifest;
      const aimed = turnDirection(light.direction, steps[0] * degrees, steps[1] * degrees);
      return updateLight(manifest, id, { direction: aimed });
    });
  };
  return (
    <Tooltip text="Arrow keys move the light around the head, Shift in larger steps">
      {/* biome-ignore lint/a11y/useSemanticElements: a fieldset can't take the focus */}
      <div
        role="group"
        aria-label="Light direction"
        // biome-ignore lint/a11y/noNoninteractiveTabindex: arrow keys work in here
        tabIndex={0}
        className={styles.aim}
        onKeyDown={turn}
      >
        aims from {formatNumberList(direction)}
      </div>
    </Tooltip>
  );
}
