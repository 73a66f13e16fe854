/*
 * Lets the author pick what a full-frame shader reads beside its main input. The rows come from
 * the resources offered at the draft's attach point, and each change goes through onEdit, so the
 * draft stays the single source for every checkbox. The frame delay is edited in place once a
 * history resource is on. A badge beside each row tells whether the resource is available at that
 * placement or needs a newer SDK.
 */
import type { ProjectAsset } from '../../document/projectRecord';
import { AlwaysIncludedRow } from '../../ui/modal/AlwaysIncludedRow';
import { CheckboxRow } from '../../ui/modal/CheckboxRow';
import { SectionLabel } from '../../ui/modal/SectionLabel';
import { ToneBadge } from '../../ui/modal/ToneBadge';
import type { EditDraft } from '../draft/draftEdits';
import { withResource } from '../draft/draftEdits';
import { attachPointForPlacement } from '../draft/placements';
import { isResourceAvailableAt, resourceOfPlacement, resourcesOfferedAt } from '../draft/resources';
import type { ShaderDraft, ShaderPlacement, ShaderResource } from '../draft/shaderDraft';
import { DraftInputs } from './DraftInputs';
import { HistoryDelayControl } from './HistoryDelayControl';
import styles from './ShaderWizard.module.css';

interface ResourceChoiceProps {
  readonly draft: ShaderDraft;
  readonly assets: readonly ProjectAsset[];
  readonly onEdit: EditDraft;
}

/** What a full-frame shader reads beside its main input. */
export function ResourceChoice({ draft, assets, onEdit }: ResourceChoiceProps) {
  const { attach, resources, history } = draft;
  // Both history resources share one delay. Its control hangs below the histMask row for either of
  // them, so it appears once even when both are on, and also when just hist is.
  const readsHistory = resources.hist || resources.histMask;
  return (
    <section>
      <SectionLabel>What else it can read</SectionLabel>
      {resourcesOfferedAt(attach).map(({ key, label, note }) => (
        <div key={key}>
          <CheckboxRow
            checked={resources[key] === true}
            disabled={key === resourceOfPlacement(attach)}
            onChange={(isOn) => onEdit((current) => withResource(current, key, isOn))}
            label={label}
            note={note}
            badge={<ResourceBadge resource={key} placement={attach} />}
          />
          {key === 'histMask' && readsHistory && (
            <HistoryDelayControl
              history={history}
              onChange={(next) => onEdit((current) => ({ ...current, history: next }))}
            />
          )}
        </div>
      ))}
      <AlwaysIncludedRow label="Time and frame size" note="always there" />
      <AlwaysIncludedRow label="The values you declare" note="listed below" />
      <DraftInputs draft={draft} assets={assets} onEdit={onEdit} />
      <p className={styles.text}>
        {attach === 'post'
          ? 'Over everything, several of these need the newer runtime — the shared binder gives post-3D the same inputs pre-3D already has. Studio switches capabilities on in the manifest; the export check confirms each platform.'
          : 'Turning one on costs performance, and Studio switches the capability on in the manifest for you. The export check confirms each platform.'}
      </p>
    </section>
  );
}

/**
 * These get no badge whatever the placement, since ResourceBadge returns before it looks at
 * availability.
 */
const withoutBadge: readonly ShaderResource[] = ['img', 'vid', 'hand', 'trig'];

interface ResourceBadgeProps {
  readonly resource: ShaderResource;
  readonly placement: ShaderPlacement;
}

/**
 * The checks run from the strongest statement to the weakest, and the first match wins. At post,
 * for example, img gives no badge, cam gives "Newer SDK", and face gets the pose badge provided
 * that it is available there at all.
 */
function ResourceBadge({ resource, placement }: ResourceBadgeProps) {
  if (withoutBadge.includes(resource)) return null;
  const isPost = placement === 'post';
  // No uniform stands for these, and nothing connects them after the 3D stage.
  const isUnbound = isPost && (resource === 'fb' || resource === 'cam');
  // Availability is asked by attach point, not by placement, hence the conversion. The unbound
  // case is tested beside it because it holds for post whatever the availability lookup says.
  if (isUnbound || !isResourceAvailableAt(resource, attachPointForPlacement(placement))) {
    return <ToneBadge tone="gate">Newer SDK</ToneBadge>;
  }
  // Reached when face is available at post, so this badge narrows the claim to the pose instead of
  // the whole resource.
  if (isPost && resource === 'face') {
    return <ToneBadge tone="gate">Pose needs newer SDK</ToneBadge>;
  }
  // Whatever was not held back above counts as available, including a resource added later without
  // a rule of its own.
  return <ToneBadge>available</ToneBadge>;
}
