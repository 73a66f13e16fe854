/*
 * Shows which shader the hair layer uses, lets its uniform values be edited, and leads to the
 * shader editor or the wizard. Everything shown is read from the hair config, whose lists are
 * treated as unknown data and coerced before use. A changed value goes through ctx.edit to
 * setHairUniform, which finds the uniform by its position in the list.
 */
import { asList, asObject, isObject, nonEmptyStringOr } from '../../base/json';
import type { FilterManifest, PassUniform } from '../../document/filterManifest';
import { changeHair, type HairConfig } from '../../document/manifest/hair';
import { findReferencedFile } from '../../document/manifest/projectFiles';
import { useShaderEditorRequests } from '../../shader/draft/shaderEditorRequests';
import { Button } from '../../ui/controls/Button';
import { InspectorButton } from '../fields/InspectorButton';
import type { InspectorContext } from '../inspectorContext';
import { UniformControl } from '../passes/UniformControl';
import { FieldRow } from '../pieces/FieldRow';
import { InspectorSection } from '../pieces/InspectorSection';
import { NoteText } from '../pieces/NoteText';
import { ValueText } from '../pieces/ValueText';
import styles from './colour.module.css';

interface HairShaderSectionProps {
  readonly hair: HairConfig;
  readonly ctx: InspectorContext;
}

/** The author's own shader for the hair, with the values that it declares. */
export function HairShaderSection({ hair, ctx }: HairShaderSectionProps) {
  // Just the two actions are needed, so they are read once without subscribing to the store.
  const { openEditor, openWizard } = useShaderEditorRequests.getState();
  const file = nonEmptyStringOr(hair.fragmentShaderFile, undefined);
  const inline = nonEmptyStringOr(hair.fragmentShader, undefined);
  // Undefined in two cases: the config names no file, or it names one that the project does not
  // carry. The buttons and the note below tell these apart by looking at file as well.
  const asset = file && findReferencedFile(ctx.assets, file, 'shader');
  const inputs = asList(hair.inputs).map(asObject);
  const writeNew = () => openWizard('hair');
  // A file that is found gives one button, which opens the editor on it. A file that is named but
  // not found gives both New hair shader and Replace, and no file gives New hair shader alone. An
  // inline shader counts as no file here.
  return (
    <InspectorSection title="Shader" keys="hair.fragmentShader · hair.uniforms · hair.inputs">
      <FieldRow label="Source">
        <ValueText mono>{file ?? (inline ? 'inline shader' : 'not written yet')}</ValueText>
      </FieldRow>
      {uniformsOf(hair).map((uniform, index) => (
        <UniformControl
          key={index}
          uniform={asObject(uniform) as unknown as PassUniform}
          fallbackLabel={`value ${index + 1}`}
          onChange={(value) => ctx.edit((now) => setHairUniform(now, index, value))}
        />
      ))}
      {inputs.length > 0 && (
        <FieldRow label="Inputs">
          <ValueText mono>
            {inputs.map(({ uniformName }) => nonEmptyStringOr(uniformName, '?')).join(' · ')}
          </ValueText>
        </FieldRow>
      )}
      <FieldRow label={file ? 'Edit' : 'Write it'}>
        {asset ? (
          <InspectorButton onClick={() => openEditor(asset.id)}>
            Open in the shader editor
          </InspectorButton>
        ) : (
          <span className={styles.actions}>
            <InspectorButton onClick={writeNew}>New hair shader</InspectorButton>
            {file && <Button onClick={writeNew}>Replace</Button>}
          </span>
        )}
      </FieldRow>
      <NoteText>{noteFor(file, Boolean(asset))}</NoteText>
    </InspectorSection>
  );
}

/**
 * The carried case comes first, so the second choice is between a file that is missing and none at
 * all.
 */
function noteFor(file: string | undefined, isCarried: boolean): string {
  if (isCarried) {
    return 'The shader runs over the tracked hair region. hairMask(uv) is 1 on hair and 0 elsewhere, and hasHairMask() is false until the first inference lands.';
  }
  return file
    ? 'The layer points at a shader file this project does not carry. Write a new one to repoint it.'
    : 'A hair shader is an ordinary fragment pass that can read hairMask(uv). The wizard turns the hair cut-out on for you and starts you on a hair starter.';
}

/**
 * The list is not filtered, so an index from the rendered rows is also the index in the manifest.
 */
const uniformsOf = (hair: unknown) => asList(asObject(hair).uniforms);

/**
 * Returns the same manifest when the index no longer points at an object. That check also keeps
 * the index in range for with(), which throws a RangeError outside it.
 */
function setHairUniform(manifest: FilterManifest, index: number, value: unknown): FilterManifest {
  const uniforms = uniformsOf(manifest.metadata?.hair);
  const uniform = uniforms[index];
  if (!isObject(uniform)) return manifest;
  // The value and the default are set together, so the two agree after an edit. with() copies the
  // list and leaves the old manifest untouched.
  const changed = uniforms.with(index, { ...uniform, value, default: value });
  return changeHair(manifest, { uniforms: changed as PassUniform[] });
}
