/*
 * Wraps the engine's game functions as promises that resolve to a result even when the engine
 * throws. Questions run through `ask` and orders through `tell`; both look up `session.engine` at
 * the moment of the call, so the object keeps working when the session's engine changes after it
 * was made.
 */
import { messageOf } from '../../base/messageOf';
import type { EngineLibrary } from './engineLibrary';
import type { EngineSession } from './engineSession';
import type { EngineReadiness, GameEvent, GameOutcome, KelvraNative } from './kelvraNative';

type GameCalls = Pick<
  KelvraNative,
  | 'gameReady'
  | 'audioReady'
  | 'gameTap'
  | 'gameInput'
  | 'gameDrainEvents'
  | 'gamePause'
  | 'gameResume'
  | 'gameRestart'
>;

/** A filter's game. A missing engine is no failure here: there is just no game. */
export function gameCalls(session: EngineSession): GameCalls {
  // Without an engine, or when the answer is 0 or undefined, this gives `ok: true, ready: false`;
  // only a throw gives `ok: false`.
  const ask = (question: (engine: EngineLibrary) => number | undefined): EngineReadiness => {
    try {
      return { ok: true, ready: Boolean(session.engine && question(session.engine)) };
    } catch (error) {
      return { ok: false, ready: false, error: messageOf(error) };
    }
  };
  // The work runs even without an engine and decides what that means: a tap then gives `ok: false`
  // with no error text, while a pause gives `ok: true`.
  const tell = (work: (core: EngineLibrary['core'] | undefined) => boolean): GameOutcome => {
    try {
      return { ok: work(session.engine?.core) };
    } catch (error) {
      return { ok: false, error: messageOf(error) };
    }
  };
  const command = (name: 'kelvra_game_pause' | 'kelvra_game_resume' | 'kelvra_game_restart') =>
    tell((core) => {
      core?.[name]();
      return true;
    });

  return {
    gameReady: async () => ask(({ core }) => core.kelvra_game_ready()),
    audioReady: async () => ask(({ audio }) => audio?.kelvra_audio_ready()),
    gameTap: async (x, y) => tell((core) => Boolean(core?.kelvra_game_tap(x, y))),
    gameInput: async (name, x, y, value) =>
      tell((core) => Boolean(core?.kelvra_game_input(String(name), x, y, value))),

    async gameDrainEvents() {
      try {
        const text = session.engine?.core.kelvra_game_drain_events();
        // Malformed JSON throws here and ends in the catch, with an empty list.
        return { ok: true, events: text ? (JSON.parse(text) as GameEvent[]) : [] };
      } catch (error) {
        return { ok: false, events: [], error: messageOf(error) };
      }
    },

    gamePause: async () => command('kelvra_game_pause'),
    gameResume: async () => command('kelvra_game_resume'),
    gameRestart: async () => command('kelvra_game_restart'),
  };
}
