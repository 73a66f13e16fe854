/*
 * Draws the settings of a colour table, which is either a block of the beauty engine or a pass of
 * the chain. The row's source kind decides which: a block is read and patched straight at its
 * pointer, while a pass is first parsed into a grade and changed through helpers that take the
 * manifest and that pointer. No draft value is held here: what the controls show is read from
 * ctx.manifest on each render, and each change goes to ctx.edit as a function of the manifest it
 * is handed. Both kinds end with the same packed-size note and their own list of planned settings.
 */
import { asObject, finiteOr, ownMember, stringOr } from '../../base/json';
import { fileBaseName } from '../../base/paths';
import { assetFileName, assetKeysOfType } from '../../document/manifest/assetKeys';
import { setPassPlacement } from '../../document/manifest/chainPasses';
import { getAtPointer, mergeAtPointer } from '../../document/manifest/pointer';
import { formatBytes } from '../../document/packageSize/formatBytes';
import { sizeRowForAsset } from '../../document/packageSize/measurePackage';
import { usePackageSize } from '../../document/store/usePackageSize';
import type { LutMaskTarget } from '../../shader/colour/lutPassShader';
import { changeGrade, type GradePass, readGradePass, setGradeTable } from '../colour/gradePass';
import { InspectorSegments } from '../fields/InspectorSegments';
import { SelectRow } from '../fields/SelectRow';
import { SliderRow } from '../fields/SliderRow';
import { SwitchRow } from '../fields/SwitchRow';
import type { EditorProps, InspectorContext } from '../inspectorContext';
import { PassSettings } from '../passes/PassSettings';
import { hasPassSettings } from '../passes/passValues';
import { FieldRow } from '../pieces/FieldRow';
import { InspectorBody } from '../pieces/InspectorBody';
import { InspectorHeader } from '../pieces/InspectorHeader';
import { InspectorSection } from '../pieces/InspectorSection';
import { NoteText } from '../pieces/NoteText';
import { PackedSizeNote } from '../pieces/PackedSizeNote';
import { PlannedList } from '../pieces/PlannedList';
import { ValueText } from '../pieces/ValueText';

/**
 * The editor's props plus the parsed grade. ColourGradeInspector parses it once and hands it down,
 * so the sections below needn't deal with a pass that can't be read.
 */
interface GradeProps extends EditorProps {
  readonly grade: GradePass;
}

/**
 * The LutMaskTarget type makes the compiler reject an entry that is no mask target, but it doesn't
 * report a target that is missing from the list. PlacementSection adds a note to the entries other
 * than 'all' while the manifest has no person cut-out.
 */
const GRADE_TARGETS: readonly { readonly value: LutMaskTarget; readonly label: string }[] = [
  { value: 'all', label: 'The whole frame' },
  { value: 'background', label: 'The background' },
  { value: 'person', label: 'The person' },
];

/**
 * Shown for a block only. The first entry explains why a block lacks the "Where it applies"
 * section that a pass has.
 */
const blockPlans = [
  {
    title: 'Where it applies',
    detail:
      'The beauty engine grades the whole picture at one fixed point in its own pipeline. There is no mask target on this block.',
  },
  {
    title: 'Brightness, contrast, warmth, punch',
    detail:
      'A hand grade beside the table. Nothing in the beauty engine reads any of them — the .cube is the grade.',
  },
];

/**
 * Shown for a pass only, where the mask target is already a working setting and so isn't listed as
 * a plan.
 */
const passPlans = [
  {
    title: 'Brightness, contrast, warmth, colour punch',
    detail:
      'A hand grade beside the table. There are no uniforms for these — they would each have to be written into the pass’s shader, and then Studio could no longer regenerate it.',
  },
  {
    title: 'Named presets',
    detail:
      'Teal & orange, Warm film 35, Cool matte. Each is a .cube file, so a preset library means shipping the files — not a setting.',
  },
];

/** A colour table over the picture, as a block of the beauty engine or as a pass of the chain. */
export function ColourGradeInspector({ row, ctx }: EditorProps) {
  // The kind is tested before readGradePass, so a block's path is never parsed as a pass. A row of
  // another kind takes the pass branch.
  if (row.source.kind === 'block') return <BlockGrade row={row} ctx={ctx} />;
  const grade = readGradePass(ctx.manifest, row.source.path);
  // If the path holds no pass that can be read as a grade, nothing is drawn, not even a header.
  return grade ? <PassGrade row={row} ctx={ctx} grade={grade} /> : null;
}

