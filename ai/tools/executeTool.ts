/*
 * Runs a tool by its name and always answers with a result. dispatchTool checks the surface and
 * the name, then runs the table's function as an undo step of its own; executeTool adds reminders
 * to look at a placed model. The flag placementUnobserved lives across calls: a successful
 * placement sets it, a successful observation clears it, and stop_preview reads it.
 */
import { asObject } from '../../base/json';
import { messageOf } from '../../base/messageOf';
import type { AiToolCall, AiToolResult } from '../../bridge/aiRecords';
import { endUndoStep } from '../../document/store/projectStore';
import { AppSurfaceStore } from '../../workbench/appSurface';
import { isToolName, type ToolName } from './catalogue';
import { noProjectYet, openProject } from './openFilter';
import { selectChangedLayer } from './selectChangedLayer';
import { toolTable } from './toolTable';

/**
 * The names are checked against ToolName where the set is built, while the wider type lets it be
 * asked about any string a caller sends.
 */
const homeSurfaceTools: ReadonlySet<string> = new Set<ToolName>([
  'list_templates',
  'open_template',
  'new_project',
  'get_game_api',
  'get_shader_api',
  'get_capabilities',
  'read_device_perf',
]);
const openingTools: ReadonlySet<string> = new Set<ToolName>(['open_template', 'new_project']);
const placementTools: ReadonlySet<string> = new Set<ToolName>(['add_model', 'set_model_transform']);
const observationTools: ReadonlySet<string> = new Set<ToolName>(['observe_3d', 'observe_frame']);

/** The last change of a model's place has not been looked at. */
let placementUnobserved = false;

/** Runs one call of the model or of a local agent. Failures are answers, never exceptions. */
export async function executeTool(call: AiToolCall): Promise<AiToolResult> {
  const result = await dispatchTool(call);
  const isSuccess = !Object.hasOwn(result, 'error');
  if (isSuccess && placementTools.has(call.name)) {
    placementUnobserved = true;
    return {
      ...result,
      verify:
        'NOT VERIFIED: you have not looked at this placement yet. Before you say how it sits, call observe_3d (front, a side, top) and observe_frame, and describe ONLY what those images show — which facial features it covers or overlaps (mouth, lips, eyes, nostrils) and whether it is wider/narrower than them.',
    };
  }
  if (isSuccess && observationTools.has(call.name)) placementUnobserved = false;
  return call.name === 'stop_preview' && placementUnobserved
    ? {
        ...result,
        verify:
          'The last placement change was never observed — do not describe its fit as confirmed.',
      }
    : result;
}

async function dispatchTool({ name, args }: AiToolCall): Promise<AiToolResult> {
  const { surface, setSurface } = AppSurfaceStore.getState();
  if (surface === 'home' && !homeSurfaceTools.has(name)) return noProjectYet;
  if (!isToolName(name)) return { error: `Unknown tool "${name}".` };
  try {
    const before = openProject();
    // Ending the step here keeps this call's changes apart from earlier edits; the one in the
    // finally block does the same for later edits, even after a throw.
    endUndoStep();
    // The await has to stay inside the try, or a rejected promise would get past the catch.
    const result = await toolTable[name](asObject(args));
    if (openingTools.has(name) && !Object.hasOwn(result, 'error') && openProject()) {
      // The next call follows before the screen has changed.
      setSurface('editor');
    }
    selectChangedLayer(before);
    return result;
  } catch (error) {
    return { error: messageOf(error) };
  } finally {
    endUndoStep();
  }
}
