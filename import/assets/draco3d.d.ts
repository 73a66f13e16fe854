/** The package's decoder without its encoder, which its own declarations leave out. */
declare module 'draco3d/draco_decoder_nodejs.js' {
  export { createDecoderModule as default } from 'draco3d';
}
