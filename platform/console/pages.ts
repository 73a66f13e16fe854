/**
 * Builds the HTML pages as strings. Each exported function fills in a title, a lead, an optional
 * notice and a body, and `page` sets them into one document with the style inside it. Only the
 * notice is escaped there; the other three go in as they are, so changing text has to pass through
 * `escapeHtml` first, as the email does in `codePage`. The forms name no action, so they post to
 * the address they came from, and its query, with the redirect, stays.
 */
interface PageContent {
  readonly title: string;
  readonly lead: string;
  readonly notice?: string;
  /** Trusted HTML. */
  readonly body: string;
}

const style = `
:root{color-scheme:light dark;--page:#dedfe1;--card:#f4f4f5;--text:#1a1b1d;--muted:#46494f;--line:#c3c5c9;--accent:#4a60c6;--on:#fff}
@media(prefers-color-scheme:dark){:root{--page:#17181a;--card:#232427;--text:#eceded;--muted:#b1b3b8;--line:#36383c;--accent:#8598e2;--on:#0d1018}}
*{box-sizing:border-box}
body{display:grid;place-items:center;min-height:100vh;margin:0;padding:24px;background:var(--page);color:var(--text);font:15px/1.5 system-ui,sans-serif}
main{width:100%;max-width:400px;padding:32px;border-radius:16px;background:var(--card);box-shadow:0 12px 40px #0003}
h1{margin:0 0 4px;font-size:22px}
p{margin:0 0 18px;color:var(--muted)}
form{display:grid;gap:12px}
label{display:grid;gap:4px;font-size:13px;color:var(--muted)}
label.tick{display:flex;gap:8px;align-items:center;color:var(--text);font-size:15px}
input:not([type=checkbox]){width:100%;padding:10px 12px;border:1px solid var(--line);border-radius:8px;background:none;color:var(--text);font:inherit}
button{padding:10px;border:0;border-radius:8px;background:var(--accent);color:var(--on);font:600 15px system-ui,sans-serif;cursor:pointer}
details{margin-top:18px;padding-top:16px;border-top:1px solid var(--line)}
summary{margin-bottom:12px;color:var(--accent);cursor:pointer}
.notice{padding:10px 12px;border:1px solid var(--line);border-radius:8px;color:var(--text)}`;

/**
 * Built while the module loads, which works because `field` is a hoisted function; as a `const`
 * arrow further down it could not be called yet.
 */
const nameField = field('name', 'Your name', 'type="text" autocomplete="name"');
const emailField = field('email', 'Email', 'type="email" autocomplete="email"');
const passwordField = (kind: 'current' | 'new') =>
  field('password', 'Password', `type="password" autocomplete="${kind}-password"`);

/** Stands where a provider's own page would be. */
export function signInPage(provider: string, notice?: string): string {
  return page({
    title: 'Sign in to Kelvra Studio',
    lead: `This local console is not connected to ${provider}. Use an account that you made here.`,
    notice,
    body: `
      <form method="post">${emailField}${passwordField('current')}
        <button name="step" value="login">Sign in</button></form>
      <details><summary>Create an account</summary>
        <form method="post">${nameField}${emailField}${passwordField('new')}
          <button name="step" value="register">Create account</button></form></details>`,
  });
}

/**
 * The hidden email ties the code to its login: pending codes are looked up by email, and the form
 * carries no other link to the account.
 */
export function codePage(email: string, notice?: string): string {
  return page({
    title: 'Enter your code',
    lead: 'This local console sends no mail: the code is in the output of the program that runs it.',
    notice,
    body: `<form method="post">
      <input type="hidden" name="email" value="${escapeHtml(email)}">
      ${field('code', 'Verification code', 'type="text" inputmode="numeric" autofocus')}
      <button name="step" value="code">Verify</button></form>`,
  });
}

/**
 * The page doesn't know the account's present setting: the box starts unticked, and saving it so
 * turns the code off.
 */
export function accountPage(notice?: string): string {
  return page({
    title: 'Kelvra console',
    lead: 'A local console service for developing Kelvra Studio. Choose here whether an account asks for a code after its password.',
    notice,
    body: `<form method="post">${emailField}${passwordField('current')}
      <label class="tick"><input type="checkbox" name="twoFactor"> Ask for a code at sign-in</label>
      <button>Save</button></form>`,
  });
}

/**
 * Takes markup, not text: `label` and `attributes` go in unescaped. Each field made here is
 * required, so the browser won't send the form while one is empty.
 */
function field(name: string, label: string, attributes: string): string {
  return `<label>${label}<input name="${name}" required ${attributes}></label>`;
}

function page({ title, lead, notice, body }: PageContent): string {
  const said = notice ? `<p class="notice" role="status">${escapeHtml(notice)}</p>` : '';
  return `<!doctype html><html lang="en"><meta charset="utf-8"><meta name="viewport" content="width=device-width">
<title>${title}</title><style>${style}</style><main><h1>${title}</h1><p>${lead}</p>${said}${body}</main></html>`;
}

/**
 * Quotes are replaced too because the result also stands in attribute values. One pass over the
 * text means that the ampersands it adds aren't escaped again: a double quote becomes the
 * reference numbered 34 and stays that.
 */
function escapeHtml(text: string): string {
  return text.replace(/[&<>"']/g, (character) => `&#${character.charCodeAt(0)};`);
}
