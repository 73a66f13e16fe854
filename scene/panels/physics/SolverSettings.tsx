/*
 * Edits the values that all chains of a model share: the solver, the gravity scale and three
 * sliders. It shows what readPhysics makes of the config and reports each edit as a patch with a
 * single member, which PhysicsPanel merges and stores.
 */
import type { PhysicsConfig } from '../../../document/projectRecord';
import { ControlSlider } from '../../../ui/controls/ControlSlider';
import { Field } from '../../../ui/controls/Field';
import { NumberInput } from '../../../ui/controls/NumberInput';
import { Select } from '../../../ui/controls/Select';
import { readPhysics } from './physicsConfig';

interface SolverSettingsProps {
  readonly config: PhysicsConfig;
  /**
   * Gets only the changed member; the caller has to merge it with the rest of the config.
   */
  readonly onChange: (patch: Partial<PhysicsConfig>) => void;
}

const solvers = [
  { value: 'spring', label: 'Spring' },
  { value: 'verlet', label: 'Verlet' },
];

/**
 * Each member is both the key read from the physics values and the key written in the patch. All
 * start at 0, so only the upper ends differ: wind goes to 2, the others to 1.
 */
const sliders = [
  { member: 'stiffness', label: 'Stiffness', max: 1, step: 0.05 },
  { member: 'damping', label: 'Damping', max: 1, step: 0.05 },
  { member: 'wind', label: 'Wind / Headshake Influence', max: 2, step: 0.1 },
] as const;

/** What holds for all of a model's chains. */
export function SolverSettings({ config, onChange }: SolverSettingsProps) {
  const physics = readPhysics(config);
  // While physics is off the controls are locked but still show their values.
  const disabled = !physics.isOn;
  return (
    <>
      <Field label="Solver">
        <Select
          disabled={disabled}
          value={physics.solver}
          options={solvers}
          onChange={(solver) => onChange({ solver })}
        />
      </Field>
      <Field label="Gravity Scale">
        <NumberInput
          disabled={disabled}
          placeholder="1.0"
          value={physics.gravityScale}
          onChange={(gravityScale) => onChange({ gravityScale })}
        />
      </Field>
      {sliders.map(({ member, ...slider }) => (
        <ControlSlider
          key={member}
          {...slider}
          min={0}
          disabled={disabled}
          value={physics[member]}
          onChange={(value) => onChange({ [member]: value })}
        />
      ))}
    </>
  );
}
