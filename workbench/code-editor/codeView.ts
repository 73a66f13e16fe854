/*
 * Wraps a CodeMirror editor for a host that owns the text. Edits go out through onChange as the
 * whole text, and the host's own texts come in through setText, marked so that they aren't
 * reported back. Inside, lines end in plain line feeds; the file's own line break is remembered
 * and put back whenever text leaves. Language and label sit in compartments that start empty, so
 * the host sets them after construction and may change them later without losing the text or the
 * undo steps. After destroy the view is finished.
 */
import {
  defaultKeymap,
  history,
  historyKeymap,
  indentWithTab,
  redo,
  redoDepth,
  undo,
  undoDepth,
} from '@codemirror/commands';
import {
  bracketMatching,
  indentOnInput,
  indentUnit,
  StreamLanguage,
  syntaxHighlighting,
} from '@codemirror/language';
import { shader } from '@codemirror/legacy-modes/mode/clike';
import { lua } from '@codemirror/legacy-modes/mode/lua';
import { search, searchKeymap } from '@codemirror/search';
import {
  Annotation,
  Compartment,
  EditorState,
  type Extension,
  StateEffect,
  StateField,
} from '@codemirror/state';
import {
  Decoration,
  drawSelection,
  EditorView,
  highlightSpecialChars,
  keymap,
  lineNumbers,
} from '@codemirror/view';
import type { UndoHistory } from '../../document/session/undoOwner';
import { codeColours, codeTheme } from './codeTheme';

interface CodeViewEvents {
  onChange(text: string): void;
  onSave(): void;
}

export type ScriptLanguage = 'lua' | 'glsl' | 'plain';

/**
 * Plain text gets an empty extension, which also takes away the language set before it.
 */
const languages: Readonly<Record<ScriptLanguage, Extension>> = {
  lua: StreamLanguage.define(lua),
  glsl: StreamLanguage.define(shader),
  plain: [],
};

/** Tab can't lead out of a text that it indents. */
export const wayOut = 'Tab indents. Escape, then Tab leaves the editor.';

/** Marks a text that came from the host, which need not hear of it. */
const fromHost = Annotation.define<boolean>();

const markedLine = StateEffect.define<number>();
const errorMark = Decoration.line({ class: 'cm-errorLine' });

/** The mark stays on its line number while the text changes. */
const lineMark = StateField.define<number>({
  // Lines count from 1, so 0 means that no line is marked.
  create: () => 0,
  // Sending 0 clears the mark, since only a missing effect falls back to the line kept so far.
  update: (line, { effects }) => effects.find((effect) => effect.is(markedLine))?.value ?? line,
  provide: (field) =>
    EditorView.decorations.compute([field, 'doc'], (state) => {
      const line = state.field(field);
      // A number past the end draws nothing but is kept, so the mark appears once the text grows
      // to that line. Asking the document for such a line would throw.
      if (line < 1 || line > state.doc.lines) return Decoration.none;
      return Decoration.set(errorMark.range(state.doc.line(line).from));
    }),
});

/** The search box in the words and the spelling of the rest of the program. */
const phrases = EditorState.phrases.of({
  next: 'Next',
  previous: 'Previous',
  all: 'All',
  'match case': 'Match case',
  regexp: 'Regular expression',
  'by word': 'Whole words',
  replace: 'Replace',
  'replace all': 'Replace all',
  close: 'Close',
});

/** The library's editor as this program sets it up. */
export class CodeView implements UndoHistory {
  readonly #view: EditorView;
  readonly #language = new Compartment();
  readonly #label = new Compartment();
  /** The library works with plain line feeds; a file keeps what it came with. */
  #lineBreak: string;

