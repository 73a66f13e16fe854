/*
 * Sums up one model as a read-only table, followed by a fixed list of things that the inspector
 * does not offer. The figures come from the manifest entry and two props, not from the model's own
 * data. Nothing here edits the manifest.
 */
import { asList, asObject, finiteOr } from '../../base/json';
import { DetailsList } from '../pieces/DetailsList';
import { InspectorSection } from '../pieces/InspectorSection';
import { NoteText } from '../pieces/NoteText';
import { PlannedList } from '../pieces/PlannedList';
import type { ModelProps } from './modelProps';

interface DetailsTabProps extends Pick<ModelProps, 'entry'> {
  /**
   * An empty name shows as a dash.
   */
  readonly fileName: string;
  /**
   * Left out when the object is not in the package. Only a missing value brings up that wording;
   * an empty string would show as blank.
   */
  readonly packed?: string;
}

/**
 * Fixed text that does not depend on the model, so it is kept outside the component.
 */
const planned = [
  {
    title: 'Pinning to a face landmark',
    detail:
      'The engine knows two origins on the face, the nose tip and the canonical centre, and takes no other landmark by name. A nine-way pin would have nothing behind it.',
  },
  {
    title: '“Follows” the head or the finger',
    detail:
      'An object on a face already rides the whole head, and one on a hand its segment. There is no second key that could choose between them.',
  },
  {
    title: 'Visible in the preview and the export',
    detail:
      'Studio can hide an object in its own viewport. The manifest has no per-object enable, so hiding it here would not change the package.',
  },
  {
    title: 'Meshes, shapes, clips and bone count',
    detail:
      'These stand in the model’s file and not in the manifest. Files knows the file; the counts arrive with model inspection.',
  },
];

/** What there is to know about the object. */
export function DetailsTab({ entry, fileName, packed }: DetailsTabProps) {
  // These are the keys of the manifest's material rules, not the materials that the model
  // declares. With no rules the row says “from the model”.
  const materials = Object.keys(asObject(entry.material));
  const chains = asList(asObject(entry.springBones).chains).length;
  // A shape counts only if its list holds something: with one binding under the first shape and an
  // empty list under the second, the count is 1.
  const bound = Object.values(asObject(entry.blendshapes)).filter(
    (bindings) => asList(bindings).length > 0,
  ).length;
  return (
    <>
      <InspectorSection title="This model" keys="assets">
        <DetailsList
          rows={[
            { label: 'File', value: fileName || '—' },
            { label: 'Packed', value: packed ?? 'not in the package' },
            { label: 'Draw order', value: String(finiteOr(entry.renderOrder, 0)) },
            { label: 'Materials', value: materials.join(', ') || 'from the model' },
            { label: 'Spring chains', value: chains > 0 ? String(chains) : 'none' },
            { label: 'Shapes bound', value: `${bound > 0 ? bound : 'none yet'} — see Shapes` },
          ]}
        />
        <NoteText>
          The preview meter at the top of the stage shows what this object is costing right now.
        </NoteText>
      </InspectorSection>
      <PlannedList title="More on this object" pill="In the revamp" items={planned} />
    </>
  );
}
