import type { GameEvent } from '../../../../bridge/engine/kelvraNative';

/** What the app can tell a running game. */
export interface GameControls {
  tap(x: number, y: number): void;
  input(name: string, x: number, y: number, value: number): void;
  pause(): void;
  resume(): void;
  restart(): Promise<void>;
}

/** Between the app and the filter's game, when it has one. */
export class GameLink {
  controls: GameControls | null = null;
  private events: GameEvent[] = [];
  private sequence = 0;

  begin(controls: GameControls): void {
    this.controls = controls;
  }

  end(): void {
    this.controls = null;
  }

  emit(event: string, data: Readonly<Record<string, unknown>>): void {
    this.sequence += 1;
    this.events.push({ event, data, sequence: this.sequence });
  }

  /** Each event is given once. */
  takeEvents(): readonly GameEvent[] {
    const { events } = this;
    if (events.length > 0) this.events = [];
    return events;
  }
}
