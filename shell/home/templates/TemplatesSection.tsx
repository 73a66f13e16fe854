/*
 * Draws the template gallery and narrows it in two steps. The first leaves out the fixture
 * packages unless they are asked for, and the second applies the search text and the chosen
 * category. Counts and category choices come from the result of the first step, the cards from the
 * second. The search and category are kept in the home screen's store, while the fixture switch is
 * local to this component.
 */
import { type Ref, useState } from 'react';
import type { ContentKind } from '../../../document/stack/projectContents';
import type { TemplateEntry } from '../../../import/templates/templateCatalogue';
import { Button } from '../../../ui/controls/Button';
import { SearchField } from '../../../ui/controls/SearchField';
import { SegmentedControl } from '../../../ui/controls/SegmentedControl';
import { useHomeScreen } from '../homeScreen';
import sectionStyles from '../Section.module.css';
import { SectionHeader } from '../SectionHeader';
import { EmptyProjectCard, TemplateCard } from './TemplateCard';
import styles from './TemplatesSection.module.css';
import {
  isHandAuthored,
  templateCategoryChips,
  templateMatchesQuery,
  templatesEmptyNote,
  templatesLead,
} from './templateRows';

interface TemplatesSectionProps {
  readonly templates: readonly TemplateEntry[];
  /**
   * Goes to the search field, which is drawn only when `templates` isn't empty, so there may be no
   * input behind it.
   */
  readonly searchRef: Ref<HTMLInputElement>;
  readonly onUseTemplate: (template: TemplateEntry) => void;
  /**
   * Narrowed to `'blank'` because the empty card is the one way here to start without a template.
   */
  readonly onNewProject: (startingPoint: 'blank') => void;
}

/** The gallery of filters that ship with the program. */
export function TemplatesSection(props: TemplatesSectionProps) {
  const { templates, searchRef, onUseTemplate, onNewProject } = props;
  const query = useHomeScreen((home) => home.templateQuery);
  // Null stands for all categories; the control shows it as `'all'` and turns that back into null
  // on a change.
  const filter = useHomeScreen((home) => home.templateFilter);
  const { setTemplateQuery, setTemplateFilter } = useHomeScreen.getState();
  // Starts at false whenever the section is mounted anew.
  const [showsFixtures, setShowsFixtures] = useState(false);

  const handAuthored = templates.filter(isHandAuthored);
  const visible = showsFixtures ? templates : handAuthored;
  // Counted before the search and category are applied, so the numbers hold still while the author
  // types. The control appears from two categories up, since one would offer no choice.
  const categories = templateCategoryChips(visible);
  // Both tests must pass. With three `face` and two `colour` templates visible, the filter `face`
  // and a query matching one of each leave one card, and the status line reads 1 of 5.
  const shown = visible.filter(
    (template) =>
      templateMatchesQuery(template, query) && (!filter || template.category === filter),
  );
  // Based on the totals, not on `visible`, so the note stays when the fixtures are switched on.
  const emptyNote = templatesEmptyNote(templates.length, handAuthored.length);
  // Ten templates of which seven are hand-authored give 3; at 0 the line with the switch isn't
  // drawn.
  const fixtureCount = templates.length - handAuthored.length;

  return (
    <section aria-labelledby="templates-title" className={sectionStyles.section}>
      <SectionHeader title="Templates" titleId="templates-title" lead={templatesLead}>
        {templates.length > 0 && (
          <SearchField
            searchRef={searchRef}
            label="Search templates"
            placeholder={`Search ${visible.length} templates`}
            value={query}
            onChange={setTemplateQuery}
          />
        )}
      </SectionHeader>
      {emptyNote && <p className={styles.note}>{emptyNote}</p>}
      {categories.length > 1 && (
        <div className={sectionStyles.filters}>
          <SegmentedControl
            aria-label="Filter templates"
            items={[
              { value: 'all', label: `All ${visible.length}` },
              ...categories.map(({ id, label, count }) => ({
                value: id,
                label: `${label} ${count}`,
              })),
            ]}
            value={filter ?? 'all'}
            onChange={(value) => setTemplateFilter(value === 'all' ? null : (value as ContentKind))}
          />
        </div>
      )}
      <p role="status" className={sectionStyles.hidden}>
        {shown.length} of {visible.length} templates shown.
      </p>

      <ul className={styles.grid}>
        <EmptyProjectCard onStart={() => onNewProject('blank')} />
        {shown.map((template) => (
          <TemplateCard key={template.path} template={template} onUse={onUseTemplate} />
        ))}
      </ul>
      {visible.length > 0 && shown.length === 0 && (
        <p className={sectionStyles.empty}>Nothing matches that search.</p>
      )}

      {fixtureCount > 0 && (
        <p className={styles.fixtures}>
          {showsFixtures
            ? `Showing the ${fixtureCount} engine fixture packages. They exist to exercise the SDK, not to start a filter.`
            : `${fixtureCount} engine fixture packages are hidden. They are real and openable, but written to pin SDK behaviour rather than to start a filter.`}
          <Button variant="quiet" onClick={() => setShowsFixtures(!showsFixtures)}>
            {showsFixtures ? 'Hide them' : 'Show them anyway'}
          </Button>
        </p>
      )}
    </section>
  );
}
