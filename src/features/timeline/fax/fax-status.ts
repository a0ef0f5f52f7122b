import type { FaxMessage } from '#api/messages/call-history';
import type { OutgoingFaxMessage } from '#api/messages/outgoing-faxes';
import { type TranslateService, textIfKnown } from '#foundation/contract/texts';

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

const statusKeys: Readonly<Record<SendStatus, string>> = {
  None: 'app.outgoingFaxMessages.status.None',
  Processing: 'outgoingFaxMessages.processed',
  Sending: 'outgoingFaxMessages.sending',
  Success: 'outgoingFaxMessages.error.Ok',
  Error: 'outgoingFaxMessages.error',
  Cancelled: 'outgoingFaxMessages.stopped',
};

const faxStatusText = (texts: Pick<TranslateService, 'getTranslation'>, status: SendStatus) =>
  texts.getTranslation(statusKeys[status]);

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
    const known = textIfKnown(texts, `outgoingFaxMessages.error.${errorKey}`);
    return known ?? faxStatusText(texts, 'Error');
  }
  const error = errorOf(fax);
  if (error?.toLowerCase() === 'call failed')
    return texts.getTranslation('outgoingFaxMessages.error.CallFailed');
  const status = 'errorMsg' in fax ? faxStatus(fax) : fax.success ? 'Success' : 'Error';
  return error || faxStatusText(texts, status);
}
