import { useThree } from '@react-three/fiber';
import { useEffect, useState } from 'react';
import {
  ACESFilmicToneMapping,
  NoToneMapping,
  PMREMGenerator,
  ReinhardToneMapping,
  type ToneMapping,
  type WebGLRenderer,
} from 'three';
import { RoomEnvironment } from 'three/addons/environments/RoomEnvironment.js';
import { useRedraw } from '../redraw';

const toneMappings: ReadonlyMap<unknown, ToneMapping> = new Map([
  ['aces', ACESFilmicToneMapping],
  ['reinhard', ReinhardToneMapping],
]);

/** At full strength the room alone would wash the grey head out, lights or no lights. */
const roomBrightness = 0.5;

interface SceneEnvironmentProps {
  readonly toneMapping?: unknown;
}

/** What shiny materials reflect, and how brightness becomes colour. */
export function SceneEnvironment({ toneMapping = 'none' }: SceneEnvironmentProps) {
  const gl = useThree((state) => state.gl);
  const scene = useThree((state) => state.scene);
  const restarts = useCardRestarts(gl);

  // biome-ignore lint/correctness/useExhaustiveDependencies: each restart needs a new map
  useEffect(() => {
    const generator = new PMREMGenerator(gl);
    const room = new RoomEnvironment();
    const map = generator.fromScene(room, 0.04);
    room.dispose();
    const { environment, environmentIntensity } = scene;
    scene.environment = map.texture;
    scene.environmentIntensity = roomBrightness;
    return () => {
      scene.environment = environment;
      scene.environmentIntensity = environmentIntensity;
      map.dispose();
      generator.dispose();
    };
  }, [gl, scene, restarts]);

  useEffect(() => {
    const before = gl.toneMapping;
    gl.toneMapping = toneMappings.get(toneMapping) ?? NoToneMapping;
    return () => {
      gl.toneMapping = before;
    };
  }, [gl, toneMapping]);
  useRedraw();
  return null;
}

/** Counts how often the graphics card came back without what was drawn on it, as after a new driver. */
function useCardRestarts({ domElement }: WebGLRenderer): number {
  const [restarts, setRestarts] = useState(0);
  useEffect(() => {
    const count = () => setRestarts((before) => before + 1);
    domElement.addEventListener('webglcontextrestored', count);
    return () => domElement.removeEventListener('webglcontextrestored', count);
  }, [domElement]);
  return restarts;
}
