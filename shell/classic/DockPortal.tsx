import { type ReactNode, useCallback } from 'react';
import { createPortal } from 'react-dom';
import { create } from 'zustand';
import styles from './DockPortal.module.css';
import type { DockTargetId } from './dockPanels';

interface DockPanelTargets {
  readonly targets: Readonly<Partial<Record<DockTargetId, HTMLElement | null>>>;
  setTarget(id: DockTargetId, element: HTMLElement | null): void;
}

/** The containers of the dock panels that are open now. */
export const dockPanelTargets = create<DockPanelTargets>()((set) => ({
  targets: {},
  setTarget: (id, element) => set(({ targets }) => ({ targets: { ...targets, [id]: element } })),
}));

/** The inside of a dock panel whose content is sent there through a `DockPortal`. */
export function DockTarget({ panelId }: { readonly panelId: DockTargetId }) {
  const register = useCallback(
    (element: HTMLElement | null) => dockPanelTargets.getState().setTarget(panelId, element),
    [panelId],
  );
  return <div ref={register} className={styles.target} />;
}

interface DockPortalProps {
  readonly panelId: DockTargetId;
  /** The docking layout is on; otherwise the content stays where it is. */
  readonly active: boolean;
  readonly children: ReactNode;
}

export function DockPortal({ panelId, active, children }: DockPortalProps) {
  const target = dockPanelTargets((store) => store.targets[panelId]);
  if (!active) return children;
  return target ? createPortal(children, target) : null;
}
