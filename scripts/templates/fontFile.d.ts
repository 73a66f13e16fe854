/**
 * An imported `.ttf` becomes a data URL string, through esbuild's `dataurl` loader.
 */
declare module '*.ttf' {
  const dataUrl: string;
  export default dataUrl;
}
