/*
 * Shows the resizable, floating and folding containers of the kit at fixed sample sizes. In the
 * two splitter samples, Live holds the size of one part; Splitter gets that size and reports a new
 * one, which is clamped and stored, and the next render sets the part's width or height from it.
 * The panels and sections get no state from here, only their starting options.
 */
import { CollapsibleSection } from '../controls/CollapsibleSection';
import { FloatingPanel } from '../controls/FloatingPanel';
import { Splitter } from '../controls/Splitter';
import { Live, Samples } from './Samples';

/**
 * Given to both splitters and used by clamp, so the range they are told and the range that is
 * stored stay the same. Only the first sample starts from initial; the second starts at 90.
 */
const bounds = { min: 80, max: 260, initial: 140 };
/**
 * Rounds before limiting, so the stored size is a whole number from 80 to 260: 152.6 gives 153,
 * 79.6 gives 80 and 300 gives 260.
 */
const clamp = (size: number) => Math.min(Math.max(Math.round(size), bounds.min), bounds.max);
const stage = { flex: 1, background: 'var(--stage)' };

export function LayoutSamples() {
  // The sized part stands before the splitter in the first sample and after it in the second,
  // hence the directions 1 and -1.
  return (
    <Samples title="Splitters, panels and sections">
      <Live initial={bounds.initial}>
        {(value, set) => (
          <div style={{ display: 'flex', width: 300, height: 180 }}>
            <div style={{ width: value }} />
            <Splitter
              axis="x"
              direction={1}
              value={value}
              bounds={bounds}
              onChange={(size) => set(clamp(size))}
              label="Resize the left part"
              forRegion="sample"
            />
            <div style={stage} />
          </div>
        )}
      </Live>
      <Live initial={90}>
        {(value, set) => (
          <div style={{ display: 'flex', flexDirection: 'column', width: 180, height: 180 }}>
            <div style={stage} />
            <Splitter
              axis="y"
              direction={-1}
              value={value}
              bounds={bounds}
              onChange={(size) => set(clamp(size))}
              label="Resize the lower part"
              forRegion="sample"
            />
            <div style={{ height: value }} />
          </div>
        )}
      </Live>
      <div style={{ position: 'relative', width: 300, height: 180, background: 'var(--stage)' }}>
        <FloatingPanel title="Assets" defaultPosition={{ x: 20, y: 16 }}>
          Drag me by the grip.
        </FloatingPanel>
        <div style={{ height: 110 }} />
        <FloatingPanel title="Selected asset" side="right" defaultOpen={false}>
          Folded at first.
        </FloatingPanel>
      </div>
      <div style={{ width: 220 }}>
        <CollapsibleSection title="Material">Folds away.</CollapsibleSection>
        <CollapsibleSection title="Dissolve" defaultOpen={false}>
          Folded at first.
        </CollapsibleSection>
      </div>
    </Samples>
  );
}