/**
 * Each control sends a patch with just the one field it edits. A missing intensity is shown as 1,
 * and only a stored false shows the switch as off.
 */
function BlockGrade({ row, ctx }: EditorProps) {
  const { manifest, edit } = ctx;
  const { path } = row.source;
  const lut = asObject(getAtPointer(manifest, path));
  const texture = stringOr(lut.texture);
  // The patch is merged into the manifest that edit passes in, not into the one captured by this
  // render, so a change made in between isn't overwritten by an older copy.
  const change = (patch: object) => edit((now) => mergeAtPointer(now, path, patch));
  // The block names its table by file, but TableSize needs an asset key, so the lut assets are
  // searched for the same file string. With { warm: { file: 'luts/warm.cube' } } and the texture
  // 'luts/warm.cube' the key is 'warm'. The match is exact and the first one wins; without a match
  // the key is undefined and the size note is left out.
  const key = assetKeysOfType(manifest, 'lut').find(
    (candidate) => ownMember(manifest.assets?.[candidate], 'file') === texture,
  );
  return (
    <InspectorBody>
      <InspectorHeader title="LUT" detail={fileBaseName(texture) || 'no table'} />
      <InspectorSection title="The LUT" keys="lut">
        <FieldRow
          label="Table"
          error={texture ? undefined : 'This block names no .cube file, so nothing is graded.'}
        >
          <ValueText mono>{fileBaseName(texture) || 'nothing chosen'}</ValueText>
        </FieldRow>
        <SliderRow
          label="Strength"
          name="Grade strength"
          max={1}
          value={finiteOr(lut.intensity, 1)}
          onChange={(intensity) => change({ intensity })}
        />
        <SwitchRow
          label="On"
          name="Apply the LUT"
          checked={lut.enabled !== false}
          onChange={(enabled) => change({ enabled })}
        />
      </InspectorSection>
      <TableSize ctx={ctx} tableKey={key} />
      <PlannedList title="More on this look" items={blockPlans} />
    </InspectorBody>
  );
}

/**
 * Keeps the props whole to spread them into both sections. A pass may have no input: the header
 * then says that no table is bound, and TableSize gets undefined. With a file warm.cube and a
 * lutSize of 33 the header reads "warm.cube · 33³ LUT".
 */
function PassGrade(props: GradeProps) {
  const { row, ctx, grade } = props;
  const { input, options, pass } = grade;
  return (
    <InspectorBody>
      <InspectorHeader
        title={row.title}
        detail={
          input
            ? `${assetFileName(ctx.manifest, input.key)} · ${options.lutSize}³ LUT`
            : 'No colour table bound'
        }
      />
      <PlacementSection {...props} />
      <TableSection {...props} />
      {hasPassSettings(pass) && <PassSettings pass={pass} pointer={row.source.path} ctx={ctx} />}
      <TableSize ctx={ctx} tableKey={input?.key} />
      <PlannedList title="More on this look" items={passPlans} />
    </InspectorBody>
  );
}

/**
 * Holds two kinds of setting. When the pass runs can be changed for any pass, whoever wrote its
 * shader. The mask target and strength go through changeGrade and are locked unless the shader is
 * a generated one.
 */
