import { expect, it } from 'vitest';
import { captureError, type MediaSource } from './media-errors';

it.each<[string, MediaSource, string, string, boolean]>([
  ['who shares nothing after all', 'accessDesktopCapturer', 'Permission denied', 'aborted', true],
  ['whose system forbids it', 'accessDesktopCapturer', 'Permission denied by system', 'notAllowed', false],
  ['who refuses the microphone', 'accessMic', 'Permission denied', 'notAllowed', false],
])('somebody %s is told no more than needed', (_name, source, message, reason, silentError) => {
  expect(captureError(source, new DOMException(message, 'NotAllowedError'))).toMatchObject({
    titleKey: `error.media.${source}.${reason}`,
    silentError,
  });
});
