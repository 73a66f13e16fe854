/*
 * Turns the query of a window's address into the element that the window shows. The views made by
 * `viewOf` are lazy: their code loads when they are first rendered, so the caller has to put a
 * `Suspense` around the result. A plain address leads to the studio behind the sign-in.
 */
import { type ComponentType, lazy, type ReactNode } from 'react';
import { SignInGate } from '../../account/SignInGate';
import { loadPanelModule, panelOf } from '../../workbench/lazyPanels';
import { StudioApp } from './StudioApp';

/** Views of their own windows, each loaded only there. */
const PreviewWindowView = viewOf('PreviewWindowView');
const NativeEngineView = viewOf('NativeEngineView');
const TryOnAligner = viewOf<{ initialTarget: 'foot' | 'wrist' }>('TryOnAligner');
const ShoeAlignTool = viewOf('ShoeAlignTool');
const ClassicEditor = viewOf('ClassicEditor');

/**
 * Has to stay a function declaration, because the constants above call it while the module is
 * still loading.
 */
function viewOf<Props>(name: string): ComponentType<Props> {
  return lazy(async () => ({
    default: panelOf(name, await loadPanelModule(name)) as ComponentType<Props>,
  }));
}

/** What a window shows, by the query of its address. `view` comes before `ui`. */
export function chooseView(query: URLSearchParams): ReactNode {
  switch (query.get('view')) {
    case 'preview':
      return <PreviewWindowView />;
    case 'native':
      return <NativeEngineView />;
    case 'tryon-align':
      return <TryOnAligner initialTarget="foot" />;
    case 'watch-align':
      return <TryOnAligner initialTarget="wrist" />;
    case 'shoe-align':
      return <ShoeAlignTool />;
  }
  // An unknown `view` ends up here as well, so `?view=x&ui=classic` shows the classic editor.
  if (query.get('ui') === 'classic') return <ClassicEditor />;
  return (
    <SignInGate>
      <StudioApp />
    </SignInGate>
  );
}
