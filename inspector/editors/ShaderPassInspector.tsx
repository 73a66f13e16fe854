/*
 * Looks up the selected pass in the manifest by the row's pointer and shows its settings, preceded
 * by placement controls when the pass has them. Both sections get the pass for reading and the
 * pointer for addressing it, along with the means to edit.
 */
import { nonEmptyStringOr } from '../../base/json';
import type { ChainPass } from '../../document/filterManifest';
import { getAtPointer } from '../../document/manifest/pointer';
import type { EditorProps } from '../inspectorContext';
import { OverlayPlacementSection } from '../passes/OverlayPlacementSection';
import { hasOverlayPlacement } from '../passes/overlayPlacement';
import { PassSettings } from '../passes/PassSettings';
import { InspectorBody } from '../pieces/InspectorBody';
import { InspectorHeader } from '../pieces/InspectorHeader';
import { NoteText } from '../pieces/NoteText';

/** A shader of the chain: its values, and the reactions that drive them. */
export function ShaderPassInspector({ row, ctx }: EditorProps) {
  const pointer = row.source.path;
  // The cast checks nothing about the shape; only absence is handled below. The row's pointer can
  // outlive the pass it names, and the branch keeps the later reads of pass from failing.
  const pass = getAtPointer(ctx.manifest, pointer) as ChainPass | undefined;
  if (!pass) {
    return (
      <InspectorBody>
        <InspectorHeader title={row.title} detail="Shader pass missing" />
        <NoteText>The selected pass no longer exists in the manifest.</NoteText>
      </InspectorBody>
    );
  }
  return (
    <InspectorBody>
      <InspectorHeader title={row.title} detail={nonEmptyStringOr(pass.shaderFile, pass.id)} />
      {hasOverlayPlacement(pass) && (
        <OverlayPlacementSection pass={pass} passPointer={pointer} edit={ctx.edit} />
      )}
      <PassSettings pass={pass} pointer={pointer} ctx={ctx} />
    </InspectorBody>
  );
}
