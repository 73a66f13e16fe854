import type { HelperSnippet } from '../contract/helperSnippets';
import { shaderContract } from '../contract/shaderContract';
import { blankGlslComments, glslIdentifiers } from './glslText';
import type { HeaderRequest } from './headerRequest';

/** The request's own list when it has one, else the helpers that its source calls. */
export function requestedHelperNames(request: HeaderRequest): ReadonlySet<string> {
  if (request.helpers) return new Set(request.helpers);
  return helperNamesFor(request.source ?? '');
}

/**
 * The helpers that a source calls, with those that its starter brought. One that the source defines
 * itself is left out: GLSL refuses a second body.
 */
export function helperNamesFor(
  source: string,
  starterHelpers: readonly string[] = [],
): ReadonlySet<string> {
  const used = glslIdentifiers(source);
  const wanted = shaderContract.helpers.filter(
    (helper) =>
      (used.has(helper.name) || starterHelpers.includes(helper.name)) && !defines(source, helper),
  );
  return new Set(wanted.map(({ name }) => name));
}

function defines(source: string, { name, signature }: HelperSnippet): boolean {
  const definition = new RegExp(`\\b${name}\\s*\\(([^()]*)\\)\\s*\\{`, 'g');
  const own = parameterTypes(signature.slice(signature.indexOf('(') + 1, -1));
  return [...blankGlslComments(source).matchAll(definition)].some(
    ([, parameters = '']) => parameterTypes(parameters) === own,
  );
}

function parameterTypes(parameters: string): string {
  return parameters
    .replace(/\b(?:const|in|out|inout|lowp|mediump|highp)\b/g, '')
    .split(',')
    .map((parameter) => parameter.trim().split(/\s+/)[0])
    .join();
}
