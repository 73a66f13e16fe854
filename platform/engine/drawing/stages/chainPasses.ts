/*
 * Turns the filter's chain passes for one attach point into stages that each redraw the whole
 * picture with a shader. openChainPasses picks and orders the passes, openPass prepares the
 * program and ties sampler names to functions that give a texture per frame, and PassStage runs
 * them in draw. The passes open side by side and share one map of siblings, filled after the last
 * has settled, so a binding may look up another pass while drawing but not while opening. A pass
 * whose output is read keeps a copy of the picture for previous_pass and feedback inputs.
 */
import { asList, asObject, finiteOr, stringOr } from '../../../../base/json';
import type { ChainPass, FilterManifest, PassInput } from '../../../../document/filterManifest';
import { passthroughShaderText } from '../../../../document/manifest/defaultManifest';
import { sortPassesByOrder } from '../../../../document/stack/sortPassesByOrder';
import { attachPoints } from '../../../../shader/contract/attachPoints';
import type { ChainAttachPoint } from '../../../../shader/contract/uniformEntry';
import { completeFragment } from '../../../../shader/header/completeFragment';
import { builtInSamplers, builtInUniforms } from '../builtIns';
import type { FilterSetup } from '../filterSetup';
import type { DrawingGap, Frame, Stage } from '../frame';
import type { Program, SamplerValue, UniformValue } from '../gl/program';
import { Surface } from '../gl/surface';
import type { LiveParameters } from '../liveParameters';
import { type FilterMediaItem, frameAt } from '../media/filterMedia';
import type { TriggerDrive } from '../signals/triggerDrive';
import { hairIsGuessed } from './hair';

/** The full-frame shaders of one attach point, in the order in which they run. */
export async function openChainPasses(
  setup: FilterSetup,
  attachPoint: ChainAttachPoint,
): Promise<Stage[]> {
  const { manifest } = setup.files.contents;
  const isAfter3D = attachPoint === 'post_3d';
  // Only a literal true in after3D puts a pass behind the 3D stage; an absent or other value
  // leaves it before. Likewise only a literal false in enabled drops a pass.
  const wanted = sortPassesByOrder(manifest)
    .filter(({ pass }) => (pass.after3D === true) === isAfter3D && pass.enabled !== false)
    .filter(({ pass }) => pass.shader !== passthroughShaderText || isRead(manifest, pass))
    // Whatever its order says: the backdrop lies under everything.
    .sort((a, b) => Number(isBackdrop(b.pass)) - Number(isBackdrop(a.pass)));
  const siblings = new Map<string, PassStage>();
  // The catch sits inside the callback, so a pass that fails is reported under its own pointer and
  // becomes null while the others still open. Promise.all keeps the order of wanted, however long
  // each pass takes.
  const opened = wanted.map(async ({ pass, index }) => {
    const pointer = `/chain/passes/${index}`;
    try {
      return await openPass(setup, pass, pointer, attachPoint, siblings);
    } catch (error) {
      setup.reportFailure(pointer, error);
      return null;
    }
  });
  const stages = (await Promise.all(opened)).filter((stage) => stage !== null);
  // Keyed by pass id, so of two passes with the same id the one that runs later is the one found.
  for (const stage of stages) siblings.set(stage.id, stage);
  return stages;
}

/**
 * As a sort key true counts as 1 and comes first; the sort is stable, so the other passes keep
 * their order among themselves.
 */
const isBackdrop = (pass: ChainPass) => pass.id === 'background_segmentation';

const inputsOf = (pass: ChainPass) => asList(pass.inputs).map(asObject) as unknown as PassInput[];

/** Another pass, or the pass itself a picture later, needs this one's output. */
function isRead(manifest: FilterManifest, pass: ChainPass): boolean {
  if (inputsOf(pass).some(({ type }) => type === 'feedback')) return true;
  // Searches the whole manifest, disabled passes and those of the other attach point included, so
  // a pass can count as read although no running stage samples it.
  return asList(manifest.chain?.passes).some((other) =>
    inputsOf(asObject(other) as ChainPass).some(
      ({ type, source }) => type === 'previous_pass' && source === pass.id,
    ),
  );
}

/**
 * Asked again on each draw, because a pass replaces its output surface when the picture changes
 * size and a texture held from before would be stale.
 */
