import { ApiConverterService } from '../codec/api-converter-service';
import { ProtobufApiMessageConverter } from '../codec/protobuf-api-message-converter';
import type { ConnectionStatusReport, ReceivedMessage, WireMessage } from '../contract/connection';
import type { QueryMessage } from '../contract/envelope';

const json = new ApiConverterService();
const binary = new ProtobufApiMessageConverter();

/** Writes a message in the form that the current transport carries. */
export function encode(
  message: QueryMessage,
  scheme: ConnectionStatusReport['serializationScheme'],
): WireMessage {
  return scheme === 'protobuf'
    ? { protobuf: binary.convertToApiMessage(message) }
    : { json: json.toJsonStr(message) };
}

export function decode(received: ReceivedMessage): unknown {
  return 'json' in received ? json.fromJson(received.json) : binary.convertFromApiMessage(received.protobuf);
}
