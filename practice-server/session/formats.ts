/*
 * Translates between frame bodies and messages for a session, once as JSON text and once as
 * protobuf bytes. Both readers pass their result through expectMessage, so a body that yields no
 * object throws instead of reaching the session's listener.
 */
import { ApiConverterService } from '#api/codec/api-converter-service';
import '#api/messages/all';
import { type EnvelopeMessage, ProtobufApiMessageConverter } from '#api/codec/protobuf-api-message-converter';
import type { Body } from './frames';
import type { Format } from './session';

export type { EnvelopeMessage };

const json = new ApiConverterService();
const binary = new ProtobufApiMessageConverter();

export const jsonFormat: Format<EnvelopeMessage> = {
  read: (body) => expectMessage(json.fromJsonStr(String(body))),
  write: (message) => json.toJsonStr(message),
};

export const binaryFormat: Format<EnvelopeMessage> = {
  read: (body: Body) =>
    expectMessage(typeof body === 'string' ? undefined : binary.convertFromApiMessage(body)),
  write: (message) => binary.convertToApiMessage(message),
};

function expectMessage(message: unknown): EnvelopeMessage {
  if (typeof message !== 'object' || message === null) throw new Error('This is no message.');
  return message as EnvelopeMessage;
}
