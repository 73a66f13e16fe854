import { asList, asObject, isObject } from '../../base/json';
import { pluralize } from '../../base/pluralize';
import type { FilterManifest } from '../../document/filterManifest';
import { chainPasses } from '../../document/parameters/indexParameterUses';
import { modelEntries } from '../reactions/reactionLabels';
import { PanelSection } from './PanelSection';
import { SummaryCard } from './SummaryCard';

export function ReactionsSection({ manifest }: { readonly manifest: FilterManifest }) {
  return (
    <PanelSection
      title="Reactions"
      note={`${pluralize(countTriggers(manifest), 'trigger')} in this project`}
    >
      <SummaryCard title="What reacts to what" detail="the strip under the preview, in full" />
    </PanelSection>
  );
}

/** Those of shader passes and of material reveals, whatever their binding. */
function countTriggers(manifest: FilterManifest): number {
  const onPasses = chainPasses(manifest).flatMap(({ triggers }) => asList(triggers));
  const onMaterials = modelEntries(manifest)
    .flatMap(([, { material }]) => Object.values(asObject(material)))
    .filter((rule) => isObject(asObject(asObject(rule).dissolve).trigger));
  return onPasses.length + onMaterials.length;
}