function PlacementSection({ row, ctx, grade }: GradeProps) {
  const { edit, manifest } = ctx;
  const { pass, options, isGenerated } = grade;
  const { path } = row.source;
  // Only a stored true counts, so a pass without after3D shows as "The camera".
  const isAfter = pass.after3D === true;
  const { metadata } = manifest;
  // Either sign is enough: the required flag set to true, or a backgroundSegmentation entry of any
  // value but undefined, even an empty object. The result only changes hints and notes; it doesn't
  // disable the select.
  const hasCutOut =
    metadata?.backgroundSegmentationRequired === true ||
    metadata?.backgroundSegmentation !== undefined;
  // Undefined means that no hint is shown. A hand-written shader gets a hint of its own instead,
  // whether or not there is a cut-out.
  const missingCutOut = hasCutOut
    ? undefined
    : 'Needs the person cut-out. Add a backdrop, or turn segmentation on, and this starts working.';
  // The segment values 'before' and 'after' are local to this control. On a change 'after' is
  // turned into 'overEverything' and 'before' into 'behindThe3D', the words that setPassPlacement
  // takes.
  return (
    <InspectorSection title="Where it applies" keys="after3D · maskTarget">
      <FieldRow
        label="Grades"
        name="What the grade covers"
        hint={
          isAfter
            ? 'The finished frame, 3D objects included.'
            : 'The camera picture. Anything 3D composites on top, ungraded.'
        }
      >
        <InspectorSegments
          value={isAfter ? 'after' : 'before'}
          items={[
            { value: 'before', label: 'The camera' },
            { value: 'after', label: 'Everything' },
          ]}
          onChange={(choice) =>
            edit((now) =>
              setPassPlacement(now, path, choice === 'after' ? 'overEverything' : 'behindThe3D'),
            )
          }
        />
      </FieldRow>
      <SelectRow
        label="Applies to"
        hint={
          isGenerated
            ? missingCutOut
            : 'This pass has a hand-written shader. Where the grade lands is decided in it.'
        }
        value={options.maskTarget}
        disabled={!isGenerated}
        options={GRADE_TARGETS.map((target) =>
          hasCutOut || target.value === 'all' ? target : { ...target, note: 'needs the cut-out' },
        )}
        onChange={(maskTarget) =>
          edit((now) => changeGrade(now, path, { maskTarget: maskTarget as LutMaskTarget }))
        }
      />
      <SliderRow
        label="Strength"
        name="Grade strength"
        hint={
          isGenerated
            ? 'Blends between the original and the graded colour.'
            : 'Compiled into this pass’s own shader.'
        }
        max={1}
        disabled={!isGenerated}
        value={options.intensity}
        onChange={(intensity) => edit((now) => changeGrade(now, path, { intensity }))}
      />
      {!isGenerated && (
        <NoteText>
          Studio only rewrites a grade it wrote. This pass’s shader was written by hand or came in
          with the package, so changing these would throw it away — open it in Shaders instead.
        </NoteText>
      )}
    </InspectorSection>
  );
}

/**
 * Swaps the table that the pass is bound to. The select is off when the pass has no input, even if
 * LUT files are imported, because a choice here replaces a binding and doesn't make a first one.
 * The grid size can only be read here.
 */
function TableSection({ row, ctx, grade }: GradeProps) {
  const { manifest, assets, edit } = ctx;
  const { input, options } = grade;
  // With no keys the select is off and says so. With one key it works but hints at importing
  // another, as there is nothing to swap to. From two keys on the hint goes away.
  const keys = assetKeysOfType(manifest, 'lut');
  return (
    <InspectorSection title="The table" keys="assets · lut">
      <SelectRow
        label="Colour table"
        error={
          input ? undefined : 'This pass binds no LUT asset, so there is nothing to grade with.'
        }
        hint={keys.length > 1 ? undefined : 'Import another .cube or PNG LUT in Files to swap it.'}
        value={input?.key}
        placeholder={keys.length > 0 ? 'Choose a table' : 'No LUT files imported'}
        disabled={!input || keys.length === 0}
        options={keys.map((key) => ({ value: key, label: assetFileName(manifest, key) }))}
        onChange={(key) => edit((now) => setGradeTable(now, row.source.path, key, assets))}
      />
      <FieldRow label="Grid">
        <ValueText mono>{options.lutSize}³</ValueText>
      </FieldRow>
    </InspectorSection>
  );
}

/**
 * tableKey must be passed but may be undefined, so a caller has to say outright that it found no
 * table.
 */
interface TableSizeProps {
  readonly ctx: InspectorContext;
  readonly tableKey: string | undefined;
}

/**
 * The hook runs before tableKey is looked at, because React needs the same hooks in the same order
 * on each render while the key may come and go.
 */
function TableSize({ ctx: { manifest, assets }, tableKey }: TableSizeProps) {
  const size = usePackageSize(manifest, assets);
  // Without a key the lookup is skipped. That case and a lookup that finds no row both leave the
  // note out.
  const sizeRow = tableKey === undefined ? undefined : sizeRowForAsset(size, manifest, tableKey);
  return (
    sizeRow && (
      <PackedSizeNote
        size={`${formatBytes(sizeRow.packedBytes)} packed`}
        note="Almost free to run. Looks are the cheapest thing you can ship."
      />
    )
  );
}
