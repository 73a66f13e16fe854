/*
 * Lights the scene and draws its grid and axis lines. The filter's lighting block is read twice,
 * once for the simple ambient, key and fill values and once for a list of lights. Entries in the
 * list take the place of key and fill, while the ambient light comes from the simple values either
 * way. The store of the lights editor has a say too: its being open changes the defaults, and its
 * preview can override the direction of a light by id.
 */
import { Grid } from '@react-three/drei';
import { type JsonObject, ownMember, type Vec3, vec3Or } from '../../../base/json';
import {
  type Lighting,
  type LightRecord,
  lightingDefaults,
  readLighting,
  readLightList,
} from '../../../document/manifest/lighting';
import { lightColour, lightIntensity } from '../../lightColour';
import { useLightsEditorStore } from '../../panels/lighting/lightsEditorStore';
import { useRedraw } from '../redraw';
import { AxisLines } from './AxisLines';

interface SceneLightsAndGuidesProps {
  readonly showGrid?: boolean;
  readonly showAxes?: boolean;
  /** The filter's lighting block. */
  readonly lighting?: JsonObject;
}

export function SceneLightsAndGuides(props: SceneLightsAndGuidesProps) {
  const { showGrid = true, showAxes = true, lighting } = props;
  useRedraw();
  return (
    <>
      <SceneLights lighting={lighting} />
      {showGrid && (
        <Grid
          args={[40, 40]}
          position={[0, -10, 0]}
          cellSize={1}
          cellThickness={0.5}
          cellColor="#444444"
          sectionSize={5}
          sectionThickness={1}
          sectionColor="#666666"
          fadeDistance={100}
        />
      )}
      {showAxes && <AxisLines length={10} labelAt={11} labelSize={12} axes={sceneAxes} />}
    </>
  );
}

/**
 * Ten units are labelled 10 cm, so one unit is a centimetre: the grid has a line for each
 * centimetre, a heavier one every five, and lies 10 cm below the origin.
 */
const sceneAxes = [
  { label: '+X (10cm)', colour: '#ff0000' },
  { label: '+Y (10cm)', colour: '#00ff00' },
  { label: '+Z (10cm)', colour: '#0088ff' },
];

/** For a filter that says nothing about light. */
const plainLighting: Lighting = {
  ...lightingDefaults,
  ambientIntensity: 0.6,
  keyDirection: [1, 1, 1],
  keyIntensity: 0.8,
  fillDirection: [-1, 0.5, -1],
  fillIntensity: 0.4,
};

function SceneLights({ lighting }: { readonly lighting?: JsonObject }) {
  const isEdited = useLightsEditorStore((editor) => editor.visible);
  const preview = useLightsEditorStore((editor) => editor.preview);
  useRedraw();
  // The plain lighting holds only while there is neither a lighting block nor an open editor. An
  // empty block is truthy and so already gets the other defaults.
  const defaults = lighting || isEdited ? lightingDefaults : plainLighting;
  const simple = readLighting({ lighting }, defaults);
  const listed = readLightList({ lighting });
  const lights = listed.length > 0 ? listed.map(sceneLight) : keyAndFill(simple);
  return (
    <>
      <ambientLight intensity={simple.ambientIntensity} />
      {lights.map(({ id, direction, intensity, colour }, index) => (
        <directionalLight
          key={index}
          position={[...vec3Or<Vec3>(ownMember(preview, id), direction)]}
          intensity={intensity}
          color={colour}
        />
      ))}
    </>
  );
}

/**
 * A light that is switched off stays in the list with intensity 0. The number of lights, which
 * three.js builds into its shaders, therefore doesn't change when one is toggled.
 */
const sceneLight = ({ id, enabled, direction, color, ...light }: LightRecord) => ({
  id,
  direction,
  intensity: enabled ? lightIntensity(light.intensity, light.distance) : 0,
  colour: lightColour(color, light.temperatureK),
});

/**
 * Gives key and fill the same shape as listed lights, so that both are drawn by one loop. The
 * preview is looked up under these ids. Directions serve as positions: a directional light shines
 * from there towards its target, by default the origin, so their length has no effect.
 */
const keyAndFill = (lighting: Lighting) => [
  {
    id: 'key',
    direction: lighting.keyDirection,
    intensity: lighting.keyIntensity,
    colour: '#ffffff',
  },
  {
    id: 'fill',
    direction: lighting.fillDirection,
    intensity: lighting.fillIntensity,
    colour: '#ffffff',
  },
];
