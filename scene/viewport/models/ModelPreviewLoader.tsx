import { Component, type ReactNode } from 'react';
import { messageOf } from '../../../base/messageOf';
import { pinPlacement } from '../../geometry/pinPlacement';
import { SceneLabel } from '../stage/SceneLabel';
import styles from '../stage/SceneLabel.module.css';
import { ModelPreview } from './ModelPreview';
import type { ShownModel } from './shownModels';

interface ModelPreviewLoaderProps extends ShownModel {
  readonly enableGizmo?: boolean;
  readonly isSelected?: boolean;
  readonly showPhysicsDebug?: boolean;
}

/** A model of the project on stage; one that can't be read says so in its place. */
export function ModelPreviewLoader(props: ModelPreviewLoaderProps) {
  const { enableGizmo = true, isSelected = false, showPhysicsDebug = false, ...model } = props;
  const { asset, faceAnchor } = model;
  if (asset.type !== 'model' || !asset.data) return null;
  return (
    <ModelBoundary data={asset.data} name={asset.name} faceAnchor={faceAnchor}>
      <ModelPreview
        {...model}
        data={asset.data}
        hasGizmo={enableGizmo && isSelected}
        showPhysicsDebug={showPhysicsDebug}
      />
    </ModelBoundary>
  );
}

interface ModelBoundaryProps {
  readonly data: Uint8Array;
  readonly name: string;
  readonly faceAnchor: unknown;
  readonly children: ReactNode;
}

interface ModelBoundaryState {
  readonly data: Uint8Array;
  readonly failure: string | null;
}

class ModelBoundary extends Component<ModelBoundaryProps, ModelBoundaryState> {
  override state: ModelBoundaryState = { data: this.props.data, failure: null };

  static getDerivedStateFromError(error: unknown): Partial<ModelBoundaryState> {
    return { failure: messageOf(error) };
  }

  /** Other bytes deserve another try. */
  static getDerivedStateFromProps(
    { data }: ModelBoundaryProps,
    state: ModelBoundaryState,
  ): ModelBoundaryState | null {
    return data === state.data ? null : { data, failure: null };
  }

  override render(): ReactNode {
    const { failure } = this.state;
    const { name, faceAnchor, children } = this.props;
    if (failure === null) return children;
    return (
      <SceneLabel centred position={pinPlacement(faceAnchor).position} className={styles.failure}>
        <strong>{name} can't be shown</strong> {failure}
      </SceneLabel>
    );
  }
}
