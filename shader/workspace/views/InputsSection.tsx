/*
 * Lists what the edited shader can read: its main input, the files connected to it and the
 * resources that are switched on. The placement chooses the file cards, and shaderResources
 * decides which of the other rows appear.
 */
import { SectionLabel } from '../../../ui/modal/SectionLabel';
import { SHADER_PLACEMENTS } from '../../draft/placements';
import { SHADER_RESOURCES } from '../../draft/resources';
import type { ShaderResource } from '../../draft/shaderDraft';
import type { EditedShader } from '../editedShader';
import { shaderResources } from '../shaderResources';
import { MaskInputs } from './MaskInputs';
import { PassInputs } from './PassInputs';
import styles from './ShaderSidePanel.module.css';

/** Pictures and clips have cards of their own. */
const shownResources: readonly ShaderResource[] = [
  'fb',
  'hist',
  'histMask',
  'person',
  'hair',
  'depth',
  'face',
  'hand',
];

/**
 * A shader that no pass runs, such as an orphan, gets no file cards unless it is the mask's. For a
 * mask the resource rows are empty too, as shaderResources returns none. The rows follow the order
 * of SHADER_RESOURCES, not of shownResources.
 */
export function InputsSection({ shader }: { readonly shader: EditedShader }) {
  const { attach, pass } = shader.entry;
  const resources = shaderResources(shader);
  return (
    <section className={styles.section}>
      <SectionLabel>Inputs</SectionLabel>
      <Resource label={SHADER_PLACEMENTS[attach].primary} note="main input" />
      {attach === 'mask' && <MaskInputs shader={shader} />}
      {attach !== 'mask' && pass && <PassInputs shader={shader} />}
      {SHADER_RESOURCES.filter(({ key }) => shownResources.includes(key) && resources[key]).map(
        ({ key, label, note }) => (
          <Resource key={key} label={label} note={note} />
        ),
      )}
    </section>
  );
}

function Resource({ label, note }: { readonly label: string; readonly note: string }) {
  return (
    <div className={styles.resource}>
      {label}
      <span className={styles.text}>{note}</span>
    </div>
  );
}
