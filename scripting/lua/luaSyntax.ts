import luaAddress from 'wasmoon/dist/glue.wasm?url';
import { messageOf } from '../../base/messageOf';
import type { LuaLintIssue } from './lintLuaGameScript';

/** Finds what keeps a script from being read at all; the script is not run. */
export type LuaParser = (source: string) => LuaLintIssue[];

let loading: Promise<LuaParser> | undefined;

/** Lua's own parser, fetched when it is first asked for. */
export function loadLuaParser(): Promise<LuaParser> {
  loading ??= startParser();
  return loading;
}

async function startParser(): Promise<LuaParser> {
  const { LuaFactory } = await import('wasmoon');
  const { global } = await new LuaFactory(luaAddress).createEngine({ openStandardLibs: false });
  return (source) => {
    try {
      global.loadString(source, '=script');
      return [];
    } catch (error) {
      const text = messageOf(error);
      const [, line, message = text] = /script:(\d+): (.*)/s.exec(text) ?? [];
      return [{ severity: 'error', ...(line && { line: Number(line) }), message }];
    } finally {
      global.setTop(0);
    }
  };
}
