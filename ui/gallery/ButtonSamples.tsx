/*
 * Shows the text buttons in each listed variant and the icon buttons as a small tool row. The
 * variants are mapped to one column apiece with the same four states: plain, with an icon, working
 * and disabled. Only the tool row changes when used: Live holds the chosen name, and a click on a
 * tool replaces it.
 */
import { Brush, MousePointer2, Plus, Rotate3d, Undo2 } from 'lucide-react';
import { Button, type ButtonVariant } from '../controls/Button';
import { IconButton } from '../controls/IconButton';
import { icon } from '../icons/icon';
import styles from './Gallery.module.css';
import { Live, Samples } from './Samples';

/**
 * Icon components are made once at module level. A component type created during render would be
 * new each time, and React would remount it.
 */
const PlusIcon = icon(Plus, 14);
const UndoIcon = icon(Undo2);
/**
 * The type rejects a misspelt variant, but a variant added to ButtonVariant raises no error here
 * and has to be listed by hand to appear.
 */
const variants: readonly ButtonVariant[] = ['primary', 'secondary', 'quiet', 'destructive'];
/**
 * A name serves as React key, label and selected value at once, so names must be unique, and
 * Live's initial "Select" has to match one for a tool to start selected.
 */
const tools = [
  { name: 'Select', Icon: icon(MousePointer2) },
  { name: 'Rotate', Icon: icon(Rotate3d) },
  { name: 'Paint', Icon: icon(Brush) },
];

export function ButtonSamples() {
  return (
    <Samples title="Buttons">
      {variants.map((variant) => (
        <div key={variant} className={styles.column}>
          <Button variant={variant}>Save changes</Button>
          <Button variant={variant} icon={<PlusIcon />}>
            Add a layer
          </Button>
          <Button variant={variant} working>
            Exporting
          </Button>
          <Button variant={variant} disabled>
            Not now
          </Button>
        </div>
      ))}
      <Button variant="primary" disabled disabledReason="Give it a name first.">
        Create
      </Button>
      <Live initial="Select">
        {(tool, setTool) => (
          <div style={{ display: 'flex', gap: 6 }}>
            {tools.map(({ name, Icon }) => (
              <IconButton
                key={name}
                label={name}
                selected={name === tool}
                onClick={() => setTool(name)}
              >
                <Icon />
              </IconButton>
            ))}
            <IconButton label="Undo" disabled>
              <UndoIcon />
            </IconButton>
          </div>
        )}
      </Live>
    </Samples>
  );
}
