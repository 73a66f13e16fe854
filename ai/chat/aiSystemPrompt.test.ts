/*
 * Guards the system prompt against naming tools or fields that the catalogue, the shader API and
 * the cost estimate do not contain.
 */
import { expect, test } from 'vitest';
import { aiToolCatalogue } from '../tools/catalogue';
import { shaderCostEstimate } from '../tools/reading/codeCost';
import { getShaderApi } from '../tools/shaders/shaderApi';
import { aiSystemPrompt } from './aiSystemPrompt';

test('the instructions name only what exists, on one line', () => {
  const known = JSON.stringify([aiToolCatalogue(), getShaderApi(), shaderCostEstimate('')]);
  // Picks out snake_case and camelCase words, such as set_beauty.
  const names = aiSystemPrompt().match(/\b[a-z0-9]+(?:_[a-zA-Z0-9]+|[A-Z][a-zA-Z]*)+\b/g) ?? [];
  // Keeps the test from passing because the pattern finds nothing.
  expect(names.length).toBeGreaterThan(60);
  expect(names.filter((name) => !known.includes(name))).toEqual([]);
  expect(aiSystemPrompt()).not.toContain('\n');
});
