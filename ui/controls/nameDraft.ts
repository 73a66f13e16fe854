import { type ComponentProps, useState } from 'react';
import { reportsLate } from '../typedText';

interface Draft {
  /** The name that it is to replace. */
  readonly of: string;
  readonly text: string;
  readonly refusals: readonly string[];
}

interface NameDraft {
  /** Why the typed name can't be taken. */
  readonly refusals: readonly string[];
  readonly inputProps: Pick<
    ComponentProps<'input'>,
    'value' | 'onChange' | 'onBlur' | 'onKeyDown' | 'spellCheck'
  > &
    typeof reportsLate;
}

/**
 * A name that changes only with Enter or on leaving its box; Escape puts it back. A refused one stays
 * in the box. `rename` gets the text without surrounding blanks and gives the refusals.
 */
export function useNameDraft(
  name: string,
  rename: (typed: string) => readonly string[],
): NameDraft {
  const [stored, setDraft] = useState<Draft | null>(null);
  const draft = stored?.of === name ? stored : null;

  const commit = () => {
    if (!draft) return;
    const typed = draft.text.trim();
    const refusals = typed === name ? [] : rename(typed);
    setDraft(refusals.length > 0 ? { ...draft, refusals } : null);
  };

  return {
    refusals: draft?.refusals ?? [],
    inputProps: {
      ...reportsLate,
      value: draft?.text ?? name,
      spellCheck: false,
      onChange: ({ target }) => setDraft({ of: name, text: target.value, refusals: [] }),
      onBlur: commit,
      onKeyDown: ({ key }) => {
        if (key === 'Enter') commit();
        if (key === 'Escape') setDraft(null);
      },
    },
  };
}
