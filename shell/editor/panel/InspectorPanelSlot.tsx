import { LazyPanel } from './LazyPanel';

export function InspectorPanelSlot() {
  return <LazyPanel name="InspectorPanel" title="Inspector" />;
}

export { InspectorPanelSlot as InspectorSlot };
