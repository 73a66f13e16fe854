export const storedMethod = 0;
export const deflatedMethod = 8;

export const localHeader = { signature: 0x04034b50, length: 30 } as const;
export const centralHeader = { signature: 0x02014b50, length: 46 } as const;
export const endRecord = { signature: 0x06054b50, length: 22 } as const;

/** Sizes and counts at these values stand for "see the 64-bit record", which is not supported. */
export const largestSize = 0xffff_ffff;
export const largestCount = 0xffff;
