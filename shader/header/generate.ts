/*
 * Builds a shader header by letting a list of sections write into one shared `HeaderBuilder`,
 * which collects lines, symbols, omissions and problems until `finish` turns them into the result.
 * The order of the sections is the order of the text. The closing comment counts the omissions, so
 * it has to follow every section, and the check of the text comes last so that it sees all of it.
 */
import { adrenoPrecheck } from './adrenoPrecheck';
import type { GeneratedHeader } from './generatedHeader';
import { HeaderBuilder } from './headerBuilder';
import type { HeaderRequest } from './headerRequest';
import { normalizeFragmentCheck } from './normalizeFragment';
import { writeAlwaysThere } from './sections/alwaysThere';
import { writeBanner } from './sections/banner';
import { writeBindingSection } from './sections/bindingSection';
import { depthSection, hairSection, personSection } from './sections/cutouts';
import { writeFaceSections } from './sections/face';
import { writeFeedback } from './sections/feedback';
import { writeHand } from './sections/hand';
import { writeHelpers } from './sections/helpers';
import { writeHistory } from './sections/history';
import { writeInputs } from './sections/inputs';
import { writeMaskSurface } from './sections/maskSurface';
import { writeValues } from './sections/values';

type Section = (header: HeaderBuilder, request: HeaderRequest) => void;

/**
 * Serves both pre-3D and post-3D; a section that doesn't apply has to find that out from the
 * header or the request.
 */
const chainSections: readonly Section[] = [
  writeAlwaysThere,
  writeInputs,
  (header, request) => writeBindingSection(header, request, personSection),
  (header, request) => writeBindingSection(header, request, hairSection),
  (header, request) => writeBindingSection(header, request, depthSection(request)),
  writeFaceSections,
  writeHand,
  writeHistory,
  writeFeedback,
  noteCamera,
];

/** Writes the header of a custom shader: what applies where it runs and what its pass asks for. */
export function generateShaderHeader(request: HeaderRequest): GeneratedHeader {
  const header = new HeaderBuilder(request.attachPoint);
  // The mask swaps all chain sections for one of its own, but shares the banner, helpers and
  // values.
  const sections = request.attachPoint === 'face_mask' ? [writeMaskSurface] : chainSections;
  for (const write of [writeBanner, ...sections, writeHelpers, writeValues]) write(header, request);
  writeClosing(header);
  checkOwnText(header);
  return header.finish();
}

function noteCamera(header: HeaderBuilder): void {
  header.omit(
    'sampleCamera',
    'not-in-contract',
    header.attachPoint === 'pre_3d'
      ? 'The untouched camera frame is the input to the FIRST pre-3D pass, and nothing rebinds it for later ones. There is no camera uniform in the contract, so sampleScene() is the only honest reader.'
      : 'Nothing binds the raw camera frame at post-3D. sampleScene() is the finished composite; the camera underneath it is not addressable.',
  );
}

function writeClosing(header: HeaderBuilder): void {
  // Only these two reasons are counted; what is never emitted or not in the contract can't be
  // turned on anywhere.
  const count = (reason: string) =>
    header.omitted.filter((omission) => omission.reason === reason).length;
  const unasked = count('not-requested');
  const elsewhere = count('not-at-this-attach-point');
  // One unasked and two elsewhere read "1 more built-in applies …; 2 more belong to another attach
  // point …".
  let text =
    unasked === 1
      ? '1 more built-in applies at this attach point and was not asked for'
      : `${unasked} more built-ins apply at this attach point and were not asked for`;
  if (elsewhere > 0) {
    text += `; ${elsewhere} more ${elsewhere === 1 ? 'belongs' : 'belong'} to another attach point and would read zero here`;
  }
  header.line('');
  header.comment(
    `${text}. Turn them on in the pass's Resources, or open the Uniform Reference drawer for the full list with coordinate systems and gates.`,
  );
}

/**
 * Looks at the generated text, not at the author's shader. A finding becomes a problem, and the
 * header is returned all the same.
 */
function checkOwnText(header: HeaderBuilder): void {
  const precheck = adrenoPrecheck(header.source);
  if (!precheck.safe) {
    header.problem('error', 'precheck.adreno_const_array_double_indirection', precheck.reason);
  }
  const rewrite = normalizeFragmentCheck(header.source);
  if (rewrite) header.problem('error', 'header.normalize_fragment_shift', rewrite);
}
