export type UniformValue = number | boolean | ArrayLike<number>;

/** What a sampler reads: a texture, or null for an empty one. */
export type SamplerValue = WebGLTexture | null | undefined;

interface ActiveUniform {
  readonly location: WebGLUniformLocation;
  readonly type: number;
  readonly size: number;
}

interface ActiveSampler {
  readonly name: string;
  readonly unit: number;
  /** Which kind of texture it reads, such as TEXTURE_2D_ARRAY. */
  readonly target: number;
}

/** Covers the whole target. */
const fullFrameVertexShader = `#version 300 es
out vec2 textureCoordinate;

void main() {
  vec2 corner = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.0;
  textureCoordinate = corner;
  gl_Position = vec4(corner * 2.0 - 1.0, 0.0, 1.0);
}
`;

/** A linked pair of shaders, whose uniforms are set by name whatever their type. */
export class Program {
  readonly samplers: readonly ActiveSampler[];
  private readonly uniforms = new Map<string, ActiveUniform>();
  private readonly program: WebGLProgram;

  /** Throws with the compiler's first line. */
  constructor(
    private readonly gl: WebGL2RenderingContext,
    fragmentShader: string,
    vertexShader = fullFrameVertexShader,
  ) {
    this.program = link(gl, vertexShader, fragmentShader);
    const samplers: ActiveSampler[] = [];
    this.use();
    const count = gl.getProgramParameter(this.program, gl.ACTIVE_UNIFORMS) as number;
    for (let index = 0; index < count; index += 1) {
      const { name: fullName, type, size } = gl.getActiveUniform(this.program, index)!;
      const location = gl.getUniformLocation(this.program, fullName);
      if (!location) continue;
      const name = fullName.replace(/\[0\]$/, '');
      const target = samplerTargets[type];
      if (target === undefined) {
        this.uniforms.set(name, { location, type, size });
      } else {
        gl.uniform1i(location, samplers.length);
        samplers.push({ name, unit: samplers.length, target });
      }
    }
    this.samplers = samplers;
  }

  use(): void {
    // biome-ignore lint/correctness/useHookAtTopLevel: a WebGL call, not a hook
    this.gl.useProgram(this.program);
  }

  has(name: string): boolean {
    return this.uniforms.has(name);
  }

  get uniformNames(): Iterable<string> {
    return this.uniforms.keys();
  }

  /** The program must be in use. A uniform that the shaders don't have is passed over. */
  set(name: string, value: UniformValue): void {
    const uniform = this.uniforms.get(name);
    if (uniform) setUniform(this.gl, uniform, value);
  }

  /** Uniforms keep their values from one user of the program to the next. */
  reset(): void {
    this.use();
    for (const name of this.uniforms.keys()) this.set(name, 0);
  }

  setAll(values: Readonly<Record<string, UniformValue>>): void {
    for (const [name, value] of Object.entries(values)) this.set(name, value);
  }

  /** Binds a texture for every sampler; those without one read an empty texture. */
  bind(textureOf: (name: string) => SamplerValue): void {
    const { gl } = this;
    for (const { name, unit, target } of this.samplers) {
      gl.activeTexture(gl.TEXTURE0 + unit);
      gl.bindTexture(target, textureOf(name) ?? emptyTexture(gl, target));
    }
  }

  drawFullFrame(): void {
    this.gl.drawArrays(this.gl.TRIANGLES, 0, 3);
  }

  dispose(): void {
    this.gl.deleteProgram(this.program);
  }
}

function link(gl: WebGL2RenderingContext, vertex: string, fragment: string): WebGLProgram {
  const program = gl.createProgram();
  const shaders = [
    compile(gl, gl.VERTEX_SHADER, vertex),
    compile(gl, gl.FRAGMENT_SHADER, fragment),
  ];
  for (const shader of shaders) gl.attachShader(program, shader);
  gl.linkProgram(program);
  // Asking sooner would wait for each in turn.
  const isLinked = gl.getProgramParameter(program, gl.LINK_STATUS);
  const reason = isLinked
    ? ''
    : [...shaders.map((shader) => gl.getShaderInfoLog(shader)), gl.getProgramInfoLog(program)]
        .map((log) => log?.replaceAll('\0', '').trim().split('\n', 1)[0])
        .find(Boolean);
  for (const shader of shaders) gl.deleteShader(shader);
  if (isLinked) return program;
  gl.deleteProgram(program);
  throw new Error(reason || 'the shader does not link');
}

