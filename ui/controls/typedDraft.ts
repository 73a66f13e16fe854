import { type FocusEvent, useState } from 'react';
import { isLeft } from '../typedText';

interface Draft<Value> {
  readonly text: string;
  /** What the value has become since the caller heard the text; null until that is drawn. */
  readonly of?: Value | null;
}

interface TypedDraft {
  /** Absent while the box shows the value. */
  readonly text: string | undefined;
  /** The caller hasn't heard the text yet. */
  readonly isNew: boolean;
  readonly type: (text: string) => void;
  /** For a text that the caller hears now, while its author may go on typing. */
  readonly tell: (text: string) => void;
  /** For a blur, with which the caller hears the text: a box that is left shows the value again. */
  readonly report: (event: FocusEvent) => void;
  readonly clear: () => void;
}

/**
 * The text in a box where it differs from the value. What the caller hasn't heard stays, whatever
 * happens; what it has heard gives way once the value changes elsewhere, as by an undo.
 */
export function useTypedDraft<Value extends string | number>(value: Value): TypedDraft {
  const [draft, setDraft] = useState<Draft<Value> | null>(null);
  if (draft?.of === null) setDraft({ ...draft, of: value });
  else if (draft?.of !== undefined && !Object.is(draft.of, value)) setDraft(null);
  return {
    text: draft?.text,
    isNew: draft !== null && draft.of === undefined,
    type: (text) => setDraft({ text }),
    tell: (text) => setDraft({ text, of: null }),
    report: (event) => setDraft(draft && !isLeft(event) ? { ...draft, of: null } : null),
    clear: () => setDraft(null),
  };
}
