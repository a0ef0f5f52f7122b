import type { IDataEvent, IEvent, Remover } from './contract/events';
import { DataEventDispatcher } from './events/data-event-dispatcher';

/** A service that gets time stamps from the server and compares them with the local clock. */
export interface ClockSource {
  readonly serverClockDelta: IEvent<number>;
}

/** How many milliseconds the local clock is ahead of the server's, as last heard from any source. */
export class ServerClockService {
  private readonly delta = new DataEventDispatcher(0);
  private readonly removers: readonly (Remover | undefined)[];

  constructor(...sources: readonly (ClockSource | undefined)[]) {
    const update = (delta: number) => {
      if (Number.isFinite(delta)) this.delta.trigger(delta);
    };
    this.removers = sources.map((source) => source?.serverClockDelta.on(update));
  }

  destroy(): void {
    for (const remove of this.removers) remove?.();
  }

  get serverClockDelta(): number {
    return this.delta.value ?? 0;
  }

  get onServerClockDelta(): IDataEvent<number> {
    return this.delta;
  }
}
