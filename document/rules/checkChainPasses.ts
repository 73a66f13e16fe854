/*
 * Checks the passes of the manifest's filter chain: fragment and vertex shader files, triggers,
 * input types and texture units, and the sources that inputs read. The exported generator bundles
 * a pass with its index and label and hands that bundle to one check after another, so issues come
 * out grouped by pass. The shader checks repeat the SDK's fallbacks, and report a missing file
 * only when no fallback supplies a fragment, or when the built-in vertex shader would take over.
 * Float uniforms are gathered from the manifest as well as the pass, because a trigger may bind to
 * either on the first pass.
 */
import { asObject, type JsonObject, stringOr } from '../../base/json';
import { prose } from '../../base/prose';
import type { ExportIssue, ExportIssueLocator } from '../exportIssue';
import type { FilterManifest, PassInputType } from '../filterManifest';
import { floatNames } from '../manifest/chainPasses';
import { type ExportSubject, indexedObjects, itemLabel } from './exportSubject';
import { blocker, isName, jsonPointer, warning } from './finding';
import { resolvePassShaderFile } from './packageFiles';

/**
 * Used both to test an input's type and, in this order, to list the choices in the message for an
 * unknown type.
 */
const passInputTypes: readonly PassInputType[] = [
  'video',
  'asset',
  'sequence',
  'previous_pass',
  'feedback',
  'depth_mask',
];

/**
 * What the checks need to know about one pass: the index builds pointers, the label names the pass
 * in messages and serves as the locator's id.
 */
interface CheckedPass {
  readonly pass: JsonObject;
  readonly index: number;
  readonly label: string;
}

export function* checkChainPasses(subject: ExportSubject): Generator<ExportIssue> {
  const { manifest } = subject;
  // The same for the whole chain, so it is worked out once before the loop.
  const manifestFloats = floatNames(manifest.uniforms);
  for (const [index, pass] of indexedObjects(asObject(manifest.chain).passes)) {
    const checked = { pass, index, label: itemLabel(pass, index) };
    yield* checkFragmentFile(checked, subject);
    yield* checkVertexFile(checked, subject);
    // The engine hands the manifest's own uniforms to the first pass alone.
    yield* checkTriggers(checked, index === 0 ? manifestFloats : []);
    yield* checkInputs(checked);
    // A disabled pass still has its shader files, triggers and input layout checked; only the
    // search for deleted sources is skipped. A pass without "enabled" counts as enabled.
    if (pass.enabled !== false) yield* checkInputSources(checked, subject);
  }
}

function* checkFragmentFile(
  { pass, index, label }: CheckedPass,
  { manifest, files, inlineShaders, reportFragileResolution }: ExportSubject,
): Generator<ExportIssue> {
  const file = pass.shaderFile;
  // A fragment source written on the pass itself takes the place of shaderFile, so the file name
  // is then left unchecked.
  if (!isName(file) || pass.fragment300 || pass.fragment || pass.shader) return;
  const locator = { ...passLocator(index, label, 'shaderFile'), file };
  // The result says how the file was found, not just whether it was; a falsy result means that no
  // lookup step matched.
  const match = resolvePassShaderFile(files, inlineShaders, file);
  // A miss alone is no issue. The pass can still compile a fragment held elsewhere in the
  // manifest, which carriesFragment looks for.
  if (!match && !carriesFragment(manifest, inlineShaders, pass)) {
    yield blocker(
      'ref.file.unresolved',
      locator,
      prose`Pass "${label}" has no inline shader and its shaderFile "${file}" is not in the
        package. With nothing to compile the pass produces an empty fragment program, so this stage
        of the chain draws nothing.`,
    );
  } else if (match === 'basename-scan' && reportFragileResolution) {
    yield warning(
      'ref.file.basenameOnly',
      locator,
      prose`Pass "${label}" resolves its shaderFile "${file}" only by file name. The SDK's fallback
        scans every package file and takes the first basename match in map order, so another file
        with the same name would change which shader compiles.`,
    );
  }
}

