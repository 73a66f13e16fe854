import type { WebContents } from 'electron';
import type { JsonObject } from '../../base/json';
import { onMessage, sendTo } from '../ipc';

const answerLimitMs = 30_000;

type Settle = (value: unknown) => void;

/** Passes an agent's calls to the page and waits for the answers. */
export class PageRelay {
  private lastId = 0;
  private readonly pending = new Map<number, Settle>();

  constructor() {
    onMessage('mcp:toolResult', (_event, id, answer) => this.pending.get(id)?.(answer));
  }

  /** Has the page run a tool; "__list_tools__" gives the catalogue. */
  async dispatch(page: WebContents, name: string, args: JsonObject): Promise<unknown> {
    let limit: NodeJS.Timeout | undefined;
    try {
      return await this.waitFor((id, _answer, fail) => {
        const late = new Error('tool timed out (renderer did not reply)');
        limit = setTimeout(fail, answerLimitMs, late);
        sendTo(page, 'mcp:tool', { id, name, args });
      });
    } finally {
      clearTimeout(limit);
    }
  }

  /** Has the page work out an expression, for as long as that takes. */
  evaluate(page: WebContents, expression: string): Promise<unknown> {
    // On lines of its own, for it may end in a comment.
    const code = `(async () => {
      try {
        return { ok: true, value: await (\n${expression}\n) };
      } catch (error) {
        return { ok: false, error: String(error?.message || error) };
      }
    })()`;
    return this.waitFor((_id, answer, fail) => page.executeJavaScript(code).then(answer, fail));
  }

  /** Answers whatever still waits. */
  stop(): void {
    for (const answer of this.pending.values()) answer({ error: 'bridge stopped' });
  }

  private async waitFor(begin: (id: number, answer: Settle, fail: Settle) => void) {
    this.lastId += 1;
    const id = this.lastId;
    try {
      return await new Promise<unknown>((answer, fail) => {
        this.pending.set(id, answer);
        begin(id, answer, fail);
      });
    } finally {
      this.pending.delete(id);
    }
  }
}
