import { createContext, useContext, useId } from 'react';

/** What a `Field` tells the control inside it. */
export interface FieldContextValue {
  readonly controlId: string;
  readonly labelId: string;
  /** Id of the field's message, while it shows one. */
  readonly describedBy?: string;
  readonly invalid: boolean;
}

export const FieldContext = createContext<FieldContextValue | null>(null);

export interface FieldControl {
  readonly id: string;
  readonly labelId?: string;
  readonly describedBy?: string;
  readonly invalid: boolean;
}

/** Identity, label and message of a control, from the field around it if there is one. */
export function useFieldControl(explicitId?: string): FieldControl {
  const field = useContext(FieldContext);
  const ownId = useId();
  return {
    id: explicitId ?? field?.controlId ?? ownId,
    labelId: field?.labelId,
    describedBy: field?.describedBy,
    invalid: field?.invalid ?? false,
  };
}