type InputBinding = (frame: Frame) => SamplerValue;

async function openPass(
  setup: FilterSetup,
  pass: ChainPass,
  pointer: string,
  attachPoint: ChainAttachPoint,
  siblings: ReadonlyMap<string, PassStage>,
): Promise<PassStage> {
  const { files, gl } = setup;
  // An inline shader wins; the file is read only when that text is empty.
  const source = stringOr(pass.shader) || files.text(stringOr(pass.shaderFile));
  const program = await setup.program(stringOr(pass.id), completeFragment(source).source);
  program.reset();
  // The last argument looks for two whole words in the author's text. Both work in real pixels, so
  // setBuiltIns then hands out the size of the picture itself.
  const stage = new PassStage(
    gl,
    pass,
    program,
    attachPoint,
    isRead(files.contents.manifest, pass),
    setup.parameters,
    /\b(gl_FragCoord|texelFetch)\b/.test(source),
  );
  const problem = (reason: string): DrawingGap => ({ pointer, reason });
  if (stage.readsHair) setup.report(problem(hairIsGuessed));
  if (pass.vertexShaderFile) setup.report(problem('without its vertex shader'));
  for (const trigger of asList(pass.triggers)) {
    const uniform = stringOr(asObject(trigger).uniform);
    if (!stage.hasFloat(uniform)) continue;
    const drive = setup.triggers.drive(trigger, pointer);
    if (!drive.isNone) stage.driven.set(uniform, drive);
  }

  for (const { type, uniformName, source: from } of inputsOf(pass)) {
    const isSampled = program.samplers.some(({ name }) => name === uniformName);
    // A name that the shader does not sample needs no binding, and draw itself answers
    // inputImageTexture with the picture from before the pass.
    if (!isSampled || uniformName === 'inputImageTexture') continue;
    if (!attachPoints[attachPoint].typedInputs.includes(type)) {
      setup.report(problem(`its input "${uniformName}" is not bound after the 3D stage`));
      continue;
    }
    // Functions, so that only the entry for this input's type runs and no media is loaded for the
    // others. A type without an entry binds nothing.
    const bindings: Partial<Record<string, () => InputBinding | Promise<InputBinding>>> = {
      video:
        () =>
        ({ composite }) =>
          composite.picture.texture,
      asset: () => mediaInput(stage, stringOr(from)),
      sequence: () => mediaInput(stage, stringOr(from)),
      // A source that runs later in the chain gives its picture of the frame before. One that
      // failed to open or belongs to the other attach point is not in the map and gives undefined.
      previous_pass: () => () => siblings.get(stringOr(from))?.output?.texture,
      // Undefined on the first frame, since the output is kept after drawing.
      feedback: () => () => stage.output?.texture,
      depth_mask:
        () =>
        ({ cutouts }) =>
          cutouts.depth,
    };
    try {
      const binding = await bindings[type]?.();
      if (binding) stage.inputs.set(uniformName, binding);
    } catch (error) {
      // The pass still runs without this input; only a failure outside this block drops the whole
      // pass.
      setup.reportFailure(pointer, error, `its input "${uniformName}": `);
    }
    stage.readsDepth ||= type === 'depth_mask';
  }
  return stage;

  async function mediaInput(owner: PassStage, reference: string): Promise<InputBinding> {
    const media = await files.media(reference, 'straight');
    // With two sequences the last one gives the pass's only frame number.
    if (media.frameCount > 0) owner.sequence = media;
    return () => media.texture;
  }
}

/**
 * openPass fills inputs, driven, sequence and readsDepth after construction and before the first
 * draw. From then on output is the one field that changes.
 */
class PassStage implements Stage {
  readonly id: string;
  readonly inputs = new Map<string, InputBinding>();
  /** Uniforms that the face drives, in place of their own value. */
  readonly driven = new Map<string, TriggerDrive>();
  sequence: FilterMediaItem | undefined;
  readsDepth = false;
  readonly readsHair: boolean;
  /** What the pass drew last, where something reads it. */
  output: Surface | undefined;
  private readonly floats: ReadonlySet<string>;
  private readonly values: Readonly<Record<string, UniformValue>>;

