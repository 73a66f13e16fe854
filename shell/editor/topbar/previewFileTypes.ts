/** Extensions of the files that the engine preview can play in place of a camera. */
export const previewImageExtensions = ['png', 'jpg', 'jpeg', 'webp'] as const;
export const previewVideoExtensions = ['mp4', 'mov', 'webm', 'm4v'] as const;
