import { type ReactNode, useState } from 'react';
import styles from './Gallery.module.css';

/** One family of controls. */
export function Samples({ title, children }: { title: string; children: ReactNode }) {
  return (
    <section className={styles.group}>
      <h2>{title}</h2>
      <div>{children}</div>
    </section>
  );
}

/** Holds the value that a control edits. */
export function Live<T>(props: {
  initial: T;
  children: (value: T, setValue: (value: T) => void) => ReactNode;
}) {
  const [value, setValue] = useState(props.initial);
  return props.children(value, setValue);
}
