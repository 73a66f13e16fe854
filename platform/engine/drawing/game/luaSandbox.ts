import { type LuaEngine, LuaEventMasks, LuaFactory, LuaLibraries, LuaType } from 'wasmoon';

export interface LuaLimits {
  /** Of one call. */
  readonly instructions: number;
  readonly memoryBytes: number;
}

/** What scripts can do without: it reads files, or runs text as a script. */
const removedFunctions = ['load', 'loadfile', 'dofile', 'print', 'collectgarbage'];

/** Instructions between two looks at the budget. */
const lookEvery = 1000;

/** Runs a filter's script apart from everything else, within its budgets. */
export class LuaSandbox {
  private spent = 0;

  private constructor(
    private readonly lua: LuaEngine,
    private readonly limits: LuaLimits,
  ) {
    const { global } = lua;
    for (const library of [
      LuaLibraries.Base,
      LuaLibraries.Table,
      LuaLibraries.String,
      LuaLibraries.Math,
    ]) {
      global.loadLibrary(library);
    }
    global.lua.luaopen_utf8(global.address);
    global.lua.lua_setglobal(global.address, 'utf8');
    for (const name of removedFunctions) global.set(name, undefined);
    global.setMemoryMax(limits.memoryBytes);
    this.watchBudget();
  }

  /** Throws when the script doesn't load. `wasmAddress` is where Lua itself lies. */
  static async start(
    script: string,
    api: object,
    limits: LuaLimits,
    wasmAddress?: string,
  ): Promise<LuaSandbox> {
    const lua = await new LuaFactory(wasmAddress).createEngine({
      openStandardLibs: false,
      enableProxy: false,
      traceAllocations: true,
    });
    const sandbox = new LuaSandbox(lua, limits);
    try {
      lua.global.set('kelvra', api);
      sandbox.run(() => lua.global.loadString(script, '=script'), 0);
      return sandbox;
    } catch (error) {
      lua.global.close();
      throw error;
    }
  }

  /** Calls a function of the script; one that it doesn't have is passed over. */
  call(name: string, ...args: readonly unknown[]): void {
    const { global } = this.lua;
    const type = global.lua.lua_getglobal(global.address, name);
    if (type !== LuaType.Function) {
      global.pop();
      return;
    }
    this.run(() => {
      for (const arg of args) global.pushValue(arg);
    }, args.length);
  }

  close(): void {
    this.lua.global.close();
  }

  private run(prepare: () => void, argumentCount: number): void {
    const { global } = this.lua;
    const top = global.getTop();
    this.spent = 0;
    try {
      prepare();
      global.assertOk(global.lua.lua_pcallk(global.address, argumentCount, 0, 0, 0, null));
    } finally {
      global.setTop(Math.min(top, global.getTop()));
    }
  }

  private watchBudget(): void {
    const { global } = this.lua;
    const { lua } = global;
    const hook = lua.module.addFunction((thread: number) => {
      this.spent += lookEvery;
      if (this.spent <= this.limits.instructions) return;
      // From now on at every instruction: the script must not catch this and go on.
      lua.lua_sethook(thread, hook, LuaEventMasks.Count, 1);
      lua.lua_pushstring(thread, 'it takes longer than a phone would let it');
      lua.lua_error(thread);
    }, 'vii');
    lua.lua_sethook(global.address, hook, LuaEventMasks.Count, lookEvery);
  }
}
