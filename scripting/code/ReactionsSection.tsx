/*
 * Puts the project's reaction count in the section's note, above a card with fixed text.
 */
import { pluralize } from '../../base/pluralize';
import { useLayerReactionCount, useReactions } from '../reactions/useReactions';
import { PanelSection } from './PanelSection';
import { SummaryCard } from './SummaryCard';

export function ReactionsSection() {
  const onLayers = useLayerReactionCount();
  // Automatic reactions are left out, and those on layers are added: 3 reactions of which 1 is
  // automatic, plus 2 on layers, give 4.
  const count = useReactions().filter(({ automatic }) => !automatic).length + onLayers;
  return (
    <PanelSection title="Reactions" note={`${pluralize(count, 'reaction')} in this project`}>
      <SummaryCard title="What reacts to what" detail="the strip under the preview, in full" />
    </PanelSection>
  );
}
