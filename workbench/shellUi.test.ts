/*
 * Drives the shell's store through its actions, without any view, and checks the rules that tie
 * fields together: width with open rail, mode with tab, dialog with step.
 */
import { beforeEach, expect, test } from 'vitest';
import { shownTab } from './rightPanelTabs';
import { useShellUi } from './shellUi';

const shell = () => useShellUi.getState();
const initial = shell();
// `true` replaces the whole state instead of merging; `initial` holds the actions too, so they
// survive.
beforeEach(() => useShellUi.setState(initial, true));

test('region sizes are whole pixels within their bounds, and the rail opens with its width', () => {
  // The labels need 132 pixels, compared after rounding: 131.6 becomes 132 and opens the rail,
  // 131.4 becomes 131 and closes it.
  const rail = [131.6, 131.4, 1000].map((width) => {
    shell().setRailW(width);
    return [shell().railW, shell().railOpen];
  });
  expect(rail).toEqual([
    [132, true],
    [131, false],
    [280, true],
  ]);
  shell().toggleRail();
  expect(shell()).toMatchObject({ railW: 56, railOpen: false });
  // Opening gives the fixed 196, not the 280 the rail had before it was closed.
  shell().toggleRail();
  expect(shell()).toMatchObject({ railW: 196, railOpen: true });

  shell().setPanelW(279.6);
  shell().setLayersH(9000);
  expect(shell()).toMatchObject({ panelW: 280, layersH: 640 });
});

test('guided mode leaves the code tab for good, and "Add a layer" forgets its last step', () => {
  shell().setTab('code');
  shell().setMode('guided');
  shell().setMode('everything');
  expect(shell().tab).toBe('layers');
  expect(shownTab('guided', 'code')).toBe('layers');

  shell().setAddLayerOpen(true, 'object');
  shell().setAddLayerOpen(true);
  expect(shell().addLayerStep).toBe('layer');
});
