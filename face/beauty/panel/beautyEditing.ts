import { createContext, useContext } from 'react';
import { useStore } from 'zustand';
import { createStore } from 'zustand/vanilla';
import { asObject } from '../../../base/json';
import type { FilterManifest } from '../../../document/filterManifest';
import { editManifest } from '../../../document/store/editManifest';
import { useProjectStore } from '../../../document/store/projectStore';
import { useEnginePreview } from '../../../engine/useEnginePreview';
import { useBeautySelection } from '../beautySelection';
import {
  beautyFromManifest,
  mergeBeautyFromManifest,
  writeBeautyToManifest,
} from '../beautySettings';
import type { BeautyState } from '../beautyState';

const blockOf = (manifest: FilterManifest | undefined) => asObject(manifest?.metadata).beauty;
const textOf = (block: unknown) => JSON.stringify(block ?? null);
const openManifest = () => useProjectStore.getState().project?.manifest;

/** The settings while a panel edits them: between its controls, the project and the preview. */
export class BeautyEditing {
  private readonly store = createStore<BeautyState>()(() =>
    beautyFromManifest(blockOf(openManifest())),
  );
  readonly state: Pick<typeof this.store, 'getState' | 'getInitialState' | 'subscribe'> =
    this.store;
  /** The block that the state goes with. */
  private knownText = textOf(blockOf(openManifest()));

  /** Gives a function that ends it. */
  open(): () => void {
    this.follow();
    this.showInPreview();
    const endings = [
      this.state.subscribe(() => this.showInPreview()),
      useProjectStore.subscribe(({ project }, before) => {
        if (project?.manifest.metadata !== before.project?.manifest.metadata) this.follow();
      }),
      useEnginePreview.subscribe(({ applyBeauty }, before) => {
        if (applyBeauty !== before.applyBeauty) this.showInPreview();
      }),
    ];
    return () => {
      for (const end of endings) end();
      useBeautySelection.setState({ isKept: false });
      // Nobody could bring the settings back into the preview and its recordings.
      if (this.state.getState().compare === 'off') this.showInPreview({ compare: 'on' });
    };
  }

  /** Leaves the project alone when the change shows in the preview only. */
  readonly change = (edit: (state: BeautyState) => BeautyState): void => {
    const before = this.state.getState();
    const state = edit(before);
    const manifest = openManifest();
    const withBeauty = (beauty: BeautyState) => manifest && writeBeautyToManifest(manifest, beauty);
    const edited = withBeauty(state);
    const text = textOf(blockOf(edited));
    // A block from elsewhere may say the same in other words, which alone is no reason to write it.
    const isSame = text === this.knownText || text === textOf(blockOf(withBeauty(before)));
    if (edited && !isSame) {
      this.knownText = text;
      useBeautySelection.setState({ isKept: true });
    }
    this.store.setState(state, true);
    if (edited && !isSame) editManifest(() => edited);
  };

  /** Takes over what others did to the block: undo, another panel, another project. */
  private follow(): void {
    const block = blockOf(openManifest());
    const text = textOf(block);
    if (text === this.knownText) return;
    this.knownText = text;
    useBeautySelection.setState({ isKept: false });
    this.store.setState(mergeBeautyFromManifest(this.state.getState(), block), true);
  }

  private showInPreview(change?: Partial<BeautyState>): void {
    useEnginePreview.getState().applyBeauty?.({ ...this.state.getState(), ...change });
  }
}

export const BeautyContext = createContext<BeautyEditing | null>(null);

export function useBeautyEditing(): BeautyEditing {
  const editing = useContext(BeautyContext);
  if (!editing) throw new Error('Beauty controls belong into a BeautyPanel.');
  return editing;
}

/** Draws a control anew only when its own part changes. */
export function useBeauty<Part>(select: (state: BeautyState) => Part): Part {
  return useStore(useBeautyEditing().state, select);
}
