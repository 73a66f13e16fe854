/*
 * Gives the code editor its look. One table colours kinds of syntax, the other styles the editor's
 * own elements, such as the gutter, the selection and the search panel. Colours are taken from CSS
 * custom properties, so a change of the page's theme reaches an open editor through the style
 * sheet, without reconfiguring it. The syntax table takes effect only when wrapped in
 * syntaxHighlighting, while the editor theme is an extension as it stands; CodeView installs both.
 */
import { HighlightStyle } from '@codemirror/language';
import { EditorView } from '@codemirror/view';
import { tags } from '@lezer/highlight';

/** Colours are the theme's own, and follow it. */
export const codeColours = HighlightStyle.define([
  { tag: tags.comment, color: 'var(--dim)', fontStyle: 'italic' },
  { tag: tags.keyword, color: 'var(--accent)' },
  { tag: [tags.string, tags.regexp], color: 'var(--good)' },
  { tag: [tags.number, tags.atom, tags.bool, tags.null], color: 'var(--t-beauty)' },
  { tag: [tags.meta, tags.processingInstruction], color: 'var(--t-colour)' },
  { tag: [tags.typeName, tags.className], color: 'var(--t-bg)' },
  {
    tag: [tags.standard(tags.variableName), tags.function(tags.variableName)],
    color: 'var(--t-bg)',
  },
]);

/**
 * In these selectors "&" is the editor's outer element, so "&.cm-focused" means that element while
 * it has the focus. The outline is removed there, and the accent strip along the gutter shows the
 * focus in its place. The rule for the error line names its spans as well, because highlighted
 * words carry a colour of their own that would win over one inherited from the line.
 */
export const codeTheme = EditorView.theme({
  '&': {
    height: '100%',
    backgroundColor: 'var(--well)',
    color: 'var(--text-2)',
    fontSize: '12px',
  },
  '&.cm-focused': { outline: 'none' },
  '&.cm-focused .cm-gutters': { boxShadow: 'inset 2px 0 0 var(--accent)' },
  '.cm-scroller': { fontFamily: 'var(--font-mono)', lineHeight: '24px' },
  '.cm-content': { padding: '8px 0', caretColor: 'var(--text)' },
  '.cm-line': { padding: '0 12px' },
  '.cm-cursor': { borderLeftColor: 'var(--text)' },
  '.cm-gutters': {
    minWidth: '46px',
    border: 'none',
    backgroundColor: 'var(--well)',
    color: 'var(--faint)',
  },
  '.cm-lineNumbers': { flex: '1' },
  '&.cm-focused > .cm-scroller > .cm-selectionLayer .cm-selectionBackground, .cm-selectionBackground':
    { backgroundColor: 'color-mix(in srgb, var(--accent) 30%, transparent)' },
  '&.cm-focused .cm-matchingBracket': {
    outline: '1px solid var(--ring)',
    backgroundColor: 'transparent',
  },
  '&.cm-focused .cm-nonmatchingBracket': { backgroundColor: 'transparent' },
  '.cm-errorLine, .cm-errorLine span': { color: 'var(--bad)' },
  '.cm-searchMatch': {
    outline: '1px solid var(--t-beauty)',
    backgroundColor: 'transparent',
  },
  '.cm-searchMatch-selected': {
    backgroundColor: 'color-mix(in srgb, var(--t-beauty) 30%, transparent)',
  },
  '.cm-panels': {
    borderColor: 'var(--line) !important',
    backgroundColor: 'var(--panel)',
    color: 'var(--text-2)',
    fontFamily: 'var(--font-ui)',
  },
  '.cm-panel.cm-search': { padding: '8px 28px 8px 12px' },
  '.cm-panel.cm-search label': { fontSize: '12px' },
  '.cm-panel.cm-search [type=checkbox]': {
    accentColor: 'var(--accent)',
    verticalAlign: 'text-bottom',
  },
  '.cm-panel.cm-search [name=close]': {
    top: '6px',
    right: '8px',
    width: '24px',
    height: '24px',
    color: 'var(--muted)',
    fontSize: '18px',
  },
  '.cm-textfield': {
    padding: '4px 7px',
    border: 'none',
    borderRadius: 'var(--radius-control)',
    backgroundColor: 'var(--btn)',
    fontSize: '12px',
  },
  '.cm-button': {
    padding: '4px 9px',
    border: 'none',
    borderRadius: 'var(--radius-control)',
    backgroundColor: 'var(--btn)',
    backgroundImage: 'none',
    color: 'var(--text-2)',
    fontSize: '12px',
  },
});
