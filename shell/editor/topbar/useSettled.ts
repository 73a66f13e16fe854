import { useEffect, useState } from 'react';

const quietMs = 150;

/** The value as it was when it last stood still, so that a drag doesn't pay for what is costly. */
export function useSettled<Value>(value: Value): Value {
  const [settled, setSettled] = useState(value);
  useEffect(() => {
    const timer = setTimeout(() => setSettled(value), quietMs);
    return () => clearTimeout(timer);
  }, [value]);
  return settled;
}
