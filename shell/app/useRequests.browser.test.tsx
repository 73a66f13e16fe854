/*
 * Mounts a component that uses the hook and counts its answers to a counter in a store.
 */
import { expect, test, vi } from 'vitest';
import { create } from 'zustand';
import { mount } from '../../ui/testing/mount';
import { useRequests } from './useRequests';

const requests = create<{ count: number }>()(() => ({ count: 0 }));
const answer = vi.fn();

function Host() {
  useRequests('sample', requests, ({ count }) => count, answer);
  return null;
}

test('each request is answered once, also across remounts and one made before the first', async () => {
  const answers = (count: number) => vi.waitFor(() => expect(answer).toHaveBeenCalledTimes(count));
  // Raised before the mount, so the answer must come from the hook's first look and not from its
  // subscription.
  requests.setState({ count: 1 });
  mount(<Host />);
  await answers(1);
  requests.setState({ count: 2 });
  // The same count again notifies subscribers but is no new request.
  requests.setState({ count: 2 });
  await answers(2);
  mount(<Host key="again" />);
  // An answer that must not come cannot be waited for, so it gets 50 ms to appear.
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(answer).toHaveBeenCalledTimes(2);
});
