import { PanelNote, PanelSection } from './PanelSection';

export function ShadersSection() {
  return (
    <PanelSection title="Shaders">
      <PanelNote>
        This build has no shader workspace yet: shader files can't be opened here.
      </PanelNote>
    </PanelSection>
  );
}
