import type { FaxMessage } from '../../../api/messages/call-history';
import { OutgoingFaxMessage } from '../../../api/messages/outgoing-faxes';
import { type TranslateService, textIfKnown } from '../../../foundation/contract/texts';

export type SendStatus = 'None' | 'Processing' | 'Sending' | 'Success' | 'Error' | 'Cancelled';

export function faxStatus({
  error,
  processed,
  readyToSend,
  sending,
  stopped,
}: OutgoingFaxMessage): SendStatus {
  if (error) return 'Error';
  if (stopped) return 'Cancelled';
  if (sending) return 'Sending';
  if (processed) return 'Success';
  return readyToSend ? 'Processing' : 'None';
}

export const faxTones: Readonly<Record<SendStatus, string>> = {
  None: 'tone-neutral',
  Processing: 'tone-neutral',
  Sending: 'tone-warning',
  Success: 'tone-success',
  Error: 'tone-danger',
  Cancelled: 'tone-warning',
};

/** What became of a fax, or of one attempt to send it; the server names an error by a key or in its own words. */
export function faxStatusMessage(
  texts: Pick<TranslateService, 'getTranslation' | 'getTranslationIfExists'>,
  fax: OutgoingFaxMessage | FaxMessage,
): string {
  const [errorMsg, status] =
    fax instanceof OutgoingFaxMessage
      ? [fax.errorMsg, faxStatus(fax)]
      : [fax.errorMessage, fax.success ? 'Success' : 'Error'];
  const { errorKey = '' } = fax;
  if (errorKey && errorKey.toLowerCase() !== 'ok') {
    const known = textIfKnown(texts, `timeline.fax.error.${errorKey}`);
    return known ?? texts.getTranslation('timeline.fax.status.Error');
  }
  if (errorMsg?.toLowerCase() === 'call failed') return texts.getTranslation('timeline.fax.error.CallFailed');
  return errorMsg || texts.getTranslation(`timeline.fax.status.${status}`);
}
