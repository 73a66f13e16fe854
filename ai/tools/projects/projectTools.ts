/*
 * Lists templates and replaces the open project with a template or an empty filter. Work that
 * could be lost is protected by a consent, which has to be obtained before replaceProject or
 * startProject is called. Both openings pass through one helper that notes them when they succeed,
 * and a refusal ends in one shared answer.
 */
import { type JsonObject, stringOr } from '../../../base/json';
import type { AiToolResult } from '../../../bridge/aiRecords';
import { listTemplates } from '../../../import/templates/templateCatalogue';
import {
  askToDiscard,
  consentTo,
  replaceProject,
  startProject,
} from '../../../shell/session/replaceProject';
import { templateProject } from '../../../shell/session/templateProject';
import { noteOpening, openProject } from '../openFilter';
import { textIn } from '../toolArguments';

export function listTemplateNames(): AiToolResult {
  return { templates: listTemplates().map(({ id, name }) => ({ id, name })) };
}

export async function openTemplate(args: JsonObject): Promise<AiToolResult> {
  const key = stringOr(args.id).toLowerCase();
  if (!key) return { error: 'Pass a template id or name (see list_templates).' };
  const templates = listTemplates();
  // All ids are tried before any name, so a template whose name equals another one's id can't get
  // in its way.
  const template =
    templates.find(({ id }) => id.toLowerCase() === key) ??
    templates.find(({ name }) => name.toLowerCase() === key);
  if (!template) {
    const ids = templates.map(({ id }) => id).join(', ');
    return { error: `No template "${args.id}". Ids: ${ids}` };
  }
  // Asked only once the template is known, so a mistyped id doesn't bother the user with a
  // question.
  const consent = askToDiscard(`Let the assistant open the template “${template.name}”?`);
  if (!consent) return keptWork;
  const isOpen = await opened(
    replaceProject(consent, async () => (await templateProject(template)).project),
  );
  return isOpen
    ? { ok: true, opened: template.name, assets: openProject()?.assets.length ?? 0 }
    : keptWork;
}

export async function newProject(args: JsonObject): Promise<AiToolResult> {
  const name = textIn(args.name) ?? 'Untitled';
  const consent = askToDiscard('Let the assistant start a new filter?');
  // Without consent nothing is started, and the refusal is returned.
  const isOpen = consent && (await opened(startProject(consent, name)));
  return isOpen ? { ok: true, created: name } : keptWork;
}

/** Gives a tool that can start from nothing a project to work in. */
export async function ensureProject(name: string): Promise<boolean> {
  // No project is open at this point, so there is no work to ask about.
  if (!openProject()) await opened(startProject(consentTo('Start a new filter?'), name));
  return openProject() !== null;
}

/**
 * An opening that didn't happen must not be noted.
 */
async function opened(opening: Promise<boolean>): Promise<boolean> {
  const isOpen = await opening;
  if (isOpen) noteOpening();
  return isOpen;
}

const keptWork: AiToolResult = {
  error:
    'The open project stays open: the user did not want to give up its unsaved work. Go on in it, or ask the user to save it first.',
};
