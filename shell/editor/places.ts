import { loadPanelModule } from '../store/lazyPanels';

/** A page-wide store, as far as the shell reads it. */
export interface ReadableStore<State> {
  getState(): State;
  subscribe(listener: () => void): () => void;
}

/**
 * What the shell needs of parts that are more than a panel. Each is a module of "src/panels" under
 * the name given here, which merely re-exports these from where the part lives.
 */
export interface Places {
  SceneView: typeof import('../../src/panels/SceneView');
  LivePreview: typeof import('../../src/panels/LivePreview');
  FaceMask: typeof import('../../src/panels/FaceMask');
}

export type ScenePlace = Places['SceneView'];

export type LivePreviewState = ReturnType<Places['LivePreview']['useLivePreview']['getState']>;

/** Loads one of these parts; undefined while nobody has written it. */
export function loadPlace<Name extends keyof Places>(
  name: Name,
): Promise<Places[Name] | undefined> {
  return loadPanelModule<Places[Name]>(name);
}
