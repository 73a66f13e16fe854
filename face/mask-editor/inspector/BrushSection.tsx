/*
 * Edits the brush that is kept in the store: the common stroke settings and the colour at once,
 * the finer ones behind a button. Controls read the brush through a subscription and write changes
 * back with setBrush, so the store stays the one source of the values. The list of recent colours
 * is the exception and lives in this component.
 */
import { useState } from 'react';
import { Button } from '../../../ui/controls/Button';
import { ColourField } from '../../../ui/controls/ColourField';
import { Field } from '../../../ui/controls/Field';
import { Switch } from '../../../ui/controls/Switch';
import { maskBrushDefaults } from '../../mask/maskBrush';
import { useMaskEditor } from '../../mask/maskEditor';
import { MaskMenuIcon } from '../maskIcons';
import { angleRange, formatDegrees, spacingRange } from './brushFormats';
import { MaskToolSection } from './MaskToolSection';
import { PaintedLayer } from './PaintedLayer';
import { StrokeSliders } from './StrokeSliders';
import { TipField } from './TipField';
import { ValueSlider } from './ValueSlider';

/**
 * The default brush colour comes first, so the list begins with the colour a default brush has.
 */
const firstRecents = [maskBrushDefaults.color, '#7d4f38', '#c08a63'];
const maxRecents = 8;

export function BrushSection() {
  const brush = useMaskEditor((editor) => editor.brush);
  // Kept in the store, so the open state outlives this section, which is mounted only while the
  // brush is chosen. The recent colours below start afresh on each mount.
  const isAdvancedOpen = useMaskEditor((editor) => editor.advancedBrushOpen);
  const { setBrush, setAdvancedBrushOpen } = useMaskEditor.getState();
  const [recents, setRecents] = useState<readonly string[]>(firstRecents);
  // Runs on commit, not on each change, so colours passed over while picking don't fill the list.
  // A known colour moves to the front instead of appearing twice: committing the third of three
  // puts it first and shifts the other two back. A ninth colour drops the oldest. Colours are
  // compared as plain strings.
  const remember = (colour: string) =>
    setRecents([colour, ...recents.filter((other) => other !== colour)].slice(0, maxRecents));
  return (
    <MaskToolSection title="Brush">
      <PaintedLayer doing="Painting" />
      <StrokeSliders tool="Brush" value={brush} onChange={setBrush} />
      <Field label="Colour">
        <ColourField
          label="Brush colour"
          value={brush.color}
          recents={recents}
          onChange={(color) => setBrush({ color })}
          onCommit={remember}
        />
      </Field>
      <Button
        variant="quiet"
        icon={<MaskMenuIcon />}
        aria-expanded={isAdvancedOpen}
        onClick={() => setAdvancedBrushOpen(!isAdvancedOpen)}
      >
        Advanced brush
      </Button>
      {isAdvancedOpen && <AdvancedBrush />}
    </MaskToolSection>
  );
}

/**
 * Subscribes to the brush by itself, as it is mounted only while the advanced part is open. Its
 * sliders and switch each send just the field they change. Roundness stops at 0.1, so the slider
 * can't flatten the tip to nothing.
 */
function AdvancedBrush() {
  const brush = useMaskEditor((editor) => editor.brush);
  const { setBrush } = useMaskEditor.getState();
  return (
    <>
      <ValueSlider label="Flow" value={brush.flow} onChange={(flow) => setBrush({ flow })} />
      <ValueSlider
        {...spacingRange}
        label="Spacing"
        value={brush.spacing}
        onChange={(spacing) => setBrush({ spacing })}
      />
      <ValueSlider
        label="Jitter"
        value={brush.jitter}
        onChange={(jitter) => setBrush({ jitter })}
      />
      <ValueSlider
        label="Roundness"
        min={0.1}
        value={brush.roundness}
        onChange={(roundness) => setBrush({ roundness })}
      />
      <ValueSlider
        {...angleRange}
        label="Angle"
        name="Tip angle"
        format={formatDegrees}
        value={brush.angle}
        onChange={(angle) => setBrush({ angle })}
      />
      <Field label="Follow stroke" hint="the tip turns with the line">
        <Switch
          checked={brush.followStroke}
          onChange={(followStroke) => setBrush({ followStroke })}
        />
      </Field>
      <TipField />
    </>
  );
}
