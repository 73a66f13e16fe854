import type { StoreApi } from 'zustand';

/** Work that waits for a dialog's answer; null when the author cancels. */
export interface DialogRequest<Answer> {
  readonly resolve: (answer: Answer | null) => void;
}

/** Holds the question that a dialog's host is to show; at most one. */
export interface DialogRequestStore<Request> {
  readonly request: Request | null;
  set(request: Request | null): void;
}

export const dialogRequestStore =
  <Request>() =>
  (set: StoreApi<DialogRequestStore<Request>>['setState']): DialogRequestStore<Request> => ({
    request: null,
    set: (request) => set({ request }),
  });

/** Shows the question; one that was still open counts as cancelled. */
export function askInDialog<Answer, Request extends DialogRequest<Answer>>(
  store: StoreApi<DialogRequestStore<Request>>,
  question: Omit<Request, 'resolve'>,
): Promise<Answer | null> {
  const { request, set } = store.getState();
  request?.resolve(null);
  return new Promise((settle) => {
    const resolve = (answer: Answer | null) => {
      if (store.getState().request?.resolve === resolve) set(null);
      settle(answer);
    };
    set({ ...question, resolve } as Request);
  });
}
