import { use, useEffect } from 'react';
import { disposeModel, type LoadedModel, loadModel } from './loadModel';

interface CachedModel {
  readonly loading: Promise<LoadedModel>;
  users: number;
}

const models = new WeakMap<Uint8Array, CachedModel>();

function cachedModel(bytes: Uint8Array): CachedModel {
  const known = models.get(bytes);
  if (known) return known;
  const model = { loading: loadModel(bytes), users: 0 };
  models.set(bytes, model);
  return model;
}

/** Suspends until the model is there, and lets go of it with its last user. */
export function useLoadedModel(bytes: Uint8Array): LoadedModel {
  const loaded = use(cachedModel(bytes).loading);
  useEffect(() => {
    const model = cachedModel(bytes);
    model.users += 1;
    return () => {
      model.users -= 1;
      if (model.users > 0) return;
      models.delete(bytes);
      disposeModel(loaded.scene);
    };
  }, [bytes, loaded]);
  return loaded;
}
