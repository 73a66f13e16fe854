import { beforeEach, expect, test, vi } from 'vitest';
import type { ContentKind } from '../../../document/stack/projectContents';
import { addRecentProject } from '../../recents/recentProjects';
import type { ProjectFacts } from './projectFacts';
import { contentFilterChoices, sortProjectRows } from './projectRows';
import { createRecentProjects } from './recentProjectRows';
import { pendingProjectFacts } from './unknownFacts';

const stored = new Map<string, string>();

beforeEach(() => {
  stored.clear();
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, value: string) => stored.set(key, value),
  });
  for (const [time, name] of ['c', 'b', 'a'].entries())
    addRecentProject(`/${name}`, name, time + 1);
});

function factsOf(bytes: number, ...kinds: ContentKind[]): ProjectFacts {
  const facts = pendingProjectFacts();
  return { ...facts, bytes, contents: { ...facts.contents, kinds } };
}

/** Measurements that the test finishes by hand. */
function heldMeasurements() {
  const started: string[] = [];
  const finishers = new Map<string, (facts: ProjectFacts | Promise<never>) => void>();
  const measure = (path: string) => {
    started.push(path);
    return new Promise<ProjectFacts>((resolve) => finishers.set(path, resolve));
  };
  const finish = (path: string, facts: ProjectFacts | Promise<never>) => {
    finishers.get(path)?.(facts);
    return new Promise((resolve) => setTimeout(resolve));
  };
  const fail = (path: string, message: string) => finish(path, Promise.reject(new Error(message)));
  return { started, measure, finish, fail };
}

test('projects are measured one by one, also when one is forgotten meanwhile', async () => {
  const { started, measure, finish, fail } = heldMeasurements();
  const projects = createRecentProjects(measure);
  const statuses = () => projects.getState().rows.map(({ name, status }) => `${name} ${status}`);
  projects.open();
  expect(started).toEqual(['/a']);

  await fail('/a', 'Gone');
  expect(projects.getState().rows[0]).toMatchObject({ status: 'error', error: 'Gone' });
  expect(started).toEqual(['/a', '/b']);

  projects.getState().forget('/c');
  expect(statuses()).toEqual(['a pending', 'b pending']);
  expect(started).toEqual(['/a', '/b']);

  // What failed is tried again, what succeeded is remembered.
  await finish('/b', factsOf(1));
  expect(statuses()).toEqual(['a measuring', 'b ready']);
  projects.getState().forget('/a');
  await finish('/a', factsOf(1));
  expect(statuses()).toEqual(['b ready']);
  expect(started).toEqual(['/a', '/b', '/a']);
});

test('measuring stops with the home screen, and goes on when it is back', async () => {
  const { started, measure, finish } = heldMeasurements();
  const projects = createRecentProjects(measure);
  const close = projects.open();
  close();
  await finish('/a', factsOf(1));
  expect(started).toEqual(['/a']);
  projects.open();
  expect(started).toEqual(['/a', '/b']);
});

test('unmeasured projects sort last by size and offer nothing to filter by', async () => {
  const { measure, finish } = heldMeasurements();
  const projects = createRecentProjects(measure);
  projects.open();
  expect(contentFilterChoices(projects.getState().rows)).toHaveLength(1);
  await finish('/a', factsOf(1, 'text'));
  await finish('/b', factsOf(2, 'face', 'text'));
  const { rows } = projects.getState();
  expect(sortProjectRows(rows, 'size').map(({ name }) => name)).toEqual(['b', 'a', 'c']);
  expect(contentFilterChoices(rows).map(({ label }) => label)).toEqual(['All', 'Text', 'Face']);
});
