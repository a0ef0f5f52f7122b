import type { IDataEvent, IEvent } from './contract/events';
import { DataEventDispatcher } from './events/data-event-dispatcher';
import { ShutdownHelper } from './shutdown';

/** A service that gets time stamps from the server and compares them with the local clock. */
export interface ClockSource {
  readonly serverClockDelta: IEvent<number>;
}

/** How many milliseconds the local clock is ahead of the server's, as last heard from any source. */
export class ServerClockService {
  private readonly delta = new DataEventDispatcher(0);

  constructor(...sources: readonly (ClockSource | undefined)[]) {
    const update = (delta: number) => {
      if (Number.isFinite(delta)) this.delta.trigger(delta);
    };
    const removers = sources.map((source) => source?.serverClockDelta.on(update));
    ShutdownHelper.onShutdown.once(() => {
      for (const remove of removers) remove?.();
    });
  }

  get serverClockDelta(): number {
    return this.delta.value ?? 0;
  }

  get onServerClockDelta(): IDataEvent<number> {
    return this.delta;
  }
}
