import { RejectionReason } from '../../../foundation/contract/errors';

/** In the words of the error texts. */
export type MediaSource = 'accessMic' | 'accessCamera' | 'accessDesktopCapturer';

const reasons: Readonly<Record<string, string>> = {
  AbortError: 'aborted',
  NotFoundError: 'notFound',
  NotAllowedError: 'notAllowed',
};

/** What the user gets to see when a device or the screen cannot be opened. */
export function captureError(source: MediaSource, error: unknown): RejectionReason {
  if (RejectionReason.isRejectionReason(error)) return error;
  const reason = error instanceof DOMException ? reasons[error.name] : undefined;
  const titleKey = `error.media.${source}`;
  if (!reason) return RejectionReason.from(error, { titleKey });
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
