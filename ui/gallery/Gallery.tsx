/*
 * Lays out all the sample groups once per theme, each inside an element whose data-theme names the
 * theme. The toast stack and the progress overlay stand outside the themed blocks, so they are
 * mounted once however many themes are shown.
 */
import { ProgressOverlay } from '../notices/ProgressOverlay';
import { ToastStack } from '../notices/ToastStack';
import { ButtonSamples } from './ButtonSamples';
import { ChoiceSamples } from './ChoiceSamples';
import { ColourSamples } from './ColourSamples';
import { FeedbackSamples } from './FeedbackSamples';
import { FieldSamples } from './FieldSamples';
import styles from './Gallery.module.css';
import { InspectorSample } from './InspectorSample';
import { LayoutSamples } from './LayoutSamples';
import { ModalSamples } from './ModalSamples';
import { PopupSamples } from './PopupSamples';
import { TokenSamples } from './TokenSamples';

/**
 * These strings are compared with the query parameter and written to data-theme, so the spelling
 * matters in both places.
 */
const themes = ['dark', 'light'];

/** Every control of the kit in every state, for those who build with it. `?theme=dark` shows one theme. */
export function Gallery() {
  // A missing or empty parameter keeps both themes. An unknown name matches neither, which leaves
  // just the toast stack and the overlay on the page.
  const chosen = new URLSearchParams(location.search).get('theme');
  return (
    <main className={styles.page}>
      {themes
        .filter((theme) => !chosen || theme === chosen)
        .map((theme) => (
          <div key={theme} data-theme={theme} className={styles.theme}>
            <InspectorSample />
            <ButtonSamples />
            <FieldSamples />
            <PopupSamples />
            <ChoiceSamples />
            <ColourSamples />
            <FeedbackSamples />
            <LayoutSamples />
            <ModalSamples />
            <TokenSamples />
          </div>
        ))}
      <ToastStack />
      <ProgressOverlay />
    </main>
  );
}
