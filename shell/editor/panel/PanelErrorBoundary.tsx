/*
 * Shows its children until one throws while rendering, then puts a notice with the panel's name
 * and the error's message in their place. React takes the new state from the static method and
 * calls the other hook to log the component stack.
 */
import { Component, type ErrorInfo, type ReactNode } from 'react';
import { EmptyState } from '../../../ui/controls/EmptyState';
import styles from './PanelNotice.module.css';

interface PanelErrorBoundaryProps {
  /** The panel's title. */
  readonly name: string;
  readonly children: ReactNode;
}

interface Failure {
  readonly error?: unknown;
  /**
   * Kept apart from the error, since undefined can be thrown too.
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
    // Nothing here sets hasFailed back: only a fresh mount shows the children again.
    if (!hasFailed) return this.props.children;
    return (
      <div className={styles.notice}>
        <EmptyState
          title={`${this.props.name} could not render`}
          hint={error instanceof Error ? error.message : String(error)}
        />
      </div>
    );
  }
}
