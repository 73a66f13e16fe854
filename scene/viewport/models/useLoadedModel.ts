import { use, useEffect } from 'react';
import { messageOf } from '../../../base/messageOf';
import { disposeModel, type LoadedModel, loadModel } from '../../rig/loadModel';

/** A model that can't be read is a result like any other: the rest of the scene stands. */
export type ModelResult = LoadedModel | { readonly failure: string };

interface CachedModel {
  readonly loading: Promise<ModelResult>;
  users: number;
}

const models = new WeakMap<Uint8Array, CachedModel>();

function cachedModel(bytes: Uint8Array): CachedModel {
  const known = models.get(bytes);
  if (known) return known;
  const loading = loadModel(bytes).catch((error) => ({ failure: messageOf(error) }));
  const model = { loading, users: 0 };
  models.set(bytes, model);
  return model;
}

/** Resolves once the stage can show the model. */
export async function whenModelLoaded(bytes: Uint8Array): Promise<void> {
  await cachedModel(bytes).loading;
}

/** Suspends until the model is there, and lets go of it with its last user. */
export function useLoadedModel(bytes: Uint8Array): ModelResult {
  const loaded = use(cachedModel(bytes).loading);
  useEffect(() => {
    const model = cachedModel(bytes);
    model.users += 1;
    return () => {
      model.users -= 1;
      if (model.users > 0) return;
      models.delete(bytes);
      if ('scene' in loaded) disposeModel(loaded.scene);
    };
  }, [bytes, loaded]);
  return loaded;
}
