import type { Clock } from '#foundation/clock';
import type { MessageChannel } from './message-channel';

export interface DebugTarget {
  readonly clock: Clock;
  readonly channel: MessageChannel;
  /** Opens a new session. */
  restart(): void;
  recheck(): void;
}

const recheckInterval = 2000;

/** Ways to disturb a connection on purpose, by name. */
export function createDebugActions({
  clock,
  channel,
  restart,
  recheck,
}: DebugTarget): Record<string, () => void> {
  let stopRechecks: (() => void) | undefined;
  const recheckLater = () => {
    stopRechecks = clock.after(recheckInterval, () => {
      recheck();
      recheckLater();
    });
  };
  const disconnect = () => channel.fail({ errorMessage: 'fake disconnect', sessionOver: false });

  return {
    kill: restart,
    ignoreIncoming: () => {
      channel.receiveQueue.ignoring = true;
    },
    unignoreIncoming: () => {
      channel.receiveQueue.ignoring = false;
    },
    skipSendSequence: () => channel.sendQueue.skipSequence(),
    doubleConnect: () => {
      restart();
      restart();
    },
    startRepeatedRecheck: () => stopRechecks ?? recheckLater(),
    stopRepeatedRecheck: () => {
      stopRechecks?.();
      stopRechecks = undefined;
    },
    'transport.forceDisconnect': disconnect,
    'transport.doubleConnect': () => {
      channel.receiveQueue.ignoring = false;
      channel.openDeafSocket();
      disconnect();
    },
  };
}
