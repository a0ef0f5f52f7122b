import { getLogger } from '#foundation/contract/logging';

const log = getLogger('MediaKeysDisabler');

const actions = [
  'play',
  'pause',
  'previoustrack',
  'nexttrack',
  'stop',
  'seekbackward',
  'seekforward',
  'seekto',
  'skipad',
  'togglemicrophone',
  'togglecamera',
  'hangup',
] as const;

/** Without a handler of ours, a browser would stop the sound of a call at the press of a key. */
export function disableMediaKeys(): void {
  const session = navigator.mediaSession as MediaSession | undefined;
  if (!session) {
    log.w('MediaSession API not supported. Cannot disable media keys.')();
    return;
  }
  for (const action of actions) {
    try {
      session.setActionHandler(action as MediaSessionAction, () =>
        log.i(`MediaSession '${action}' key disabled`)(),
      );
    } catch {
      // This browser has no such key.
    }
  }
}
