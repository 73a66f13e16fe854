/*
 * Draws a panel that folds and unfolds when its header is pressed, and that can be dragged by a
 * grip if it was given a starting position. The component keeps the open state, while the drag
 * hook keeps the position and listens on the window only during a drag. A search query hides the
 * panel when the title lacks it and unfolds the panel when the title contains it.
 */
import { ChevronRight, GripVertical } from 'lucide-react';
import { type MouseEvent, type ReactNode, useEffect, useRef, useState } from 'react';
import { icon } from '../icons/icon';
import { classNames } from './classNames';
import styles from './FloatingPanel.module.css';

const ChevronIcon = icon(ChevronRight, 13);
const GripIcon = icon(GripVertical, 13);

interface Position {
  readonly x: number;
  readonly y: number;
}

interface FloatingPanelProps {
  readonly title: string;
  readonly children: ReactNode;
  readonly defaultOpen?: boolean;
  /** Places the panel in its area, in px, and lets it be dragged. */
  readonly defaultPosition?: Position;
  /** The edge that a panel without a position keeps to. */
  readonly side?: 'left' | 'right';
  /** Hides the panel unless its title contains this. */
  readonly searchQuery?: string;
  readonly id?: string;
}

/** A titled, collapsible panel over the classic editor's stage. */
export function FloatingPanel(props: FloatingPanelProps) {
  const { title, children, defaultOpen = true, defaultPosition, side = 'left' } = props;
  const { searchQuery = '', id } = props;
  const [open, setOpen] = useState(defaultOpen);
  const { position, dragging, beginDrag } = useDraggedPosition(defaultPosition);

  // Every title contains the empty string, so without a query the panel is found.
  const found = title.toLowerCase().includes(searchQuery.toLowerCase());
  // Runs when the query or the match changes, so a panel folded by hand stays folded while the
  // same query stands.
  useEffect(() => {
    if (searchQuery && found) setOpen(true);
  }, [searchQuery, found]);
  // Comes after all hooks, which React needs in the same order on every render. The component
  // stays mounted, so a hidden panel returns where it was dragged to.
  if (!found) return null;

  return (
    <section
      id={id}
      aria-label={title}
      className={classNames(styles.panel, dragging && styles.dragging)}
      style={position ? { left: position.x, top: position.y } : { [side]: 16 }}
    >
      {/* biome-ignore lint/a11y/noStaticElementInteractions: the button inside takes the keys */}
      <header className={styles.header} onClick={() => setOpen(!open)}>
        {position && (
          // biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: for the pointer only
          <span
            className={styles.grip}
            onMouseDown={beginDrag}
            onClick={(event) => event.stopPropagation()}
          >
            <GripIcon />
          </span>
        )}
        <button type="button" aria-expanded={open} className={styles.toggle}>
          <ChevronIcon className={styles.chevron} />
          {title}
        </button>
      </header>
      <div className={classNames(styles.fold, !open && styles.closed)} inert={!open}>
        <div className={styles.body}>
          <div className={styles.content}>{children}</div>
        </div>
      </div>
    </section>
  );
}

/**
 * The starting position is read on the first render only; a later change to it does not move the
 * panel.
 */
function useDraggedPosition(initial: Position | undefined) {
  const [position, setPosition] = useState(initial);
  const [dragging, setDragging] = useState(false);
  // Where inside the panel the pointer took hold, as a distance from the panel's top left corner.
  const grabbedAt = useRef({ x: 0, y: 0 });

  // Listens on the window because a fast pointer can leave the grip during a drag.
  useEffect(() => {
    if (!dragging) return;
    const move = ({ clientX, clientY }: globalThis.MouseEvent) =>
      setPosition({ x: clientX - grabbedAt.current.x, y: clientY - grabbedAt.current.y });
    const release = () => setDragging(false);
    window.addEventListener('mousemove', move);
    window.addEventListener('mouseup', release);
    return () => {
      window.removeEventListener('mousemove', move);
      window.removeEventListener('mouseup', release);
    };
  }, [dragging]);

  const beginDrag = (event: MouseEvent) => {
    if (!position) return;
    event.preventDefault();
    // With the panel at x 100 and a press at 130 this keeps 30, so a pointer at 150 puts the panel
    // at 120 and it does not jump to the pointer.
    grabbedAt.current = { x: event.clientX - position.x, y: event.clientY - position.y };
    setDragging(true);
  };

  return { position, dragging, beginDrag };
}
