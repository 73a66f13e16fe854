/*
 * Stands beside the code and shows what the shader reads, above a count of what it may call.
 * Inputs and values get just the shader, so they can sit behind memo, while the lower section also
 * takes the actions of the workspace. The header and the brief are not made here: both buttons
 * call back to the parent.
 */
import { memo, useMemo } from 'react';
import { Button } from '../../../ui/controls/Button';
import { SectionLabel } from '../../../ui/modal/SectionLabel';
import { buildApiReference } from '../buildApiReference';
import type { EditedShader } from '../editedShader';
import { InputsSection } from './InputsSection';
import styles from './ShaderSidePanel.module.css';
import { ValuesSection } from './ValuesSection';

interface ShaderSidePanelProps {
  readonly shader: EditedShader;
  /**
   * Changes the label of the brief button and nothing else; the same callback adds a brief or
   * refreshes it.
   */
  readonly hasBrief: boolean;
  readonly onShowHeader: () => void;
  readonly onAddBrief: () => void;
}

/** What the shader reads, and what it may call. */
export function ShaderSidePanel({ shader, ...actions }: ShaderSidePanelProps) {
  // Wiring is given no callbacks, since the parent makes new ones at each drawing and they would
  // defeat its memo. It relies on the shader staying the same object between checks.
  return (
    <aside aria-label="What this shader reads" className={styles.panel}>
      <Wiring shader={shader} />
      <ReadableSection shader={shader} {...actions} />
    </aside>
  );
}

/** Drawn anew only with what it shows, not at every key. */
const Wiring = memo(({ shader }: { readonly shader: EditedShader }) => (
  <>
    <InputsSection shader={shader} />
    <ValuesSection shader={shader} />
  </>
));

function ReadableSection(props: ShaderSidePanelProps) {
  const { shader, hasBrief, onShowHeader, onAddBrief } = props;
  // Counted anew when the shader object changes. A section with 0 entries reads 'none', because 0
  // is falsy.
  const { sections } = useMemo(() => buildApiReference(shader), [shader]);
  return (
    <section className={styles.section}>
      <SectionLabel aside="Studio does it">What you can read here</SectionLabel>
      <p className={styles.text}>
        Studio writes a header into your file before it compiles and keeps it in step with the
        inputs and values above. It is a Studio step, not SDK syntax.
      </p>
      <ul className={styles.counts}>
        {sections.map(({ id, title, entries }) => (
          <li key={id}>
            {title}
            <span className={styles.count}>{entries.length || 'none'}</span>
          </li>
        ))}
      </ul>
      <Button onClick={onShowHeader}>Open the generated header</Button>
      <Button onClick={onAddBrief}>{hasBrief ? 'Refresh AI brief' : 'Add AI brief to file'}</Button>
      <p className={styles.text}>
        The AI brief is valid GLSL comments: it records the available API, values and connected
        files so the whole shader can be pasted into an AI prompt without guessing the SDK contract.
      </p>
    </section>
  );
}
