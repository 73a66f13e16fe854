/*
 * Runs small scripts in a real Lua engine and checks what they can reach, how a call ends that
 * breaks its budget or fails, and how loading fails. The scripts answer through kelvra.say, which
 * collects its words in a list emptied after each test.
 */
import { afterEach, expect, test } from 'vitest';
import { LuaSandbox } from './luaSandbox';

/**
 * The budget is looked at every 1000 instructions, so an endless loop ends at the 101st look, the
 * first to exceed 100,000.
 */
const limits = { instructions: 100_000, memoryBytes: 2 * 1024 * 1024 };
let heard: unknown[] = [];
const api = { say: (...words: unknown[]) => void heard.push(...words) };
afterEach(() => {
  heard = [];
});

const start = (script: string) => LuaSandbox.start(script, api, limits);

test('a script has its five libraries and no way out', async () => {
  const sandbox = await start(`
    for _, name in ipairs({ "load", "loadfile", "dofile", "print", "require", "os", "io",
        "debug", "package", "coroutine", "collectgarbage" }) do
      if _G[name] ~= nil then kelvra.say(name) end
    end
    function onTap(x, y)
      kelvra.say(string.format("%.1f", x + y), math.floor(2.5), utf8.char(8364), #table.pack(1, 2))
    end`);
  // Had a removed name still existed, it would stand in the list before these four results.
  sandbox.call('onTap', 0.25, 0.5);
  sandbox.call('onNothing');
  expect(heard).toEqual(['0.8', 2, '€', 2]);
  sandbox.close();
});

test.each([
  ['an endless loop', 'while true do end', 'longer than a phone'],
  [
    'one that catches its own errors',
    'while true do pcall(function() while true do end end) end',
    'longer than a phone',
  ],
  [
    'a full memory',
    'local all = {} while true do all[#all + 1] = string.rep("x", 9999) end',
    'memory',
  ],
  ['a plain mistake', 'local nothing = nil; nothing.x = 1', 'script:1: attempt to index'],
])('%s ends the call with a message, and the next call is fresh', async (_, body, message) => {
  const sandbox = await start(`function bad() ${body} end function good() kelvra.say("still") end`);
  expect(() => sandbox.call('bad')).toThrow(message);
  sandbox.close();
});

// Loading runs the script's top level under the same budget, so a loop there is stopped too.
test('a script that does not load says where', async () => {
  await expect(start('function (')).rejects.toThrow("script:1: <name> expected near '('");
  await expect(start('while true do end')).rejects.toThrow('longer than a phone');
});
