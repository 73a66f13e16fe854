/** Byte data from the page is a `Uint8Array`; a plain list of byte values is taken as well. */
export function asBytes(bytes: Uint8Array | readonly number[]): Uint8Array {
  return bytes instanceof Uint8Array ? bytes : Uint8Array.from(bytes);
}

export function asOptionalBytes(bytes?: Uint8Array | readonly number[]): Uint8Array | undefined {
  return bytes && asBytes(bytes);
}
