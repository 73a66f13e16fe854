/**
 * Builds the frame that dialogs in the page are drawn in, with a helper that makes their elements.
 * `openFrame` adds a host element with its own shadow root and style sheet to the document, opens
 * an empty modal dialog inside and hands it over. The caller fills the dialog and has to call
 * `close`, which also takes the host out of the page.
 */
const style = `
  :host { all: initial; color-scheme: inherit; --line: light-dark(#c3c5c9, #404248);
    --button: light-dark(#dfe0e3, #303236); --chosen: light-dark(#cfd6f0, #3c4664); }
  dialog { font: 14px/1.45 system-ui, sans-serif; color: light-dark(#1a1b1d, #eceded);
    background: light-dark(#f4f4f5, #232427); padding: 20px; border: 1px solid var(--line);
    border-radius: 10px; width: 460px; max-width: 90vw; box-sizing: border-box; }
  dialog::backdrop { background: rgb(0 0 0 / 0.5); }
  dialog.menu { margin: 0; width: auto; max-width: 100vw; display: flex; gap: 24px; border-radius: 0 0 10px 0; }
  h1 { font-size: 15px; margin: 0 0 8px; }
  p { margin: 0 0 12px; white-space: pre-line; color: light-dark(#46494f, #b1b3b8); }
  footer { display: flex; gap: 8px; justify-content: flex-end; margin-top: 16px; }
  button, input { font: inherit; color: inherit; background: var(--button);
    border: 1px solid var(--line); border-radius: 6px; padding: 5px 12px; }
  button:focus-visible, input:focus-visible { outline: 2px solid light-dark(#4a60c6, #8598e2); }
  button:disabled { opacity: 0.45; }
  input { width: 100%; box-sizing: border-box; }
  ul { list-style: none; margin: 8px 0; padding: 0; height: 260px; overflow: auto;
    border: 1px solid var(--line); }
  li button, .menu button { display: flex; justify-content: space-between; gap: 24px; width: 100%;
    border-color: transparent; background: none; text-align: left; }
  li button[aria-pressed='true'], li button:hover, .menu button:hover { background: var(--chosen); }
  hr { border: 0; border-top: 1px solid var(--line); }
`;

/** A modal dialog above everything in the page, out of reach of the page's own styles. */
export function openFrame(className = ''): { dialog: HTMLDialogElement; close(): void } {
  // A shadow root can be attached to an unknown element only if its name is valid for a custom
  // element, hence the hyphen. It needn't be registered.
  const host = document.createElement('desktop-dialog');
  const root = host.attachShadow({ mode: 'open' });
  const sheet = new CSSStyleSheet();
  sheet.replaceSync(style);
  root.adoptedStyleSheets = [sheet];
  const dialog = document.createElement('dialog');
  dialog.className = className;
  // The page's shortcuts must not hear what is typed here.
  for (const type of ['keydown', 'keyup', 'keypress', 'paste', 'pointerdown']) {
    // These events leave the shadow root and would bubble on to the document. They are stopped at
    // the host, after the dialog's own fields have had them.
    host.addEventListener(type, (event) => event.stopPropagation());
  }
  root.append(dialog);
  // `showModal` throws on a dialog that isn't in a document, so the host goes in first. The root
  // element is there even while the page has no body yet.
  document.documentElement.append(host);
  dialog.showModal();
  return {
    dialog,
    close() {
      dialog.close();
      host.remove();
    },
  };
}

/**
 * The properties are set on the object, so they need DOM names such as `textContent` or
 * `ariaLabel`, not attribute names. Strings among the children become text nodes: a `<` in a file
 * name stays a plain character. Children are appended last, so a `textContent` given along with
 * them doesn't wipe them out.
 */
export function element<Name extends keyof HTMLElementTagNameMap>(
  name: Name,
  properties: Partial<HTMLElementTagNameMap[Name]> = {},
  ...children: (Node | string)[]
): HTMLElementTagNameMap[Name] {
  const made = Object.assign(document.createElement(name), properties);
  made.append(...children);
  return made;
}
