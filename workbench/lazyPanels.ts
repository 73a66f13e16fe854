import type { ComponentType } from 'react';

type PanelModule = Readonly<Record<string, unknown>>;

/** Every panel that exists, each a part of the page that loads on its own. A new file joins by itself. */
export const lazyPanelModules: Readonly<Record<string, () => Promise<PanelModule>>> =
  Object.fromEntries(
    Object.entries(import.meta.glob<PanelModule>(['../src/panels/*.tsx', '!**/*.test.tsx'])).map(
      ([path, load]) => [path.slice(path.lastIndexOf('/') + 1, -'.tsx'.length), load],
    ),
  );

export function hasLazyPanel(name: string): boolean {
  return Object.hasOwn(lazyPanelModules, name);
}

export async function loadPanelModule<Module = PanelModule>(name: string): Promise<Module> {
  const load = hasLazyPanel(name) ? lazyPanelModules[name] : undefined;
  if (!load) throw new Error(`${name} has not been written yet`);
  return (await load()) as Module;
}

export function panelOf(name: string, { default: Panel }: PanelModule): ComponentType {
  if (!isComponent(Panel)) {
    throw new Error(`src/panels/${name} has no default-exported component`);
  }
  return Panel;
}

function isComponent(value: unknown): value is ComponentType {
  // `memo` and `forwardRef` make objects.
  return typeof value === 'function' || (typeof value === 'object' && value !== null);
}