  constructor(
    private readonly gl: WebGL2RenderingContext,
    pass: ChainPass,
    private readonly program: Program,
    private readonly attachPoint: ChainAttachPoint,
    private readonly keepsOutput: boolean,
    private readonly parameters: LiveParameters,
    /**
     * Needs the size that is really drawn. Others take steps of some pixels, which have to reach as far
     * in a smaller picture.
     */
    private readonly countsPixels: boolean,
  ) {
    this.id = stringOr(pass.id);
    this.readsHair =
      program.has('u_hasHairMatte') || program.samplers.some(({ name }) => name === 'hairMatte');
    const uniforms = asList(pass.uniforms).map(asObject);
    const floats = uniforms.filter(({ type }) => type === 'float');
    this.floats = new Set(floats.map(({ name }) => stringOr(name)));
    for (const { name } of uniforms) parameters.declareUniform(stringOr(name));
    // Only null or undefined falls back to the default, so a value of 0 with a default of 1 stays
    // 0. Of two entries with the same name the last wins.
    this.values = Object.fromEntries(
      uniforms.map(({ name, value, default: initial }) => {
        return [stringOr(name), uniformValue(value ?? initial)];
      }),
    );
  }

  draw(frame: Frame): void {
    const { program } = this;
    // Drawn on its own, so before this pass begins.
    if (this.readsDepth) void frame.cutouts.depth;
    if (this.readsHair) void frame.cutouts.hair;
    frame.composite.redraw((before) => {
      program.use();
      // Later writes win, so the order matters: the manifest's values, then live parameters, then
      // what the face drives, then the built-ins.
      program.setAll(this.values);
      for (const name of Object.keys(this.values)) {
        const live = this.parameters.uniform(name);
        if (live !== undefined) program.set(name, live);
      }
      for (const [name, { value }] of this.driven) program.set(name, value);
      this.setBuiltIns(frame);
      // The pass's own input goes before a built-in sampler of the same name, which also steps in
      // when the input has no texture yet.
      program.bind((name) => {
        if (name === 'inputImageTexture') return before.texture;
        return (
          this.inputs.get(name)?.(frame) ?? builtInSamplers.get(name)?.(frame, this.attachPoint)
        );
      });
      program.drawFullFrame();
    });
    if (this.keepsOutput) this.keepOutput(frame.composite.picture);
  }

  /**
   * Frees just the kept copy; the program and the media come from the setup and are not this
   * stage's to release.
   */
  dispose(): void {
    this.output?.dispose();
  }

  hasFloat(uniform: string): boolean {
    return this.floats.has(uniform);
  }

  private setBuiltIns(drawn: Frame): void {
    const { program, attachPoint } = this;
    // Spread into a new object, so that the frame which the other stages receive keeps its own
    // outputSize.
    const frame = this.countsPixels ? { ...drawn, outputSize: drawn.composite.picture } : drawn;
    const { symbols } = attachPoints[attachPoint];
    for (const name of program.uniformNames) {
      // A built-in name that this attach point does not offer is left alone and keeps whatever the
      // pass gave it.
      const bind = symbols.includes(name) ? builtInUniforms.get(name) : undefined;
      // Of all built-in names only this one gives way to the filter's own.
      if (!bind || (name === 'strength' && Object.hasOwn(this.values, name))) continue;
      program.set(name, bind(frame, attachPoint));
    }
    // Set after the loop, so the sequence's frame number replaces any value written to this name
    // before.
    if (this.sequence) program.set('u_currentFrame', frameAt(this.sequence, frame.seconds));
    if (this.readsDepth) program.set('u_hasDepthMask', frame.cutouts.depth ? 1 : 0);
  }

  /**
   * Copies, because later stages go on redrawing the picture.
   */
  private keepOutput(picture: Surface): void {
    const { width, height } = picture;
    // Also true on the first call, when there is no output and undefined differs from the width.
    if (this.output?.width !== width || this.output.height !== height) {
      this.output?.dispose();
      this.output = new Surface(this.gl, width, height);
    }
    this.output.copyFrom(picture);
  }
}

/**
 * A list keeps its length, with 0 for unusable parts: [1, null, 2] becomes [1, 0, 2]. A missing
 * value becomes 0.
 */
function uniformValue(value: unknown): UniformValue {
  if (Array.isArray(value)) return value.map((part) => finiteOr(part, 0));
  return typeof value === 'boolean' ? value : finiteOr(value, 0);
}
