const reference = /\$PARAM\(\s*([A-Za-z0-9_]+)\s*\)/g;

/** The parameters that a text layer's words refer to. */
export function paramRefsIn(text: string): string[] {
  return [...text.matchAll(reference)].map(([, name]) => name!);
}

export function renameParamRefs(text: string, from: string, to: string): string {
  return text.replace(reference, (written, name) => (name === from ? `$PARAM(${to})` : written));
}
