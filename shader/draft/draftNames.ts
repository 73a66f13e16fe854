import type { ShaderDraft } from './shaderDraft';

/** "My Glow!!" becomes "my_glow": the base of file names and pass ids. */
export function shaderBaseName(text: string): string {
  const words = text.toLowerCase().match(/[a-z0-9]+/g);
  return words?.join('_') ?? 'new_pass';
}

export const shaderFileName = ({ file }: Pick<ShaderDraft, 'file'>) => `${file}.frag`;
export const shaderFilePath = (draft: Pick<ShaderDraft, 'file'>) =>
  `shaders/${shaderFileName(draft)}`;