/**
 * True if a fragment source exists outside the pass's own fields: an inline shader keyed by the
 * pass id, one keyed 'fragment300', or a fragment on the manifest itself. The last two serve
 * whichever pass asks, so with either present no missing shaderFile is reported as unresolved.
 */
function carriesFragment(
  manifest: FilterManifest,
  inlineShaders: ReadonlySet<string>,
  pass: JsonObject,
): boolean {
  return (
    (typeof pass.id === 'string' && inlineShaders.has(pass.id)) ||
    inlineShaders.has('fragment300') ||
    Boolean(manifest.fragment300 || manifest.fragment)
  );
}

function* checkVertexFile(
  { pass, index, label }: CheckedPass,
  { files, inlineShaders }: ExportSubject,
): Generator<ExportIssue> {
  const file = pass.vertexShaderFile;
  if (!isName(file) || pass.vertex300 || pass.vertex) return;
  // An inline shader keyed 'vertex' satisfies the check for whatever name the pass gives.
  // Otherwise the name must equal a "shaders" key or a package path exactly.
  if (inlineShaders.has('vertex') || inlineShaders.has(file) || files.paths.has(file)) return;
  yield warning(
    'ref.file.unresolved',
    { ...passLocator(index, label, 'vertexShaderFile'), file },
    prose`Pass "${label}" names vertexShaderFile "${file}", which is neither a key of the manifest's
      "shaders" block nor a package file at that exact path — this lookup has no "assets/" prefixing
      and no basename fallback. The SDK falls back to its built-in ES3 vertex shader, so the pass
      still draws, but any custom vertex work is silently gone.`,
  );
}

/**
 * Reports triggers whose target is not an accepted float. The caller passes the manifest's floats
 * for index 0 and an empty list for later passes, so the same uniform can be valid on the first
 * pass and undeclared on the second.
 */
function* checkTriggers(
  { pass, index, label }: CheckedPass,
  manifestFloats: readonly string[],
): Generator<ExportIssue> {
  const floats = [...floatNames(pass.uniforms), ...manifestFloats];
  // Typed as a set of unknown so that a trigger's raw "uniform" can be looked up before it is
  // known to be a string.
  const accepted = new Set<unknown>(floats);
  for (const [place, { binding, uniform }] of indexedObjects(pass.triggers)) {
    // A trigger bound to "none", in whatever case, is switched off and needs no valid target.
    const isOff = stringOr(binding).toLowerCase() === 'none';
    if (isOff || accepted.has(uniform)) continue;
    // The target has to follow the spread: passLocator sets it to 'pass', and this line replaces
    // that with 'passTrigger' while keeping the id and pointer.
    const locator: ExportIssueLocator = {
      ...passLocator(index, label, 'triggers', place, 'uniform'),
      target: 'passTrigger',
    };
    yield isName(uniform)
      ? blocker(
          'trigger.uniform.undeclared',
          locator,
          prose`The trigger on pass "${label}" binds to uniform "${uniform}", which the pass does
            not declare as a float. The SDK drops the trigger with a log line and nothing else
            changes: the pass still renders, it just never reacts to the gesture.
            ${undeclaredReason(pass, uniform, floats)}`,
        )
      : blocker(
          'trigger.uniform.missing',
          locator,
          prose`A trigger on pass "${label}" does not name a uniform. A pass trigger exists to write
            a float every frame, so without a target the SDK drops it at load and the effect never
            reacts.`,
        );
  }
}

/**
 * Picks the closing sentence for a uniform already found not to be an accepted float. That
 * precondition is why a match by name alone shows that it was declared with some other type.
 */
function undeclaredReason(pass: JsonObject, uniform: string, floats: readonly string[]): string {
  if (indexedObjects(pass.uniforms).some(([, { name }]) => name === uniform)) {
    return prose`"${uniform}" is declared, but not as a float — the trigger writes a single float
      every frame and can only bind to type "float".`;
  }
  // On the first pass this list includes the manifest's own floats, since they are valid targets
  // there too.
  return floats.length > 0
    ? `Declared floats on this pass: ${floats.join(', ')}.`
    : 'This pass declares no float uniforms at all.';
}

