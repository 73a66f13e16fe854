/**
 * Types the default export of an imported .frag file as a string.
 */
declare module '*.frag' {
  const source: string;
  export default source;
}
