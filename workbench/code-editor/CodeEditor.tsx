import { useEffect, useEffectEvent, useImperativeHandle, useLayoutEffect, useRef } from 'react';
import { claimUndo } from '../../document/session/undoOwner';
import styles from './CodeEditor.module.css';
import { CodeView, type ScriptLanguage, wayOut } from './codeView';

export interface CodeEditorHandle {
  focus(): void;
  /** Puts the cursor on a line, counted from 1, and shows it. */
  goToLine(line: number): void;
}

interface CodeEditorProps {
  readonly value: string;
  readonly language: ScriptLanguage;
  readonly ariaLabel: string;
  /** A line to mark; counts from 1. */
  readonly errorLine?: number;
  /** Gets the whole text after every edit. */
  readonly onChange: (text: string) => void;
  /** The save key was pressed. */
  readonly onSave?: () => void;
  readonly ref?: React.Ref<CodeEditorHandle>;
}

/**
 * The page's one editor of source texts; it fills its host. Undo steps belong to the mounted editor:
 * give each file an editor of its own with a `key`.
 */
export function CodeEditor(props: CodeEditorProps) {
  const { value, language, ariaLabel, errorLine, onChange, onSave, ref } = props;
  const hostRef = useRef<HTMLDivElement>(null);
  const viewRef = useRef<CodeView>(null);
  const change = useEffectEvent(onChange);
  const save = useEffectEvent(() => onSave?.());
  const initialText = useEffectEvent(() => value);

  useLayoutEffect(() => {
    const host = hostRef.current!;
    const view = new CodeView(host, initialText(), { onChange: change, onSave: save });
    viewRef.current = view;
    // In a window of its own the Edit menu means this text; beside the stage it means the project.
    const release = host.closest('[aria-modal]') ? claimUndo(view) : undefined;
    return () => {
      release?.();
      view.destroy();
    };
  }, []);
  useLayoutEffect(() => viewRef.current?.setLanguage(language), [language]);
  useLayoutEffect(() => viewRef.current?.setLabel(ariaLabel), [ariaLabel]);
  useLayoutEffect(() => viewRef.current?.setText(value), [value]);
  useEffect(() => viewRef.current?.markLine(errorLine ?? 0), [errorLine]);
  useImperativeHandle(
    ref,
    () => ({
      focus: () => viewRef.current?.focus(),
      goToLine: (line) => viewRef.current?.goToLine(line),
    }),
    [],
  );

  return (
    <div className={styles.frame}>
      <div ref={hostRef} className={styles.host} />
      {/* Screen readers hear it with the text's name. */}
      <p aria-hidden className={styles.wayOut}>
        {wayOut}
      </p>
    </div>
  );
}
