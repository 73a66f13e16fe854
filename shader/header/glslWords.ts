/**
 * Provides the words that GLSL ES 3.00 has already given a meaning, as two arrays: keywords and
 * built-in functions. Each is written as wrapped text and split once, when the module loads, so a
 * word added anywhere in the text becomes an entry. Entries are whole words in their exact case:
 * `sampler2D` is one, `sampler2d` isn't, and `smooth` is found apart from `smoothstep`. A check of
 * a name's shape can't replace them, since `isGlslIdentifier` accepts both `float` and `mix`.
 */
function words(text: string): string[] {
  // Without the trim, the line break or blanks at the start of a text would give an empty first
  // entry. Line breaks, indentation and the blank line among the keywords each count as a single
  // separator.
  return text.trim().split(/\s+/);
}

/** Keywords of GLSL ES 3.00, those kept for later versions included. */
export const glslKeywords = words(`
  const uniform layout centroid flat smooth break continue do for while switch case default if else
  in out inout float int void bool true false invariant discard return struct precision lowp mediump
  highp uint mat2 mat3 mat4 mat2x2 mat2x3 mat2x4 mat3x2 mat3x3 mat3x4 mat4x2 mat4x3 mat4x4 vec2 vec3
  vec4 ivec2 ivec3 ivec4 bvec2 bvec3 bvec4 uvec2 uvec3 uvec4 sampler2D sampler3D samplerCube
  sampler2DShadow samplerCubeShadow sampler2DArray sampler2DArrayShadow isampler2D isampler3D
  isamplerCube isampler2DArray usampler2D usampler3D usamplerCube usampler2DArray

  attribute varying coherent volatile restrict readonly writeonly resource atomic_uint noperspective
  patch sample subroutine common partition active asm class union enum typedef template this goto
  inline noinline public static extern external interface long short double half fixed unsigned
  superp input output hvec2 hvec3 hvec4 dvec2 dvec3 dvec4 fvec2 fvec3 fvec4 sampler3DRect filter
  sizeof cast namespace using sampler1D sampler1DShadow sampler1DArray sampler1DArrayShadow
  isampler1D isampler1DArray usampler1D usampler1DArray sampler2DRect sampler2DRectShadow
  isampler2DRect usampler2DRect samplerBuffer isamplerBuffer usamplerBuffer sampler2DMS isampler2DMS
  usampler2DMS sampler2DMSArray isampler2DMSArray usampler2DMSArray image1D iimage1D uimage1D image2D
  iimage2D uimage2D image3D iimage3D uimage3D image2DRect iimage2DRect uimage2DRect imageCube
  iimageCube uimageCube imageBuffer iimageBuffer uimageBuffer image1DArray iimage1DArray
  uimage1DArray image2DArray iimage2DArray uimage2DArray`);

/** Functions that the language itself defines; a uniform of that name hides or breaks them. */
export const glslFunctions = words(`
  radians degrees sin cos tan asin acos atan sinh cosh tanh asinh acosh atanh pow exp log exp2 log2
  sqrt inversesqrt abs sign floor trunc round roundEven ceil fract mod modf min max clamp mix step
  smoothstep isnan isinf floatBitsToInt floatBitsToUint intBitsToFloat uintBitsToFloat packSnorm2x16
  unpackSnorm2x16 packUnorm2x16 unpackUnorm2x16 packHalf2x16 unpackHalf2x16 length distance dot cross
  normalize faceforward reflect refract matrixCompMult outerProduct transpose determinant inverse
  lessThan lessThanEqual greaterThan greaterThanEqual equal notEqual any all not texture textureSize
  textureProj textureLod textureOffset texelFetch texelFetchOffset textureProjOffset textureLodOffset
  textureProjLod textureProjLodOffset textureGrad textureGradOffset textureProjGrad
  textureProjGradOffset dFdx dFdy fwidth`);
