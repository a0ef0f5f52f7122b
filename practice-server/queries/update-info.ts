/*
 * Tells whoever asks about a client update that it is allowed, whatever the request contains, and
 * refuses other contents as an invalid query.
 */
import { Pvx2ClientUpdateInfoRequest, Pvx2ClientUpdateInfoResponse } from '#api/messages/client-updates';
import { type Handler, Refusal } from './exchange';

/** Desktop applications may update themselves at any time. */
export const updateInfo: Handler = (content) => {
  if (!(content instanceof Pvx2ClientUpdateInfoRequest))
    throw new Refusal('INVALID_QUERY', 'Which version is it?');
  return Pvx2ClientUpdateInfoResponse.of({ updateAllowed: true });
};
