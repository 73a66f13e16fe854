import { type ReactNode, useCallback, useLayoutEffect, useRef, useState } from 'react';
import { createPortal } from 'react-dom';
import { create } from 'zustand';
import styles from './DockPortal.module.css';
import type { DockPanelId } from './dockPanels';

interface DockPanelTargets {
  readonly targets: Readonly<Partial<Record<DockPanelId, HTMLElement | null>>>;
  /** Panels that lie behind another tab. */
  readonly covered: Readonly<Partial<Record<DockPanelId, boolean>>>;
  setTarget(id: DockPanelId, element: HTMLElement | null): void;
  setCovered(id: DockPanelId, isCovered: boolean): void;
}

/** The containers of the dock panels that are open now. */
export const dockPanelTargets = create<DockPanelTargets>()((set) => ({
  targets: {},
  covered: {},
  setCovered: (id, isCovered) =>
    set(({ covered }) => ({ covered: { ...covered, [id]: isCovered } })),
  setTarget: (id, element) => set(({ targets }) => ({ targets: { ...targets, [id]: element } })),
}));

export const useDockTarget = (panelId: DockPanelId) =>
  dockPanelTargets((store) => store.targets[panelId] ?? null);

export const useIsInFront = (panelId: DockPanelId) =>
  dockPanelTargets(({ targets, covered }) => Boolean(targets[panelId]) && !covered[panelId]);

/** The inside of a dock panel whose content is sent there through a `DockPortal`. */
export function DockTarget({ panelId }: { readonly panelId: DockPanelId }) {
  const register = useCallback(
    (element: HTMLElement | null) => dockPanelTargets.getState().setTarget(panelId, element),
    [panelId],
  );
  return <div ref={register} className={styles.target} />;
}

interface DockPortalProps {
  readonly panelId: DockPanelId;
  /** The docking layout is on; otherwise the content stays where it is. */
  readonly active: boolean;
  readonly children: ReactNode;
}

/**
 * Its content lives in one element that moves, so that whatever was typed there outlasts every change
 * of the layout. While the dock panel is closed, the element is nowhere on the page.
 */
export function DockPortal({ panelId, active, children }: DockPortalProps) {
  const [content] = useState(() => {
    const element = document.createElement('div');
    element.className = styles.content ?? '';
    return element;
  });
  const place = useRef<HTMLDivElement>(null);
  const target = useDockTarget(panelId);
  useLayoutEffect(() => {
    const parent = active ? target : place.current;
    if (parent) parent.append(content);
    else content.remove();
  }, [active, target, content]);
  return (
    <>
      <div ref={place} className={styles.content} />
      {createPortal(children, content)}
    </>
  );
}
