import droidSans from './fonts/DroidSans.ttf?url';
import instrumentSans from './fonts/InstrumentSans.ttf?url';
import roboto from './fonts/Roboto.ttf?url';

/** A font that text layers can use without an import of the author's own. */
export interface BundledFont {
  readonly label: string;
  /** What the font is called once it is in a project. */
  readonly fileName: string;
  readonly url: string;
}

export const defaultBundledFont: BundledFont = {
  label: 'Instrument Sans',
  fileName: 'InstrumentSans.ttf',
  url: instrumentSans,
};

export const bundledFonts: readonly BundledFont[] = [
  defaultBundledFont,
  { label: 'Roboto', fileName: 'Roboto.ttf', url: roboto },
  { label: 'Droid Sans', fileName: 'DroidSans.ttf', url: droidSans },
];
