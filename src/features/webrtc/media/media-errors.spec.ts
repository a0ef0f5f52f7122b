import { expect, it } from 'vitest';
import { captureError, type MediaSource } from './media-errors';

it('a busy camera is explained in our words alone', () => {
  const error = new DOMException('Could not start video source', 'NotReadableError');
  expect(captureError('accessCamera', error)).toMatchObject({
    titleKey: 'error.media.accessCamera',
    hideReason: true,
  });
});

it.each<[string, MediaSource, string, string, boolean]>([
  ['who shares nothing after all', 'accessDesktopCapturer', 'Permission denied', 'aborted', true],
  ['who closes the question of another browser', 'accessDesktopCapturer', '', 'aborted', true],
  ['whose system forbids it', 'accessDesktopCapturer', 'Permission denied by system', 'notAllowed', false],
  ['who refuses the microphone', 'accessMic', 'Permission denied', 'notAllowed', false],
])('somebody %s is told no more than needed', (_name, source, message, reason, silentError) => {
  expect(captureError(source, new DOMException(message, 'NotAllowedError'))).toMatchObject({
    titleKey: `error.media.${source}.${reason}`,
    silentError,
  });
});
