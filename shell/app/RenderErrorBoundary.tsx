/*
 * Catches what the children throw while React renders them and shows an alert in their place, with
 * the message and two ways on. React calls `getDerivedStateFromError` to switch the state and
 * `componentDidCatch` to log. `render` then chooses between children and alert, and a retry simply
 * renders the children again.
 */
import { Component, type ErrorInfo, type ReactNode } from 'react';
import { messageOf } from '../../base/messageOf';
import styles from './RenderErrorBoundary.module.css';

interface BoundaryState {
  /**
   * Can be undefined even after a failure, because code may throw any value. That is why
   * `hasFailed` decides and not this.
   */
  readonly error?: unknown;
  readonly hasFailed: boolean;
}

const sound: BoundaryState = { hasFailed: false };

/** Stands in for a view that cannot be drawn. It leans on nothing that may itself have failed. */
export class RenderErrorBoundary extends Component<
  { readonly children: ReactNode },
  BoundaryState
> {
  override state = sound;

  static getDerivedStateFromError(error: unknown): BoundaryState {
    return { error, hasFailed: true };
  }

  override componentDidCatch(error: unknown, { componentStack }: ErrorInfo): void {
    console.error('[app] render crash', error, componentStack);
  }

  override render(): ReactNode {
    const { error, hasFailed } = this.state;
    if (!hasFailed) return this.props.children;
    return (
      <div role="alert" className={styles.panel}>
        <h1 className={styles.title}>Something went wrong and the view stopped.</h1>
        <p className={styles.message}>{messageOf(error)}</p>
        <div className={styles.actions}>
          <button type="button" onClick={() => this.setState({ ...sound, error: undefined })}>
            Try to continue
          </button>
          <button type="button" className={styles.primary} onClick={() => location.reload()}>
            Reload
          </button>
        </div>
      </div>
    );
  }
}
