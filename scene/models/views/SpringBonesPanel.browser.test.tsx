/*
 * Runs the spring panel in a real browser and works it through roles and visible text. Most tests
 * mount it in Host, a stateful parent that logs each reported config and passes it back in, so a
 * click shows its effect on the next render. One test uses Filter instead, whose config comes from
 * a store that changes outside the panel.
 */
import { useState } from 'react';
import { expect, it, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { create } from 'zustand';
import type { DetectedSpringChain } from '../../../gltf/springChains';
import { mount } from '../../../ui/testing/mount';
import { type SpringBonesConfig, tuneSpringChain } from '../springTuning';
import { SpringBonesPanel } from './SpringBonesPanel';

/**
 * Names the bones after the chain, so "Hair" with length 3 has Hair_0 to Hair_2.
 */
const chain = (name: string, length: number): DetectedSpringChain => ({
  name,
  bones: Array.from({ length }, (_, i) => `${name}_${i}`),
  reason: 'prefix',
  confidence: 'high',
});

interface HostProps {
  readonly detected: readonly DetectedSpringChain[];
  readonly initial: SpringBonesConfig | null;
  readonly reported: (SpringBonesConfig | null)[];
}

/** Keeps what the panel reports, as the editor does. */
function Host({ detected, initial, reported }: HostProps) {
  const [config, setConfig] = useState(initial);
  const keep = (next: SpringBonesConfig | null) => {
    reported.push(next);
    setConfig(next);
  };
  return (
    <SpringBonesPanel assetName="cat.glb" detected={detected} config={config} onChange={keep} />
  );
}

/**
 * Returns the live array that Host goes on pushing to, so a test can look at it again after each
 * step.
 */
function show(detected: readonly DetectedSpringChain[], initial: SpringBonesConfig | null = null) {
  const reported: (SpringBonesConfig | null)[] = [];
  mount(<Host detected={detected} initial={initial} reported={reported} />);
  return reported;
}

const press = (name: string) => userEvent.click(page.getByRole('button', { name }));

it('turns chains on and off, and forgets the springs with the last of them', async () => {
  // The block's unknown member and its own teleport angle must survive, since the new config is
  // laid over the old one.
  const reported = show([chain('Hair', 3), chain('Tail', 2)], { custom: 1, teleportDegrees: 30 });
  await press('Enable all (2)');
  expect(reported.at(-1)).toMatchObject({
    custom: 1,
    enabled: true,
    teleportDegrees: 30,
    driverScale: 1,
    uiFeel: { s: 0.8, d: 0.45, g: 0.15, m: 1 },
  });
  await expect.element(page.getByText('2 on · 5 joints')).toBeVisible();
  await userEvent.click(page.getByRole('checkbox', { name: 'Hair' }));
  // Tail remains alone; unticking it as well leaves an empty list, which is reported as null
  // rather than as a block without chains.
  expect(reported.at(-1)?.chains?.map(({ name }) => name)).toEqual(['Tail']);
  await userEvent.click(page.getByRole('checkbox', { name: 'Tail' }));
  expect(reported.at(-1)).toBeNull();
});

it('says that chains which are only set up do not swing yet', async () => {
  // The stored chain has one joint but the detected one has three. Enabling all builds the chain
  // anew from the detected bones, hence the change from 1 to 3 joints.
  show([chain('Hair', 3)], { enabled: false, chains: [{ name: 'Hair', joints: ['Hair_0'] }] });
  const note = page.getByText(/springs are off/);
  await expect.element(note).toBeVisible();
  await expect.element(page.getByText('all off · 1 joints')).toBeVisible();
  await press('Enable all (1)');
  await expect.element(note).not.toBeInTheDocument();
  await expect.element(page.getByText('1 on · 3 joints')).toBeVisible();
});

it('tunes the chains in use again when a slider moves', async () => {
  // The null entry is dropped, so no chain counts as being in use, yet the sliders still start
  // from uiFeel.
  const reported = show([chain('Hair', 1)], {
    chains: [null as never],
    uiFeel: { s: 1.5, d: 0.45, g: 0, m: 2 },
  });
  const stiffness = page.getByRole('slider', { name: 'Stiffness' });
  await expect.element(stiffness).toHaveAttribute('aria-valuenow', '1.5');
  stiffness.element().focus();
  await userEvent.keyboard('{ArrowRight}');
  // The slider went from 1.5 to 1.55 in the panel's own state only, as there was no chain to tune.
  expect(reported).toEqual([]);
  await userEvent.click(page.getByRole('checkbox', { name: 'Hair' }));
  // The click moved the focus to the checkbox. The next step goes from the kept 1.55 to 1.6, which
  // a lone hair joint receives as 0.8 × 1.6 / 0.8.
  stiffness.element().focus();
  await userEvent.keyboard('{ArrowRight}');
  expect(reported.at(-1)).toMatchObject({
    driverScale: 2,
    uiFeel: { s: 1.6 },
    chains: [{ joints: [{ stiffness: 1.6 }] }],
  });
});

const useFilter = create<SpringBonesConfig>()(() => ({}));

/**
 * Ignores what the panel reports, so only the store can change what it shows.
 */
const Filter = () => (
  <SpringBonesPanel
    assetName="cat.glb"
    detected={[chain('Tail', 2)]}
    config={useFilter()}
    onChange={() => undefined}
  />
);

it('shows what the filter holds, also where only the joints tell, and follows its changes', async () => {
  // Without uiFeel the sliders are worked out from the root joint: its stiffness is 0.9 × 1.2 /
  // 0.8 = 1.35, and dividing by 0.9 / 0.8 gives 1.2 again. Motion comes from driverScale.
  const chains = [tuneSpringChain({ name: 'Tail', joints: ['Tail_0', 'Tail_1'] }, 1.2, 0.6, 0.3)];
  const values = () =>
    page
      .getByRole('slider')
      .elements()
      .map((slider) => Number(slider.getAttribute('aria-valuenow')));
  useFilter.setState({ chains, driverScale: 3 });
  mount(<Filter />);
  expect(values()).toEqual([1.2, 0.6, 0.3, 3]);
  // setState merges, so driverScale is still 3 here, but the remembered motion of 1 takes
  // precedence.
  useFilter.setState({ chains, uiFeel: { s: 0.5, d: 0.4, g: 0, m: 1 } });
  await expect.poll(values).toEqual([0.5, 0.4, 0, 1]);
});

it('asks before it clears, and warns of more joints than fit', async () => {
  const confirm = vi.spyOn(window, 'confirm').mockReturnValue(false);
  const reported = show([chain('Hair', 48), chain('Tail', 1)]);
  const warning = page.getByText(/skinning shader caps at 64/);
  // 48 joints are just within the limit for the warning; the 49th brings it up.
  await userEvent.click(page.getByRole('checkbox', { name: 'Hair' }));
  await expect.element(warning).not.toBeInTheDocument();
  await userEvent.click(page.getByRole('checkbox', { name: 'Tail' }));
  await expect.element(warning).toHaveTextContent(/^49 joints\./);
  await press('Clear');
  expect(confirm.mock.calls[0]?.[0]).toMatch(/^Clear 2 spring chains\?\n\nPer-joint/);
  // Both reports come from the two ticks; the declined question added none.
  expect(reported).toHaveLength(2);
  confirm.mockReturnValue(true);
  await press('Clear');
  expect(reported.at(-1)).toBeNull();
  confirm.mockRestore();
});

it('explains how to rig a model without chains', async () => {
  show([], { chains: [{ name: 'Hair', joints: ['a'] }] });
  await expect.element(page.getByText(/^No dangling bone chains found/)).toBeVisible();
  await expect.element(page.getByRole('slider')).not.toBeInTheDocument();
});
