import { PushRegistrationQueryContent, PushRegistrationResponse } from '#api/messages/call-signals';
import { type Handler, Refusal, requireLogin } from './exchange';

/** Phones may say how to wake them, but nobody ever does. */
export const pushRegistration: Handler = (content, { asker }) => {
  requireLogin(asker);
  if (!(content instanceof PushRegistrationQueryContent))
    throw new Refusal('INVALID_QUERY', 'Which phone is it?');
  const { deviceIds, remove } = content;
  return PushRegistrationResponse.of(
    remove ? { unregisteredDevices: deviceIds } : { registeredDevices: deviceIds },
  );
};
