/*
 * Checks the gate before the tools through the real stores: what the home surface lets through,
 * how an unknown name is answered, and that each catalogue is a copy. The stores outlive a single
 * test, so each one starts from the editor surface and a new project.
 */
import { beforeEach, expect, test } from 'vitest';
import { useProjectStore } from '../../document/store/projectStore';
import { AppSurfaceStore } from '../../workbench/appSurface';
import { aiToolCatalogue } from './catalogue';
import { executeTool } from './executeTool';

const call = (name: string, args = {}) => executeTool({ id: '1', name, args });

beforeEach(() => {
  AppSurfaceStore.getState().setSurface('editor');
  useProjectStore.getState().createNewProject('Test');
});

test('the home screen lets only those tools through that need no filter', async () => {
  AppSurfaceStore.getState().setSurface('home');
  const refusal = { error: 'No project is open. Call new_project or open_template first.' };
  expect(await call('read_state')).toEqual(refusal);
  // The surface is checked before the name, so even an unknown name gets this refusal.
  expect(await call('no_such_tool')).toEqual(refusal);
  expect(await call('read_device_perf')).not.toEqual(refusal);
});

test('unknown names are refused, those that every object knows included', async () => {
  // Every plain object inherits this name, so a lookup that counts inherited keys would accept it.
  expect(await call('constructor')).toEqual({ error: 'Unknown tool "constructor".' });
});

test('the catalogue is the caller’s own to change', () => {
  for (const { parameters } of aiToolCatalogue()) {
    Object.assign(parameters.properties, { extra: {} });
  }
  for (const { parameters } of aiToolCatalogue()) {
    expect(parameters.properties).not.toHaveProperty('extra');
  }
});
