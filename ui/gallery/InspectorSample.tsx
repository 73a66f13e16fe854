/*
 * Puts the kit's controls into one narrow column that resembles a settings panel, from a title row
 * through labelled fields to a row of buttons. The select, the segmented control and the switch
 * each have a Live of their own inside their Field. Opacity and Scale sit together in one Live and
 * so edit the same number. The buttons have no handlers, so "Reset" and "Apply" leave the values
 * as they are.
 */
import { Eye, Plus } from 'lucide-react';
import { Button } from '../controls/Button';
import { Field } from '../controls/Field';
import { IconButton } from '../controls/IconButton';
import { NumberField } from '../controls/NumberField';
import { SegmentedControl } from '../controls/SegmentedControl';
import { Select } from '../controls/Select';
import { Slider } from '../controls/Slider';
import { StatusPill } from '../controls/StatusPill';
import { Switch } from '../controls/Switch';
import { TextInput } from '../controls/TextInput';
import { icon } from '../icons/icon';
import { Live, Samples } from './Samples';

/**
 * Made outside the component so that the icon types stay the same between renders and React keeps
 * their elements mounted.
 */
const EyeIcon = icon(Eye);
const PlusIcon = icon(Plus, 14);

/**
 * Label and value are the same text, so Live's initial "Nose bridge" has to match an entry exactly
 * for the select to start on one.
 */
const anchors = ['Nose bridge', 'Forehead', 'Chin'].map((label) => ({ value: label, label }));
/**
 * The same holds here for the initial "Face".
 */
const spaces = ['Face', 'Screen', 'World'].map((label) => ({ value: label, label }));

/** The controls as a panel would use them, to judge them together. */
export function InspectorSample() {
  // The heading "Round glasses" is fixed text and doesn't follow the "Name" box, which only starts
  // with the same words. The last Live wraps two whole Fields rather than sitting inside one,
  // because both need its value: it starts at 0.72, and setting Scale to 0.5 moves the Opacity
  // slider to 0.5 too.
  return (
    <Samples title="Together">
      <div style={{ display: 'grid', gap: 8, width: 300 }}>
        <div style={{ display: 'flex', alignItems: 'center', gap: 8, marginBottom: 4 }}>
          <strong style={{ flex: 1, fontWeight: 600 }}>Round glasses</strong>
          <StatusPill tone="good">Tracked</StatusPill>
          <IconButton label="Hide">
            <EyeIcon />
          </IconButton>
        </div>
        <Field label="Name">
          <TextInput defaultValue="Round glasses" />
        </Field>
        <Field label="Pinned to">
          <Live initial="Nose bridge">
            {(value, set) => <Select value={value} onChange={set} options={anchors} />}
          </Live>
        </Field>
        <Field label="Space">
          <Live initial="Face">
            {(value, set) => (
              <SegmentedControl aria-label="Space" value={value} onChange={set} items={spaces} />
            )}
          </Live>
        </Field>
        <Live initial={0.72}>
          {(value, set) => (
            <>
              <Field label="Opacity">
                <Slider value={value} onChange={set} />
              </Field>
              <Field label="Scale" hint="1 is the size in the model file.">
                <NumberField value={value} onChange={set} suffix="×" />
              </Field>
            </>
          )}
        </Live>
        <Field label="Hidden by head">
          <Live initial={true}>{(on, set) => <Switch checked={on} onChange={set} />}</Live>
        </Field>
        <div style={{ display: 'flex', justifyContent: 'flex-end', gap: 8, marginTop: 8 }}>
          <Button variant="quiet">Reset</Button>
          <Button icon={<PlusIcon />}>Add material</Button>
          <Button variant="primary">Apply</Button>
        </div>
      </div>
    </Samples>
  );
}
