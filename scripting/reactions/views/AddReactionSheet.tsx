/*
 * Shows the dialog for adding a reaction, in up to two steps: the kind of reaction, then the thing
 * to put it on. The routes are worked out from the project in the store, and routeId alone tells
 * which step is shown. A kind with a single target skips the second step, and the script kind
 * hands over to a sheet of its own. The dialog closes after a choice only when applyReactionRoute
 * reports success, so a reaction that couldn't be added leaves it open.
 */
import { useMemo, useState } from 'react';
import { useProjectStore } from '../../../document/store/projectStore';
import { Button } from '../../../ui/controls/Button';
import { BackButton } from '../../../ui/modal/BackButton';
import { DialogCard } from '../../../ui/modal/DialogCard';
import { ModalOverlay } from '../../../ui/modal/ModalOverlay';
import { SectionLabel } from '../../../ui/modal/SectionLabel';
import { useFieldId } from '../../../ui/modal/useFieldId';
import { EventTemplateSheet } from '../../lua/views/EventTemplateSheet';
import { applyReactionRoute } from '../applyReactionRoute';
import {
  modelTargets,
  type ReactionRoute,
  type ReactionRouteId,
  type ReactionTarget,
  reactionRoutes,
} from '../reactionRoutes';
import styles from './AddReactionSheet.module.css';
import { ChoiceList } from './ChoiceList';
import { reactionKindColours } from './reactionKinds';

/**
 * Media shares the shader colour, and timeline takes a theme variable because it has no reaction
 * kind to borrow from. The Record type makes a missing route a compile error.
 */
const routeColours: Readonly<Record<ReactionRouteId, string>> = {
  material: reactionKindColours.material,
  shader: reactionKindColours.shader,
  media: reactionKindColours.shader,
  animation: reactionKindColours.animation,
  script: reactionKindColours.script,
  timeline: 'var(--ring)',
};

/** Asks what a new reaction controls, adds it and opens the place where its trigger is chosen. */
export function AddReactionSheet({ onClose }: { readonly onClose: () => void }) {
  const manifest = useProjectStore(({ project }) => project?.manifest ?? null);
  const assets = useProjectStore(({ project }) => project?.assets);
  // Without a manifest or assets there are no model targets, and the material and animation routes
  // show as blocked.
  const routes = useMemo(
    () => reactionRoutes(manifest, manifest && assets ? modelTargets(manifest, assets) : []),
    [manifest, assets],
  );
  // Null means the first step.
  const [routeId, setRouteId] = useState<ReactionRouteId | null>(null);
  /** Where the keyboard stands when the author comes back to the first step. */
  const [lastRouteId, setLastRouteId] = useState<ReactionRouteId>('material');
  // The id is kept rather than the route, so the targets shown in the second step are those of the
  // current project even if it changes while the dialog is open.
  const route = routes.find(({ id }) => id === routeId);
  const back = () => setRouteId(null);

  const choose = (chosen: ReactionRoute) => {
    const [only, ...others] = chosen.targets;
    // A lone target is applied at once. No targets at all, as with the script route, leaves only
    // undefined and falls through to the step change below. A lone target that is blocked doesn't
    // get here, since its route is then blocked and its row disabled.
    if (only && others.length === 0) {
      if (applyReactionRoute(chosen, only)) onClose();
      return;
    }
    // Kept apart from routeId, which going back resets to null, so the first step can still put
    // the focus on the row that was chosen.
    setLastRouteId(chosen.id);
    setRouteId(chosen.id);
  };

  // Checked before the frame is drawn: the script route has no targets, so the target step would
  // be an empty list.
  if (route?.id === 'script') {
    return (
      <EventTemplateSheet title="Handle an event in a script" onBack={back} onClose={onClose} />
    );
  }
  // The two steps are different components in the same place, so going back mounts the route list
  // afresh and startAt takes effect again. A blocked route shows its reason instead of its usual
  // body.
  return (
    <SheetFrame route={route} onBack={back} onClose={onClose}>
      {route ? (
        <TargetStep
          route={route}
          onChoose={(target) => applyReactionRoute(route, target) && onClose()}
        />
      ) : (
        <ChoiceList
          key="routes"
          label="What kind of reaction"
          startAt={routes.findIndex(({ id }) => id === lastRouteId)}
          onChoose={(index) => choose(routes[index]!)}
          choices={routes.map(({ id, title, body, tag, blocked }) => ({
            id,
            title,
            body: blocked ?? body,
            tag,
            chip: routeColours[id],
            isAccented: id === 'script',
            isBlocked: blocked !== undefined,
          }))}
        />
      )}
    </SheetFrame>
  );
}

interface TargetStepProps {
  readonly route: ReactionRoute;
  readonly onChoose: (target: ReactionTarget) => void;
}

function TargetStep({ route: { id, title, targets }, onChoose }: TargetStepProps) {
  // Rows are keyed by the target's index because refs may be missing or shared. The index that
  // onChoose receives is the row's position in targets, which can differ: a lone media layer at
  // index 1 of the manifest is row 0 here.
  return (
    <div className={styles.targets}>
      <SectionLabel aside={`${targets.length} to choose from`}>
        {id === 'shader' ? 'Which shader pass' : 'Which object'}
      </SectionLabel>
      <ChoiceList
        key={id}
        label={title}
        onChoose={(index) => onChoose(targets[index]!)}
        choices={targets.map((target) => ({
          id: String(target.index),
          title: target.label,
          body: target.note,
          tag: target.ref,
          isBlocked: target.isBlocked,
        }))}
      />
    </div>
  );
}

interface SheetFrameProps {
  /**
   * Undefined in the first step, which then has the general title and subtitle and no back button.
   */
  readonly route: ReactionRoute | undefined;
  readonly onBack: () => void;
  readonly onClose: () => void;
  readonly children: React.ReactNode;
}

function SheetFrame({ route, onBack, onClose, children }: SheetFrameProps) {
  // Links the overlay's accessible name to the title that the card draws, so both must get the
  // same id.
  const titleId = useFieldId();
  return (
    <ModalOverlay onClose={onClose} labelledBy={titleId}>
      <DialogCard
        width={660}
        scrollBody
        titleId={titleId}
        eyebrow={route && <BackButton onClick={onBack}>Add reaction</BackButton>}
        title={route?.title ?? 'Add reaction'}
        subtitle={
          route?.body ??
          'Choose what the trigger controls. Studio adds the reaction, then opens the settings where you choose its trigger.'
        }
        onClose={onClose}
        footer={
          <>
            <span className={styles.hint}>{footerHint(route)}</span>
            <Button variant="quiet" onClick={onClose}>
              Cancel
            </Button>
          </>
        }
      >
        {children}
      </DialogCard>
    </ModalOverlay>
  );
}

/**
 * The script route never gets here, because AddReactionSheet returns its own sheet before the
 * frame is drawn.
 */
function footerHint(route: ReactionRoute | undefined): string {
  if (!route) return 'Choose the trigger on the material or shader that owns the reaction.';
  return route.id === 'material' || route.id === 'shader'
    ? 'Selecting one adds the reaction and opens its trigger settings.'
    : 'Selecting one opens the settings where this behaviour belongs.';
}
