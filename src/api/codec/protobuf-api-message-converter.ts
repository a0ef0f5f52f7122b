import { EmptyLastMessage, ErrorMessage, QueryMessage } from '../messages/envelope';
import { kindOf } from './kinds';
import type { Message, MessageClass } from './message';
import { Reader, Writer } from './wire';

export type EnvelopeMessage = QueryMessage | EmptyLastMessage | ErrorMessage;

/** What the connection needs of a binary form. */
abstract class ProtobufConverterBase {
  abstract convertFromApiMessage(bytes: Uint8Array): EnvelopeMessage | undefined;
  abstract convertToApiMessage(message: EnvelopeMessage): Uint8Array<ArrayBuffer>;
  abstract isSupported(): boolean;
}

const shapes: Readonly<Record<number, MessageClass<EnvelopeMessage>>> = {
  1: ErrorMessage,
  2: EmptyLastMessage,
  3: QueryMessage,
};

/** The binary form of everything that travels to or from the server. It keeps no state. */
export class ProtobufApiMessageConverter extends ProtobufConverterBase {
  /** Fails for bytes that are no message; a message that nobody knows gives nothing. */
  convertFromApiMessage(bytes: Uint8Array): EnvelopeMessage | undefined {
    const from = new Reader(bytes);
    let message: Message | undefined;
    while (from.pos < bytes.length) {
      const tag = from.uint32();
      const type = (tag & 7) === 2 ? shapes[tag >>> 3] : undefined;
      if (type) message = kindOf<Message>(type).read(from, message instanceof type ? message : undefined);
      else from.skip(tag);
    }
    return message as EnvelopeMessage | undefined;
  }

  convertToApiMessage(message: EnvelopeMessage): Uint8Array<ArrayBuffer> {
    const to = new Writer();
    const shape = Object.entries(shapes).find(([, type]) => message instanceof type);
    if (shape) kindOf<Message>(shape[1]).write(to, (Number(shape[0]) << 3) | 2, message);
    return to.finish();
  }

  isSupported(): boolean {
    return true;
  }
}