function compile(gl: WebGL2RenderingContext, type: number, source: string): WebGLShader {
  const shader = gl.createShader(type);
  if (!shader) throw new Error('the graphics context is lost');
  gl.shaderSource(shader, source);
  gl.compileShader(shader);
  return shader;
}

const samplerTargets: Readonly<Record<number, number>> = {
  [WebGL2RenderingContext.SAMPLER_2D]: WebGL2RenderingContext.TEXTURE_2D,
  [WebGL2RenderingContext.SAMPLER_2D_ARRAY]: WebGL2RenderingContext.TEXTURE_2D_ARRAY,
  [WebGL2RenderingContext.SAMPLER_3D]: WebGL2RenderingContext.TEXTURE_3D,
  [WebGL2RenderingContext.SAMPLER_CUBE]: WebGL2RenderingContext.TEXTURE_CUBE_MAP,
};

const emptyTextures = new WeakMap<WebGL2RenderingContext, Map<number, WebGLTexture>>();

/** Else a sampler would show whatever the pass before has left there. */
function emptyTexture(gl: WebGL2RenderingContext, target: number): WebGLTexture {
  const known = emptyTextures.get(gl) ?? new Map<number, WebGLTexture>();
  emptyTextures.set(gl, known);
  const found = known.get(target);
  if (found) return found;
  const texture = gl.createTexture();
  gl.bindTexture(target, texture);
  const pixel = new Uint8Array(4);
  const format = [gl.RGBA, gl.UNSIGNED_BYTE, pixel] as const;
  if (target === gl.TEXTURE_2D_ARRAY || target === gl.TEXTURE_3D) {
    gl.texImage3D(target, 0, gl.RGBA8, 1, 1, 1, 0, ...format);
  } else {
    const isCube = target === gl.TEXTURE_CUBE_MAP;
    for (let face = 0; face < (isCube ? 6 : 1); face += 1) {
      const side = isCube ? gl.TEXTURE_CUBE_MAP_POSITIVE_X + face : target;
      gl.texImage2D(side, 0, gl.RGBA8, 1, 1, 0, ...format);
    }
  }
  gl.texParameteri(target, gl.TEXTURE_MIN_FILTER, gl.NEAREST);
  known.set(target, texture);
  return texture;
}

type Upload = (
  gl: WebGL2RenderingContext,
  location: WebGLUniformLocation,
  numbers: Float32Array,
) => void;

/** By the uniform's type: how many numbers it holds, and how they get there. */
const uploads: Readonly<Record<number, readonly [components: number, upload: Upload]>> = {
  [WebGL2RenderingContext.FLOAT]: [1, (gl, at, numbers) => gl.uniform1fv(at, numbers)],
  [WebGL2RenderingContext.FLOAT_VEC2]: [2, (gl, at, numbers) => gl.uniform2fv(at, numbers)],
  [WebGL2RenderingContext.FLOAT_VEC3]: [3, (gl, at, numbers) => gl.uniform3fv(at, numbers)],
  [WebGL2RenderingContext.FLOAT_VEC4]: [4, (gl, at, numbers) => gl.uniform4fv(at, numbers)],
  [WebGL2RenderingContext.FLOAT_MAT3]: [9, (gl, at, m) => gl.uniformMatrix3fv(at, false, m)],
  [WebGL2RenderingContext.FLOAT_MAT4]: [16, (gl, at, m) => gl.uniformMatrix4fv(at, false, m)],
  [WebGL2RenderingContext.INT]: [1, (gl, at, numbers) => gl.uniform1iv(at, numbers)],
  [WebGL2RenderingContext.BOOL]: [1, (gl, at, numbers) => gl.uniform1iv(at, numbers)],
  [WebGL2RenderingContext.INT_VEC2]: [2, (gl, at, numbers) => gl.uniform2iv(at, numbers)],
  [WebGL2RenderingContext.INT_VEC3]: [3, (gl, at, numbers) => gl.uniform3iv(at, numbers)],
};

function setUniform(
  gl: WebGL2RenderingContext,
  { location, type, size }: ActiveUniform,
  value: UniformValue,
): void {
  const way = uploads[type];
  if (!way) return;
  const [components, upload] = way;
  const numbers = typeof value === 'object' ? value : [Number(value)];
  upload(gl, location, fitted(numbers, components * size));
}

/** As many numbers as the uniform takes; compilers drop the unread end of an array. */
function fitted(numbers: ArrayLike<number>, count: number): Float32Array {
  if (numbers instanceof Float32Array && numbers.length >= count) return numbers.subarray(0, count);
  const exact = new Float32Array(count);
  for (let at = 0; at < Math.min(count, numbers.length); at += 1) exact[at] = numbers[at]!;
  return exact;
}
