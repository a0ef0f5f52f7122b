import { getLogger } from '#foundation/contract/logging';
import { type DataChannelMessage, type Layout, layouts, messageTypes, type StatusMessage } from './messages';
import { concatenate, decodeNumber, encodeNumber, long, MalformedMessage, repeated, take } from './parts';

const log = getLogger('DataChannelCodec');
const headerLength = 4;
const longestPayload = 0xffff;

/** A restated status holds whole messages, but never another restated status: those could nest without end. */
const updates = repeated<StatusMessage>(
  'Could not create update message',
  (reader) => {
    if (reader.bytes.length - reader.at < headerLength) throw new MalformedMessage('Message too long');
    const message = take(reader, headerLength + decodeNumber(reader.bytes, reader.at + 2, 2));
    return message && decodeBy(layouts, message);
  },
  encode,
);

const allLayouts: Readonly<Record<string, Layout>> = {
  ...layouts,
  ResetStatusDataMessage: { types: ['ResetStatus'], parts: { sourceId: long, updates } },
};

const layoutOf = (table: Readonly<Record<string, Layout>>, type: unknown) =>
  Object.entries(table).find(([, { types }]) => types.includes(type as never));

export function encode(message: DataChannelMessage): Uint8Array<ArrayBuffer> {
  const [, { parts }] = layoutOf(allLayouts, message.type)!;
  const payload = Object.entries(parts).map(([name, part]) =>
    part.write((message as unknown as Record<string, unknown>)[name]),
  );
  const length = payload.reduce((sum, part) => sum + part.length, 0);
  if (length > longestPayload) throw new RangeError(`${message.type} is too long to be sent`);
  return concatenate([
    encodeNumber(messageTypes.indexOf(message.type) + 1, 2),
    encodeNumber(length, 2),
    ...payload,
  ]);
}

/** Nothing for a message that is unknown or broken; the log tells why. */
export function decode(bytes: Uint8Array): DataChannelMessage | undefined {
  try {
    return decodeBy(allLayouts, bytes);
  } catch (error) {
    if (!(error instanceof MalformedMessage)) throw error;
    log.w(error.message)();
    return undefined;
  }
}

function decodeBy<T extends DataChannelMessage>(
  table: Readonly<Record<string, Layout>>,
  bytes: Uint8Array,
): T | undefined {
  const type = messageTypes[decodeNumber(bytes, 0, 2) - 1];
  const [name, { parts }] = layoutOf(table, type) ?? ['', { parts: undefined }];
  if (!parts) return undefined;

  const wrongLength = `Wrong length for message ${name} (${bytes.length})`;
  const lengths = Object.values(parts);
  const least = lengths.reduce((sum, { length }) => sum + length, headerLength);
  const fits = lengths.some(({ varies }) => varies) ? bytes.length >= least : bytes.length === least;
  if (!fits) throw new MalformedMessage(wrongLength);

  const reader = { bytes, at: headerLength, announcedEnd: headerLength + decodeNumber(bytes, 2, 2) };
  const values = Object.entries(parts).map(([part, { read }]) => [part, read(reader)]);
  return { type, ...Object.fromEntries(values) };
}
