/*
 * Lays out the questions about a model, one row each for shapes, shape names, animation and
 * origin, along with rows that only inform. The inspection decides which rows ask: a model without
 * shapes or clips gets a sentence in place of a control. Answers aren't kept here. Each control
 * shows a value from the choices and reports a change of that one field through the caller's
 * function, which brings the new choices back as props.
 */
import type { ReactNode } from 'react';
import { pluralize } from '../../base/pluralize';
import { formatBytes } from '../../document/packageSize/formatBytes';
import type { ModelInspection } from '../../gltf/inspectGlbModel';
import { SegmentedControl } from '../../ui/controls/SegmentedControl';
import { SettingRow } from '../../ui/modal/SettingRow';
import styles from './ModelImportDialog.module.css';
import type { ModelChoices } from './useModelChoices';

interface ModelQuestionsProps {
  readonly fileName: string;
  readonly fileSize: number | undefined;
  readonly inspection: ModelInspection;
  readonly choices: ModelChoices;
  /**
   * Takes just the fields that change; the others keep their values.
   */
  readonly choose: (change: Partial<ModelChoices>) => void;
  /** In bytes. */
  readonly savedByAnimation: number;
  /**
   * In bytes too, counted for removing the shapes alone. Zero or less means there is no saving to
   * mention.
   */
  readonly savedByShapes: number;
}

/**
 * The origin row works the other way round from its field: its yes side is keeping the origin, so
 * recentres is negated both when shown and when changed. Shape names are asked about only for a
 * VRM that has shapes, since the names to convert come from its expressions.
 */
export function ModelQuestions(props: ModelQuestionsProps) {
  const { fileName, fileSize, inspection, choices, choose } = props;
  const { savedByAnimation, savedByShapes } = props;
  const { meshCount, morphCount, namedMorphCount, animationCount, isVrm } = inspection;
  const source = [fileName, pluralize(meshCount, 'mesh', 'meshes')];
  // The size is left out of the source line when it isn't known, with no gap or placeholder in its
  // stead.
  if (fileSize !== undefined) source.push(formatBytes(fileSize));
  return (
    <div>
      <SettingRow label="Source">
        <span className={styles.source}>{source.join(' · ')}</span>
      </SettingRow>
      {morphCount > 0 ? (
        <SettingRow
          label="Shapes"
          note={`${namedMorphCount} of ${morphCount} already carry a name, so face expressions can drive them. Bind them in the object's Shapes tab.${savingNote(savedByShapes)}`}
        >
          <YesOrNo
            label="Keep the model's shapes"
            yes={`Keep ${morphCount}`}
            no="Remove"
            value={choices.keepsShapes}
            onChange={(keepsShapes) => choose({ keepsShapes })}
          />
        </SettingRow>
      ) : (
        <Absent label="Shapes">
          None in this model. Export it again with shape keys if you want expressions to drive it.
        </Absent>
      )}
      {isVrm && morphCount > 0 && (
        <ShapeNames inspection={inspection} choices={choices} choose={choose} />
      )}
      {animationCount > 0 ? (
        <SettingRow
          label="Animation"
          note={`${pluralize(animationCount, 'clip')}. Pick which one plays, and how, in the object's Motion tab.${savingNote(savedByAnimation)}`}
        >
          <YesOrNo
            label="Keep the model's animation"
            yes={`Keep ${animationCount}`}
            no="Remove"
            value={choices.keepsAnimation}
            onChange={(keepsAnimation) => choose({ keepsAnimation })}
          />
        </SettingRow>
      ) : (
        <Absent label="Animation">
          No clips in this model. Motion can still make it sway on a spring chain.
        </Absent>
      )}
      <SpringBones inspection={inspection} />
      <SettingRow
        label="Origin"
        note="Recenter moves the origin to the mesh centroid, baked into the GLB, so the model imports sitting at the center. Leave as-is if it was authored off-origin on purpose."
      >
        <YesOrNo
          label="Recenter the model's origin to its mesh center"
          yes="Keep as-is"
          no="Recenter to mesh"
          value={!choices.recentres}
          onChange={(keepsOrigin) => choose({ recentres: !keepsOrigin })}
        />
      </SettingRow>
    </div>
  );
}

/**
 * Starts with a space because it is appended straight after a full stop. A saving of zero or below
 * gives an empty string, so the note then ends where it did, whether the size is pending, failed
 * or simply no smaller.
 */
const savingNote = (bytes: number) => (bytes > 0 ? ` Removing saves ${formatBytes(bytes)}.` : '');

/**
 * Rendered only for a VRM with at least one shape; the caller checks both.
 */
function ShapeNames({
  inspection,
  choices,
  choose,
}: Pick<ModelQuestionsProps, 'inspection' | 'choices' | 'choose'>) {
  // Removing the shapes hides this question but leaves its answer in the choices, so it is as it
  // was when the shapes are kept again. Meanwhile importOptions turns the conversion off by
  // itself.
  if (!choices.keepsShapes) {
    return <Absent label="Shape names">Nothing to name — the shapes are being removed.</Absent>;
  }
  // This counts the expressions of the VRM extension, which is a separate figure from the number
  // of shapes.
  const expressions = pluralize(inspection.vrmExpressionCount, 'expression');
  return (
    <SettingRow
      label="Shape names"
      note={`A VRM keeps its ${expressions} in the VRM extension, while the shapes themselves have no names. Converting writes the names onto the shapes, and turns blink and the visemes into what face tracking looks for. Left alone, nothing matches by name.`}
    >
      <YesOrNo
        label="Convert VRM expression names"
        yes="Convert"
        no="Leave them"
        value={choices.convertsNames}
        onChange={(convertsNames) => choose({ convertsNames })}
      />
    </SettingRow>
  );
}

/**
 * Reports the chains that were found and asks nothing, as the import options have no field for
 * them. Without any, it tells how to name bones so that they can sway.
 */
function SpringBones({ inspection }: Pick<ModelQuestionsProps, 'inspection'>) {
  const { springChains, springChainNames } = inspection;
  return (
    <Absent label="Spring bones">
      {springChains > 0 ? (
        `${pluralize(springChains, 'chain')} found (${springChainNames.join(', ')}). Enable and tune the ones you want in the object's Motion tab.`
      ) : (
        <>
          No spring bones detected. Name dangling bones like <code>Hair_01</code> or{' '}
          <code>Spring_Ear_L</code> so they can sway on a spring chain.
        </>
      )}
    </Absent>
  );
}

/** A row that has something to say, but nothing to ask. */
const Absent = ({ label, children }: { readonly label: string; readonly children: ReactNode }) => (
  <SettingRow label={label}>
    <span className={styles.caption}>{children}</span>
  </SettingRow>
);

interface YesOrNoProps {
  readonly label: string;
  readonly yes: string;
  readonly no: string;
  /**
   * True selects the yes side, whatever its label says: for the origin, that side reads Keep
   * as-is.
   */
  readonly value: boolean;
  readonly onChange: (value: boolean) => void;
}

/**
 * The segmented control works with string values, so the boolean becomes yes or no on the way in
 * and is compared back on the way out. The label is for assistive technology, and is also how
 * tests find the group.
 */
const YesOrNo = ({ label, yes, no, value, onChange }: YesOrNoProps) => (
  <SegmentedControl
    aria-label={label}
    value={value ? 'yes' : 'no'}
    items={[
      { value: 'yes', label: yes },
      { value: 'no', label: no },
    ]}
    onChange={(chosen) => onChange(chosen === 'yes')}
  />
);
