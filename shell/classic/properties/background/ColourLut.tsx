/*
 * Grades the picture with a colour table from the project's assets. The choices are kept in local
 * state, and a grade is built from them on each render to drive the notes. Nothing reaches the
 * project until the button is pressed. `generate` then reads the stored segmentation, decides
 * whether the grade can be merged with an existing paint, and writes the shader together with the
 * settings it was made from. Leaving the panel before that drops the choices.
 */
import { useState } from 'react';
import { presetOptionsOf } from '../../../../document/manifest/backdrop';
import { tableLayout } from '../../../../document/manifest/lutPasses';
import { useProjectStore } from '../../../../document/store/projectStore';
import {
  buildLutPassShader,
  describeLutGrade,
  type LutMaskTarget,
  lutPassDefaults,
} from '../../../../shader/colour/lutPassShader';
import { maxLutSize } from '../../../../shader/colour/lutSize';
import { buildSegmentationLutShader } from '../../../../shader/colour/segmentationShader';
import { Button } from '../../../../ui/controls/Button';
import { Checkbox } from '../../../../ui/controls/Checkbox';
import { Field } from '../../../../ui/controls/Field';
import { SegmentedControl } from '../../../../ui/controls/SegmentedControl';
import { Select } from '../../../../ui/controls/Select';
import { assetsOfType } from '../pictureAssets';
import styles from '../section.module.css';
import { StrengthSlider } from './StrengthSlider';
import { storedSegmentation, writeSegmentation } from './segmentation';

/**
 * Tells whether the grade comes before or after the paint. It matters only for a combined shader,
 * so the control is hidden while combining is switched off.
 */
type GradeOrder = 'beforePaint' | 'afterPaint';

const targets = [
  { value: 'all', label: 'Whole frame' },
  { value: 'person', label: 'Person' },
  { value: 'background', label: 'Background' },
];

/**
 * "Whole frame" appears in the list above too, but there it is about which part of the picture is
 * graded. Here it means that the painted colours are graded along with the camera picture.
 */
const orders = [
  { value: 'beforePaint', label: 'Camera only' },
  { value: 'afterPaint', label: 'Whole frame' },
];

/**
 * The `Record` type makes the compiler ask for a note whenever an order is added.
 */
const orderNotes: Readonly<Record<GradeOrder, string>> = {
  beforePaint: 'Grades the camera before painting — painted colours stay exact.',
  afterPaint: 'Grades everything after painting — painted fills are graded too.',
};

