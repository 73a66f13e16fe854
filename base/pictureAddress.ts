interface SharedAddress {
  readonly url: string;
  users: number;
}

const addresses = new WeakMap<Uint8Array, SharedAddress>();

/** An address for a file's bytes, the same for all who show them; to be released by each. */
export function shareAddress(bytes: Uint8Array): string {
  let address = addresses.get(bytes);
  if (!address) {
    address = { url: URL.createObjectURL(new Blob([bytes as BlobPart])), users: 0 };
    addresses.set(bytes, address);
  }
  address.users += 1;
  return address.url;
}

/** The address goes with the last who shows the bytes. */
export function releaseAddress(bytes: Uint8Array): void {
  const address = addresses.get(bytes);
  if (!address) return;
  address.users -= 1;
  if (address.users > 0) return;
  URL.revokeObjectURL(address.url);
  addresses.delete(bytes);
}
