/**
 * Passes on only what differs from the value that is shown. The kit's controls also report a value
 * that was merely confirmed, which must not become an edit.
 */
export function onlyChanges<Value>(
  shown: Value,
  onChange: (value: Value) => void,
): (value: Value) => void {
  return (value) => {
    if (value !== shown) onChange(value);
  };
}
