interface Part {
  readonly value: Promise<unknown>;
  readonly dispose: (value: never) => void;
  isWanted: boolean;
}

/**
 * What outlives an edit of the filter: decoded pictures, models and compiled shaders. What the next
 * version asks for again is not made anew; the rest goes.
 */
export class KeptParts {
  private readonly parts = new Map<string, Part>();

  /** The key must tell the part's whole content. */
  get<Value>(
    key: string,
    make: () => Value | Promise<Value>,
    dispose: (value: Value) => void,
  ): Promise<Value> {
    const known = this.parts.get(key);
    if (known) {
      known.isWanted = true;
      return known.value as Promise<Value>;
    }
    const value = (async () => make())();
    this.parts.set(key, { value, dispose, isWanted: true });
    value.catch(() => this.parts.delete(key));
    return value;
  }

  /** Lets go of what was not asked for since the last call. */
  dropUnwanted(): void {
    for (const [key, part] of this.parts) {
      if (part.isWanted) {
        part.isWanted = false;
        continue;
      }
      this.parts.delete(key);
      part.value.then(part.dispose as (value: unknown) => void, () => undefined);
    }
  }
}
