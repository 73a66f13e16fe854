/*
 * Shows the Inspector through LazyPanel, under its name and title.
 */
import { LazyPanel } from '../../../workbench/panel/LazyPanel';

export function InspectorPanelSlot() {
  return <LazyPanel name="InspectorPanel" title="Inspector" />;
}
