import { useId } from 'react';

/** An element id that ties a title, label or description to what it names. */
export const useFieldId = (): string => useId();