/** Turns an imported colour table into a grade of the picture. */
export function ColourLut() {
  const assets = useProjectStore(({ project }) => project?.assets) ?? [];
  const tables = assetsOfType(assets, 'lut');
  const [options, setOptions] = useState(lutPassDefaults);
  // Holds the id and not the asset, so a table that has been removed from the project is simply no
  // longer found, and the list falls back to its empty option.
  const [selectedId, setSelectedId] = useState('');
  // This is a wish, not a result: `generate` still checks that there is a paint to combine with.
  const [isCombined, setCombined] = useState(true);
  const [order, setOrder] = useState<GradeOrder>('beforePaint');
  // This return has to come after the hooks. The number of tables can change between renders, and
  // React needs the same hooks in the same order each time.
  if (tables.length === 0) {
    return (
      <p className={styles.note}>
        Drop a <code>.cube</code> file into Assets to grade with a LUT.
      </p>
    );
  }

  const table = tables.find(({ id }) => id === selectedId);
  const layout = table && tableLayout(table);
  // The size found in the table wins. The one in the options stands in when no table is chosen or
  // its size is unknown.
  const lutSize = layout?.lutSize ?? options.lutSize;
  const grade = buildLutPassShader({ ...options, ...layout });

  const generate = () => {
    // The button is disabled without a table, but the check is also what tells the compiler that
    // `table` is set below.
    if (!table) return;
    const { samplerName, intensity, maskTarget } = options;
    // Read when the button is pressed, so the decision to combine rests on the settings of that
    // moment.
    const config = storedSegmentation() ?? {};
    // A paint to combine with needs all three: segmentation on, the custom mode, and stored preset
    // options. The expression can yield the options object itself, hence the `Boolean` below.
    const hasPaint = config.enabled === true && config.mode === 'custom' && config.presetOptions;
    const combine = isCombined && Boolean(hasPaint);
    const presetOptions = presetOptionsOf(config);
    // A combination is built from both sets of options in the chosen order. Otherwise the grade
    // already built for this render is used as it is.
    const customShader = combine
      ? buildSegmentationLutShader({ seg: presetOptions, lut: options, lutSize, order }).shader
      : grade.shader;
    // `fullFrame` is true only for a grade that stands alone and needs no mask: combining makes it
    // false, and so does a masked grade. `presetOptions` is part of the patch only when combining.
    // `lutCombine` records what was really done, so a ticked box without a paint is stored as
    // false. The LUT options are kept beside the shader text, with the size that was settled
    // above.
    writeSegmentation({
      enabled: true,
      mode: 'custom',
      fullFrame: !combine && !grade.needsMask,
      customShader,
      ...(combine && { presetOptions }),
      lutAsset: table.originalPath || table.name,
      lutSampler: samplerName,
      lutCombine: combine,
      lutOrder: order,
      lutOptions: { samplerName, intensity, maskTarget, lutSize },
    });
  };

  return (
    <div className={styles.stack}>
      <Field label="LUT asset" layout="stacked">
        <Select
          className={styles.wide}
          value={table ? selectedId : ''}
          onChange={setSelectedId}
          options={[
            { value: '', label: 'Select…' },
            ...tables.map(({ id, name }) => ({ value: id, label: name })),
          ]}
        />
      </Field>
      <Field label="Apply to" layout="stacked">
        <SegmentedControl
          aria-label="Apply to"
          value={options.maskTarget}
          items={targets}
          onChange={(target) => setOptions({ ...options, maskTarget: target as LutMaskTarget })}
        />
      </Field>
      <StrengthSlider
        caption="Strength"
        value={options.intensity}
        onChange={(intensity) => setOptions({ ...options, intensity })}
      />
      <p className={styles.note}>{describeLutGrade(options)}</p>
      {table && <TableSize size={layout?.lutSize ?? null} assumed={options.lutSize} />}
      {grade.needsMask && (
        <p className={styles.note}>
          Uses the segmentation mask — segmentation is enabled automatically so the shader can tell
          person from background.
        </p>
      )}
      <Checkbox label="Combine with background paint" checked={isCombined} onChange={setCombined} />
      {isCombined && (
        <>
          <Field label="Grade" layout="stacked">
            <SegmentedControl
              aria-label="Grade"
              value={order}
              items={orders}
              onChange={(next) => setOrder(next as GradeOrder)}
            />
          </Field>
          <p className={styles.note}>{orderNotes[order]}</p>
        </>
      )}
      <Button variant="primary" disabled={!table} onClick={generate}>
        Generate LUT shader
      </Button>
      <p className={styles.note}>
        Writes into the Background → Custom shader box. Remember to add the LUT as a pass input
        named <code>{options.samplerName}</code>.
      </p>
    </div>
  );
}

/**
 * Reports on the size of the chosen table in one of three ways. Null means that no size is known,
 * and the text names the size assumed instead. A size above the limit gives an error, and any
 * other is confirmed: 16 reads as 16³ with 16 atlas slices, if the limit allows it.
 */
function TableSize({ size, assumed }: { readonly size: number | null; readonly assumed: number }) {
  if (size === null) {
    return (
      <p className={styles.warning}>
        No <code>LUT_3D_SIZE</code> found in this .cube — assuming {assumed}. If grading looks wrong
        in the highlights, the real size differs.
      </p>
    );
  }
  // A table exactly at the limit is still accepted.
  return size > maxLutSize ? (
    <p className={styles.error}>
      {size}³ exceeds the SDK limit of {maxLutSize}³ — the LUT will fail to load on device.
    </p>
  ) : (
    <p className={styles.note}>
      Detected {size}³ ({size} atlas slices).
    </p>
  );
}
