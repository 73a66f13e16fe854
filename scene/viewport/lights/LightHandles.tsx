/*
 * Lists the manifest's lights while the editor shows them, and renders a handle for each. A
 * direction in the editor's preview goes before the stored one, which is how a handle follows a
 * drag although the manifest changes only at its end.
 */
import { useMemo } from 'react';
import { ownMember, type Vec3, vec3Or } from '../../../base/json';
import { listLights } from '../../../document/manifest/lighting';
import { useProjectStore } from '../../../document/store/projectStore';
import { lightColour } from '../../lightColour';
import { lightLabelForId } from '../../panels/lighting/lightLabels';
import { useLightsEditorStore } from '../../panels/lighting/lightsEditorStore';
import { useRedraw } from '../redraw';
import { LightHandle } from './LightHandle';

/** A handle for each of the filter's lights, while the author aims them. */
export function LightHandles() {
  useRedraw();
  const isShown = useLightsEditorStore((editor) => editor.visible);
  const preview = useLightsEditorStore((editor) => editor.preview);
  const manifest = useProjectStore(({ project }) => project?.manifest);
  // Without a project, or while the handles are hidden, the list is empty and nothing is rendered.
  const lights = useMemo(
    () => (manifest && isShown ? listLights(manifest) : []),
    [manifest, isShown],
  );
  // A light that is enabled but has an intensity of 0 or less is shown as off too.
  return lights.map(({ id, enabled, direction, intensity, color, temperatureK }, index) => (
    <LightHandle
      key={id}
      id={id}
      label={lightLabelForId(id, index)}
      direction={vec3Or<Vec3>(ownMember(preview, id), direction)}
      intensity={intensity}
      off={!enabled || intensity <= 0}
      colour={lightColour(color, temperatureK)}
    />
  ));
}
