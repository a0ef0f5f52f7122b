import type { ReceivedMessage, WireMessage } from '../contract/connection';

/** UTF-16 units of a text frame, bytes of a binary one. */
export const frameLimit = 300_000;

export type ServerFrame =
  | { readonly kind: 'pong' }
  | { readonly kind: 'ack'; readonly sequence: number }
  /** A binary frame may carry several messages under one number. */
  | { readonly kind: 'messages'; readonly sequence: number; readonly messages: readonly ReceivedMessage[] }
  | { readonly kind: 'unknown'; readonly text: string }
  | { readonly kind: 'error'; readonly reason: string };

const colon = 0x3a;
const damaged: ServerFrame = { kind: 'error', reason: 'error parsing data' };

/** A text on a JSON socket. */
export function readTextFrame(text: string): ServerFrame {
  const control = readControlFrame(text);
  if (control.kind !== 'unknown') return control;

  const split = text.indexOf(':');
  const sequence = readNumber(text.slice(0, Math.max(split, 0)));
  if (sequence === undefined) return { kind: 'error', reason: errorReason(text) };
  try {
    const json: unknown = JSON.parse(text.slice(split + 1));
    return json ? { kind: 'messages', sequence, messages: [{ json }] } : damaged;
  } catch {
    return damaged;
  }
}

/** A text on a binary socket, which carries no messages. */
export function readControlFrame(text: string): ServerFrame {
  if (text === 'pong') return { kind: 'pong' };
  const sequence = text.startsWith('ack:') ? readNumber(text.slice(4)) : undefined;
  return sequence === undefined ? { kind: 'unknown', text } : { kind: 'ack', sequence };
}

/** `5:3:abc`, or several parts `5:3:abc:2:de`; the lengths decide, so messages may contain colons. */
export function readBinaryFrame(bytes: Uint8Array): ServerFrame {
  const head = String.fromCharCode(...bytes.subarray(0, 4));
  if (head === 'pong' || head.startsWith('ack')) return readControlFrame(new TextDecoder().decode(bytes));

  let position = bytes.indexOf(colon);
  const sequence = readNumber(ascii(bytes, 0, position));
  const messages: ReceivedMessage[] = [];
  while (position >= 0 && position < bytes.length) {
    const start = bytes.indexOf(colon, position + 1) + 1;
    const length = readNumber(ascii(bytes, position + 1, start - 1));
    if (bytes[position] !== colon || length === undefined || start + length > bytes.length) return damaged;
    messages.push({ protobuf: bytes.subarray(start, start + length) });
    position = start + length;
  }
  return sequence === undefined || !messages.length ? damaged : { kind: 'messages', sequence, messages };
}

export function writeFrame(
  sequence: number,
  { json, protobuf }: WireMessage,
): string | Uint8Array<ArrayBuffer> {
  if (!protobuf) return `${sequence}:${json}`;
  const head = new TextEncoder().encode(`${sequence}:${protobuf.length}:`);
  const frame = new Uint8Array(head.length + protobuf.length);
  frame.set(head);
  frame.set(protobuf, head.length);
  return frame;
}

export function frameSize(sequence: number, { json = '', protobuf }: WireMessage): number {
  return protobuf
    ? `${sequence}:${protobuf.length}:`.length + protobuf.length
    : `${sequence}:`.length + json.length;
}

function errorReason(text: string): string {
  try {
    const { error } = JSON.parse(text);
    return typeof error === 'string' ? error : text;
  } catch {
    return text;
  }
}

/** Nothing when the text would be longer than any number. */
const ascii = (bytes: Uint8Array, from: number, to: number) =>
  to - from > 15 || to < from ? '' : String.fromCharCode(...bytes.subarray(from, to));

const readNumber = (text: string) => (/^\d{1,15}$/.test(text) ? Number(text) : undefined);
