/*
 * Shows a notice in place of its children once one of them throws while rendering, and logs the
 * error with its component stack. Nothing here clears the failure, so the children get another try
 * only when the boundary is mounted anew, as after a change of the `key` that `LazyPanel` gives
 * it.
 */
import { Component, type ErrorInfo, type ReactNode } from 'react';
import { messageOf } from '../../base/messageOf';
import { EmptyState } from '../../ui/controls/EmptyState';
import styles from './PanelNotice.module.css';

interface PanelErrorBoundaryProps {
  /** The panel's title. */
  readonly name: string;
  /** The panel is a low bar: the notice takes one line. */
  readonly isBar?: boolean;
  readonly children: ReactNode;
}

interface Failure {
  readonly error?: unknown;
  /**
   * Kept apart from `error` because anything can be thrown, even `undefined`, which would
   * otherwise look like no failure.
   */
  readonly hasFailed: boolean;
}

/** Keeps a panel that fails from taking the editor down. */
export class PanelErrorBoundary extends Component<PanelErrorBoundaryProps, Failure> {
  override state: Failure = { hasFailed: false };

  static getDerivedStateFromError(error: unknown): Failure {
    return { error, hasFailed: true };
  }

  override componentDidCatch(error: unknown, { componentStack }: ErrorInfo): void {
    console.error(`[shell] ${this.props.name} failed to render`, error, componentStack);
  }

  override render(): ReactNode {
    const { error, hasFailed } = this.state;
    if (!hasFailed) return this.props.children;
    const title = `${this.props.name} could not render`;
    const message = messageOf(error);
    if (this.props.isBar) {
      return (
        <p className={styles.line}>
          {title}: {message}
        </p>
      );
    }
    return (
      <div className={styles.notice}>
        <EmptyState title={title} hint={message} />
      </div>
    );
  }
}
