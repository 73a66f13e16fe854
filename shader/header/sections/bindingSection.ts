import { bindingUnavailability } from '../bindingUnavailability';
import type { HeaderBuilder } from '../headerBuilder';
import type { HeaderRequest } from '../headerRequest';

/** Accessors over runtime bindings that a pass has to ask for. */
export interface BindingSection {
  readonly title: string;
  readonly needs: readonly string[];
  readonly isAskedFor: (request: HeaderRequest) => boolean;
  /** Each symbol that is left out without the section, with how to turn it on. */
  readonly omits: Readonly<Record<string, string>>;
  readonly write: (header: HeaderBuilder) => void;
}

/** Writes the section, or says why each of its symbols is missing. True when written. */
export function writeBindingSection(
  header: HeaderBuilder,
  request: HeaderRequest,
  section: BindingSection,
): boolean {
  const symbols = Object.keys(section.omits);
  if (!omitIfUnbound(header, section.needs, symbols)) {
    if (section.isAskedFor(request)) {
      header.section(section.title);
      section.write(header);
      return true;
    }
    for (const symbol of symbols) header.omit(symbol, 'not-requested', section.omits[symbol]!);
  }
  return false;
}

/** Omits the symbols with the reason of the first binding that can't be had here. */
export function omitIfUnbound(
  header: HeaderBuilder,
  needs: readonly string[],
  symbols: readonly string[],
): boolean {
  for (const need of needs) {
    const unavailable = bindingUnavailability(need, header.attachPoint);
    if (!unavailable) continue;
    for (const symbol of symbols) header.omit(symbol, unavailable.reason, unavailable.detail);
    return true;
  }
  return false;
}
