import { describeService, oneWay } from '#foundation/contract/messaging';

/** What one key does with a call, wherever the user is. The Call window serves it to the host's global keys. */
export abstract class CallKeysService {
  /** Takes the held call again when none rings. */
  abstract accept(): void;
  /** Declines what rings; only when nothing rings, the current call ends. */
  abstract hangUp(): void;
  abstract toggleMute(): void;
}

export const callKeysDescription = describeService(CallKeysService, 'callKeys', {
  accept: oneWay(),
  hangUp: oneWay(),
  toggleMute: oneWay(),
});
