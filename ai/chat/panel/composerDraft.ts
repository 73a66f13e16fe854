import { create } from 'zustand';
import type { AiImage } from '../../../bridge/aiRecords';

const maxImages = 6;

interface ComposerDraft {
  readonly prompt: string;
  /** The reference pictures that go with the next prompt. */
  readonly images: readonly AiImage[];
}

const emptyDraft: ComposerDraft = { prompt: '', images: [] };

/** What the author is about to say. It waits while another panel is looked at. */
export const useComposerDraft = create<ComposerDraft>()(() => emptyDraft);

export const setPrompt = (prompt: string) => useComposerDraft.setState({ prompt });
export const clearDraft = () => useComposerDraft.setState(emptyDraft);

export const addImages = (added: readonly AiImage[]) =>
  useComposerDraft.setState(({ images }) => ({
    images: [...images, ...added].slice(0, maxImages),
  }));

export const removeImage = (removed: AiImage) =>
  useComposerDraft.setState(({ images }) => ({
    images: images.filter((image) => image !== removed),
  }));
