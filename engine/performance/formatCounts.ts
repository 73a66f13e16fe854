export const formatMegabytes = (bytes: number) => `${(bytes / 1_048_576).toFixed(1)} MB`;

/** A whole number with the digit groups of the author's language. */
export const formatCount = (value: number) => Math.round(value).toLocaleString();
