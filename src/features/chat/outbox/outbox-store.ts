import type { Clock } from '#foundation/clock';
import type { Remover } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import type { WaitingMessage } from '../contract/outbox';

/** Where messages outlive the window. */
export interface OutboxStore<T extends WaitingMessage = WaitingMessage> {
  /** Messages that no living window looks after; from now on this one does. */
  adopt(): Promise<readonly T[]>;
  put(message: T): Promise<void>;
  remove(id: string): Promise<void>;
}

export interface Adoption {
  /** Over once, whether there was something or not. */
  readonly first: Promise<void>;
  readonly end: () => void;
}

const log = getLogger('ChatOutbox');
const adoptionMsecs = 30_000;

/** Again and again, as another window may close before it has sent everything. */
export function adoptFrom<T extends WaitingMessage>(
  store: OutboxStore<T>,
  clock: Clock,
  take: (found: readonly T[]) => void,
): Adoption {
  let stop: Remover | undefined;
  let ended = false;
  const adopt = async () => {
    try {
      const found = await store.adopt();
      if (!ended) take(found);
    } catch (error) {
      log.reason('Unsent messages cannot be read', error)();
    }
    if (!ended) stop = clock.after(adoptionMsecs, () => void adopt());
  };
  const end = () => {
    ended = true;
    stop?.();
  };
  return { first: adopt(), end };
}