function* checkInputs({ pass, index, label }: CheckedPass): Generator<ExportIssue> {
  // Maps an explicit texture unit to the name of the first input that claimed it. It starts afresh
  // for each pass, so two passes may use the same unit.
  const nameByUnit = new Map<number, string>();
  for (const [place, input] of indexedObjects(pass.inputs)) {
    const { type, textureUnit: unit } = input;
    const name = stringOr(input.uniformName);
    // Spaces around the type and its case are ignored, so " Video " passes. A type that is not a
    // string is not reported here.
    if (typeof type === 'string' && !isPassInputType(type.trim().toLowerCase())) {
      yield blocker(
        'pass.input.type.unknown',
        passLocator(index, label, 'inputs', place, 'type'),
        prose`Pass "${label}" declares an input of type "${type}", which the runtime does not
          recognise. It will not be rejected on device — the sampler still points at a texture unit
          nothing binds, so the shader reads whatever is left there. Use one of:
          ${passInputTypes.join(', ')}.`,
      );
    }
    // Inputs without a finite explicit unit take no part in the collision test.
    if (typeof unit !== 'number' || !Number.isFinite(unit)) continue;
    // The first claimant stays in the map. If inputs a, b and c all ask for unit 2, two issues
    // result: a against b, then a against c.
    const first = nameByUnit.get(unit);
    if (first === undefined) {
      nameByUnit.set(unit, name);
      continue;
    }
    yield blocker(
      'pass.input.unit.collision',
      passLocator(index, label, 'inputs', place, 'textureUnit'),
      prose`Pass "${label}" points two inputs at texture unit ${unit} ("${first}" and "${name}").
        The runtime honours an explicit unit without checking, so the second silently replaces the
        first. Remove the explicit units and let them be assigned in order.`,
    );
  }
}

/** What an input reads may have been deleted since. One that is yet to be chosen is no fault. */
function* checkInputSources(
  { pass, index, label }: CheckedPass,
  { manifest, assets }: ExportSubject,
): Generator<ExportIssue> {
  // Holds the ids of all listed passes, whatever their position and whether or not they are
  // enabled. The check therefore asks if the pass exists, not if it runs earlier.
  const passIds = new Set(indexedObjects(manifest.chain?.passes).map(([, { id }]) => id));
  for (const [place, { type, source, uniformName }] of indexedObjects(pass.inputs)) {
    const isFile = type === 'asset' || type === 'sequence';
    // Other types, such as 'video', have no source to look up in the manifest.
    if (!isName(source) || !(isFile || type === 'previous_pass')) continue;
    // File inputs are looked up among the asset keys and 'previous_pass' inputs among the pass
    // ids, so a pass id cannot satisfy an asset input.
    if (isFile ? Object.hasOwn(assets, source) : passIds.has(source)) continue;
    yield warning(
      'ref.asset.unknown',
      passLocator(index, label, 'inputs', place, 'source'),
      prose`Input "${stringOr(uniformName)}" of pass "${label}" reads "${source}", which is no
        longer in the filter. The shader runs without it, so the layer does not look as it was made.
        Choose something else for the input, or remove the layer.`,
    );
  }
}

/**
 * The cast only satisfies the parameter type of includes; the comparison itself is on plain
 * strings, so callers normalise the text first.
 */
function isPassInputType(type: string): type is PassInputType {
  return passInputTypes.includes(type as PassInputType);
}

/**
 * The members continue the path below the pass: 'inputs', 1, 'type' on pass 0 point to the type of
 * that pass's second input.
 */
function passLocator(
  index: number,
  label: string,
  ...members: readonly (string | number)[]
): ExportIssueLocator {
  return { target: 'pass', id: label, pointer: jsonPointer('chain', 'passes', index, ...members) };
}
