/*
 * Draws what the last check found beneath the editor. A problem with a line becomes a button that
 * passes the line to onGoToLine, and one without stays plain text. Where a problem names a
 * resource, Fix adds a button that edits the manifest in the project store. The new state comes
 * back through the shader prop.
 */
import { Button } from '../../../ui/controls/Button';
import { AlertIcon } from '../../../ui/modal/dialogIcons';
import type { ShaderCheckResult, ShaderProblem } from '../checkShader';
import type { EditedShader } from '../editedShader';
import { applyResourceFix } from '../headerGatedFunctions';
import { editWiring } from './editWiring';
import styles from './ProblemsStrip.module.css';

interface ProblemsStripProps {
  readonly result: ShaderCheckResult;
  readonly shader: EditedShader;
  readonly onGoToLine: (line: number) => void;
}

/** What the last check found. A text that was not compiled says so even when nothing was. */
export function ProblemsStrip({ result, shader, onGoToLine }: ProblemsStripProps) {
  const { problems, ok, compiled, footnote } = result;
  // A clean compile draws nothing, its footnote included. With no problems but compiled false, the
  // footnote stands alone.
  if (problems.length === 0 && compiled) return null;
  const { name } = shader.entry.asset;
  return (
    <section aria-label="Problems" className={ok ? styles.strip : styles.failed}>
      {problems.length > 0 && (
        <ul className={styles.list}>
          {problems.map((problem, place) => (
            <li key={place} className={styles[problem.severity]}>
              <AlertIcon className={styles.icon} />
              {problem.line === undefined ? (
                <span className={styles.text}>
                  {name} — {problem.message}
                </span>
              ) : (
                <button
                  type="button"
                  title="Go to this line"
                  className={styles.link}
                  onClick={() => onGoToLine(problem.line!)}
                >
                  {name}:{problem.line} — {problem.message}
                </button>
              )}
              <Fix problem={problem} shader={shader} />
            </li>
          ))}
        </ul>
      )}
      <p className={styles.footnote}>{footnote}</p>
    </section>
  );
}

function Fix({
  problem,
  shader,
}: {
  readonly problem: ShaderProblem;
  readonly shader: EditedShader;
}) {
  const { resource } = problem;
  if (!resource) return null;
  // Compared by identity: the fix counts as done when applyResourceFix hands back the very
  // manifest it was given. An equal copy would leave the button enabled.
  const isOn = applyResourceFix(shader, resource) === shader.manifest;
  // Worked out again at the click on the shader as the store holds it then, so manifest edits made
  // since this drawing are kept.
  const turnOn = () =>
    editWiring(shader.entry.asset.id, (current) => applyResourceFix(current, resource));
  // The button stays when it is done, and keeps the focus.
  return (
    <Button
      disabled={isOn}
      disabledReason={isOn ? 'Your next edit or save checks again.' : undefined}
      onClick={turnOn}
    >
      {isOn ? 'It is on now' : 'Turn it on'}
    </Button>
  );
}
