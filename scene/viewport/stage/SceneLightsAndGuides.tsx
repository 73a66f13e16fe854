import { Grid } from '@react-three/drei';
import {
  asList,
  asObject,
  finiteOr,
  type JsonObject,
  ownMember,
  type Vec3,
  vec3Or,
} from '../../../base/json';
import { lightingDefaults } from '../../../document/manifest/lighting';
import { lightColour, lightIntensity } from '../../lightColour';
import { useLightsEditorStore } from '../../panels/lighting/lightsEditorStore';
import { AxisLines } from './AxisLines';

interface SceneLightsAndGuidesProps {
  readonly showGrid?: boolean;
  readonly showAxes?: boolean;
  /** The filter's lighting block. */
  readonly lighting?: JsonObject;
}

export function SceneLightsAndGuides(props: SceneLightsAndGuidesProps) {
  const { showGrid = true, showAxes = true, lighting } = props;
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

const sceneAxes = [
  { label: '+X (10cm)', colour: '#ff0000' },
  { label: '+Y (10cm)', colour: '#00ff00' },
  { label: '+Z (10cm)', colour: '#0088ff' },
];

interface SceneLight {
  readonly id: string;
  readonly position: Vec3;
  readonly intensity: number;
  readonly colour?: string;
}

/** For a filter that says nothing about light. */
const plainLighting = {
  ambientIntensity: 0.6,
  keyDirection: [1, 1, 1],
  keyIntensity: 0.8,
  fillDirection: [-1, 0.5, -1],
  fillIntensity: 0.4,
} as const satisfies Partial<typeof lightingDefaults>;

function SceneLights({ lighting }: { readonly lighting?: JsonObject }) {
  const isEdited = useLightsEditorStore((editor) => editor.visible);
  const preview = useLightsEditorStore((editor) => editor.preview);
  const defaults = lighting || isEdited ? lightingDefaults : plainLighting;
  const listed = asList(lighting?.lights);
  const lights = listed.length > 0 ? listed.map(readLight) : readKeyAndFill(lighting, defaults);
  return (
    <>
      <ambientLight intensity={finiteOr(lighting?.ambientIntensity, defaults.ambientIntensity)} />
      {lights.map(({ id, position, intensity, colour = '#ffffff' }, index) => (
        <directionalLight
          key={index}
          position={[...(vec3Or(ownMember(preview, id), undefined) ?? position)]}
          intensity={intensity}
          color={colour}
        />
      ))}
    </>
  );
}

function readLight(light: unknown, index: number): SceneLight {
  const { id, enabled, direction, intensity, distance, color, temperatureK } = asObject(light);
  return {
    id: typeof id === 'string' && id !== '' ? id : `light-${index}`,
    position: vec3Or(direction, [0, 0, 1]),
    intensity:
      enabled === false ? 0 : lightIntensity(finiteOr(intensity, 1), finiteOr(distance, 1)),
    colour: lightColour(vec3Or(color, [1, 1, 1]), finiteOr(temperatureK, 6500)),
  };
}

function readKeyAndFill(
  lighting: JsonObject | undefined,
  defaults: Pick<typeof lightingDefaults, keyof typeof plainLighting>,
): SceneLight[] {
  const [key, fill] = [asObject(lighting?.key), asObject(lighting?.fill)];
  return [
    {
      id: 'key',
      position: vec3Or(key.direction, defaults.keyDirection),
      intensity: finiteOr(key.intensity, defaults.keyIntensity),
    },
    {
      id: 'fill',
      position: vec3Or(fill.direction, defaults.fillDirection),
      intensity: finiteOr(fill.intensity, defaults.fillIntensity),
    },
  ];
}
