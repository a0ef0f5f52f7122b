import { RejectionReason } from '#foundation/contract/errors';

/** In the words of the error texts. */
export type MediaSource = 'accessMic' | 'accessCamera' | 'accessDesktopCapturer';

const reasons: Readonly<Record<string, string>> = {
  AbortError: 'aborted',
  NotFoundError: 'notFound',
  NotAllowedError: 'notAllowed',
};

/** Who chooses no screen gets the same error as one whose system forbids it, and only that is named. */
const isForbidden = ({ message }: DOMException) => /system/i.test(message);

function reasonOf(source: MediaSource, error: DOMException): string | undefined {
  const isChoice = source === 'accessDesktopCapturer' && error.name === 'NotAllowedError';
  return isChoice && !isForbidden(error) ? 'aborted' : reasons[error.name];
}

/** What the user gets to see when a device or the screen cannot be opened. */
export function captureError(source: MediaSource, error: unknown): RejectionReason {
  if (RejectionReason.isRejectionReason(error)) return error;
  const reason = error instanceof DOMException ? reasonOf(source, error) : undefined;
  const titleKey = `error.media.${source}`;
  // The browser's own words say no more than our text, and not in the user's language.
  const hideReason = error instanceof DOMException && source !== 'accessDesktopCapturer';
  if (!reason) return RejectionReason.from(error, { titleKey, hideReason });
  return RejectionReason.from(error, {
    titleKey: `${titleKey}.${reason}`,
    hideReason: true,
    silentError: reason === 'aborted',
  });
}

/** Which text tells about a failed capture. */
export function textKeyOf(error: unknown): string {
  const { titleKey, msg } = (error ?? {}) as { readonly titleKey?: string; readonly msg?: string };
  return titleKey ?? msg ?? 'generic.error';
}
