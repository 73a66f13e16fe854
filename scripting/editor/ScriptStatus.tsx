/*
 * Renders the foot of the script editor from its props alone. A warning about a change from
 * elsewhere comes first, whatever else there is to say. Below it stand the problems in the order
 * given or, when there are none, one closing line that depends on the language.
 */
import { Check, TriangleAlert } from 'lucide-react';
import { icon } from '../../ui/icons/icon';
import type { ScriptLanguage } from '../../workbench/code-editor/codeView';
import type { LuaLintIssue } from '../lua/lintLuaGameScript';
import styles from './ScriptEditorPanel.module.css';

const GoodIcon = icon(Check, 13);
const ProblemIcon = icon(TriangleAlert, 13);

interface ScriptStatusProps {
  readonly language: ScriptLanguage;
  /**
   * Needed just for the line count of a script that is not Lua: 'a\nb' reads as 2 lines.
   */
  readonly text: string;
  /**
   * The severity doubles as the name of the CSS class, so the stylesheet needs a class for each
   * severity in use. A problem without a line is shown without the 'line' prefix.
   */
  readonly problems: readonly LuaLintIssue[];
  readonly isDirty: boolean;
  /** The stored text has changed since the author began to type. */
  readonly isOvertaken: boolean;
}

export function ScriptStatus(props: ScriptStatusProps) {
  const { language, text, problems, isDirty, isOvertaken } = props;
  return (
    <footer className={styles.status}>
      {isOvertaken && (
        <p className={styles.warning}>
          <ProblemIcon />
          This script was changed elsewhere while you were typing. Save keeps your text, Revert
          takes the other one.
        </p>
      )}
      {problems.map(({ severity, line, message }, index) => (
        <p key={index} className={styles[severity]}>
          <ProblemIcon />
          <span>
            {line !== undefined && <b>line {line}: </b>}
            {message}
          </span>
        </p>
      ))}
      {problems.length === 0 && (
        <p>
          {language === 'lua' ? (
            <>
              <GoodIcon className={styles.good} />
              No obvious problems.
            </>
          ) : (
            `${language.toUpperCase()} — ${text.split('\n').length} lines`
          )}
          {isDirty && <span className={styles.unsaved}>unsaved</span>}
        </p>
      )}
    </footer>
  );
}