  constructor(parent: HTMLElement, text: string, events: CodeViewEvents) {
    this.#lineBreak = lineBreakOf(text);
    const saveKey = {
      key: 'Mod-s',
      preventDefault: true,
      stopPropagation: true,
      run: () => {
        events.onSave();
        // True tells the keymap that the key is dealt with, so no later binding runs.
        return true;
      },
    };
    const report = EditorView.updateListener.of(({ docChanged, transactions, state }) => {
      // An update may carry several transactions; it is passed over only if all of them came from
      // the host. Undo and redo carry no such mark and are reported like typing.
      if (!docChanged || transactions.every((change) => change.annotation(fromHost))) return;
      events.onChange(this.#text(state));
    });
    const extensions = [
      // Escape, then Tab leaves the editor: the library keeps that way out.
      keymap.of([saveKey, indentWithTab, ...searchKeymap, ...historyKeymap, ...defaultKeymap]),
      lineNumbers(),
      highlightSpecialChars(),
      history(),
      drawSelection(),
      search({ top: true }),
      phrases,
      indentUnit.of('  '),
      indentOnInput(),
      bracketMatching(),
      syntaxHighlighting(codeColours),
      codeTheme,
      lineMark,
      this.#language.of([]),
      this.#label.of([]),
      report,
    ];
    this.#view = new EditorView({ parent, state: EditorState.create({ doc: text, extensions }) });
  }

  setLanguage(language: ScriptLanguage): void {
    this.#view.dispatch({ effects: this.#language.reconfigure(languages[language]) });
  }

  setLabel(label: string): void {
    const attributes = EditorView.contentAttributes.of({
      'aria-label': label,
      'aria-description': wayOut,
    });
    this.#view.dispatch({ effects: this.#label.reconfigure(attributes) });
  }

  /** Replaces only what differs, so that the cursor stays where the author works. */
  setText(next: string): void {
    // Compared with the file's line breaks put back, so a text that returns from the host just as
    // onChange sent it changes nothing.
    if (next === this.#text(this.#view.state)) return;
    this.#lineBreak = lineBreakOf(next);
    const text = next.replace(/\r\n?/g, '\n');
    const current = this.#view.state.doc.toString();
    const shorter = Math.min(text.length, current.length);
    let start = 0;
    while (start < shorter && text[start] === current[start]) start += 1;
    let end = 0;
    // The shared end may not reach into the shared start. From "aa" to "aaa", start is 2 and end
    // stays 0, so one "a" is inserted at 2; without the limit the range would run backwards.
    while (
      end < shorter - start &&
      text[text.length - 1 - end] === current[current.length - 1 - end]
    ) {
      end += 1;
    }
    // From "abcd" to "abXd", start is 2 and end is 1, so only the range from 2 to 3 is replaced,
    // by "X".
    const changes = {
      from: start,
      to: current.length - end,
      insert: text.slice(start, text.length - end),
    };
    this.#view.dispatch({ changes, annotations: fromHost.of(true) });
  }

  markLine(line: number): void {
    this.#view.dispatch({ effects: markedLine.of(line) });
  }

  focus(): void {
    this.#view.focus();
  }

  goToLine(line: number): void {
    const { doc } = this.#view.state;
    const { from } = doc.line(Math.min(Math.max(line, 1), doc.lines));
    const effects = EditorView.scrollIntoView(from, { y: 'center' });
    this.#view.dispatch({ selection: { anchor: from }, effects });
    this.focus();
  }

  destroy(): void {
    this.#view.destroy();
  }

  #text({ doc }: EditorState): string {
    return doc.toString().replaceAll('\n', this.#lineBreak);
  }

  /**
   * Arrow fields keep their view when they are passed on as bare functions.
   */
  undo = () => void undo(this.#view);
  redo = () => void redo(this.#view);
  canUndo = () => undoDepth(this.#view.state) > 0;
  canRedo = () => redoDepth(this.#view.state) > 0;
}

/**
 * A single CRLF makes the whole text count as CRLF, so mixed line breaks leave the editor as one
 * kind.
 */
function lineBreakOf(text: string): string {
  return text.includes('\r\n') ? '\r\n' : '\n';
}
