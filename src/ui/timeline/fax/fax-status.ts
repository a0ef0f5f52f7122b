import type { FaxMessage } from '../../../api/messages/call-history';
import type { OutgoingFaxMessage } from '../../../api/messages/outgoing-faxes';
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

type AnyFax = OutgoingFaxMessage | FaxMessage;

const errorOf = (fax: AnyFax) => ('errorMsg' in fax ? fax.errorMsg : fax.errorMessage);
const errorKeyOf = ({ errorKey }: AnyFax) => (errorKey?.toLowerCase() === 'ok' ? undefined : errorKey);

export const hasFailed = (fax: AnyFax): boolean => !!(errorKeyOf(fax) || errorOf(fax));

/** What became of a fax, or of one attempt to send it; the server names an error by a key or in its own words. */
export function faxStatusMessage(
  texts: Pick<TranslateService, 'getTranslation' | 'getTranslationIfExists'>,
  fax: AnyFax,
): string {
  const errorKey = errorKeyOf(fax);
  if (errorKey) {
    const known = textIfKnown(texts, `timeline.fax.error.${errorKey}`);
    return known ?? texts.getTranslation('timeline.fax.status.Error');
  }
  const error = errorOf(fax);
  if (error?.toLowerCase() === 'call failed') return texts.getTranslation('timeline.fax.error.CallFailed');
  const status = 'errorMsg' in fax ? faxStatus(fax) : fax.success ? 'Success' : 'Error';
  return error || texts.getTranslation(`timeline.fax.status.${status}`);
}
