/*
 * Shows the controls that pick one entry from several, and the list rows in their various looks.
 * Each Live holds the chosen value for one control and passes it to a render function together
 * with its setter, so the samples don't affect each other. The first list is a working single
 * choice over three rows; the second is fixed and only displays the three drop states.
 */
import { Box, Eye, Smile, Sparkles } from 'lucide-react';
import { ListRow } from '../controls/ListRow';
import { SegmentedControl } from '../controls/SegmentedControl';
import { Tabs } from '../controls/Tabs';
import { icon } from '../icons/icon';
import styles from './Gallery.module.css';
import { Live, Samples } from './Samples';

const ModelIcon = icon(Box, 15);
const FaceIcon = icon(Smile, 15);
const EffectIcon = icon(Sparkles, 15);
const VisibleIcon = icon(Eye, 14);

/**
 * The last entry is there to show a disabled segment; the sample starts on "guided", which can be
 * chosen.
 */
const modes = [
  { value: 'guided', label: 'Guided' },
  { value: 'everything', label: 'Everything' },
  { value: 'later', label: 'Not yet', disabled: true },
];
/**
 * The label doubles as the value, so the initial "Layers" below must be spelt exactly like an
 * entry here.
 */
const panels = ['Layers', 'Files', 'Code', 'AI'].map((label) => ({ value: label, label }));

export function ChoiceSamples() {
  return (
    <Samples title="Choices and rows">
      <div className={styles.column}>
        <Live initial="guided">
          {(value, set) => (
            <SegmentedControl aria-label="Mode" value={value} onChange={set} items={modes} />
          )}
        </Live>
        <Live initial="Layers">
          {(value, set) => <Tabs aria-label="Panel" value={value} onChange={set} items={panels} />}
        </Live>
      </div>
      <Live initial="mask">
        {(chosen, choose) => {
          // Builds the props that tie a row to the shared choice. With "mask" chosen, row('mask')
          // is selected and tabbable while 'model' and 'lens' are neither. The initial value must
          // be one of these ids, or no row would start out tabbable.
          const row = (id: string) => ({
            selected: chosen === id,
            // Choosing a row stores its id, which moves both the selection and the tab stop on the
            // next render.
            onSelect: () => choose(id),
            tabbable: chosen === id,
          });
          // The "Colour grade" row doesn't spread these props: it is disabled and takes no part in
          // the choice. The empty onMove on the first row lets that row be drawn as one that has a
          // move handler, without moving anything.
          return (
            <div role="listbox" aria-label="Layers" className={styles.list}>
              <ListRow
                {...row('mask')}
                label="Freckles"
                secondary="Face mask"
                chip="var(--t-beauty)"
                icon={<FaceIcon />}
                onMove={() => {}}
              />
              <ListRow
                {...row('model')}
                label="Round glasses with a rather long name"
                chip="var(--accent)"
                icon={<ModelIcon />}
                trailing={<VisibleIcon />}
              />
              <ListRow {...row('lens')} label="Left lens" depth={1} />
              <ListRow label="Colour grade" icon={<EffectIcon />} disabled />
            </div>
          );
        }}
      </Live>
      <div role="listbox" aria-label="Dragging" className={styles.list}>
        <ListRow label="Takes the dragged layer" drop="ok" />
        <ListRow label="Refuses it" drop="no" />
        <ListRow label="Is being dragged" drop="source" />
      </div>
    </Samples>
  );
}
