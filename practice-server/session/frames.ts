/** The frames of the socket, as values: `12:{…}`, `12:<length>:<bytes>`, `ack:12`, `ping` and `pong`. */

export type Body = string | Uint8Array;

export type ClientFrame =
  | { readonly kind: 'ping' }
  | { readonly kind: 'ack'; readonly number: number }
  | { readonly kind: 'message'; readonly number: number; readonly body: Body }
  | { readonly kind: 'malformed' };

/** The largest frame that a client may send: UTF-16 units of a text, bytes of a binary frame. */
const frameLimit = 300_000;

const colon = 0x3a;
const malformed: ClientFrame = { kind: 'malformed' };

export function readFrame(data: Body): ClientFrame {
  if (data.length > frameLimit) return malformed;
  if (typeof data !== 'string') return readBinary(data);
  if (data === 'ping') return { kind: 'ping' };

  const split = data.indexOf(':');
  const head = data.slice(0, split);
  const rest = data.slice(split + 1);
  if (head === 'ack') {
    const number = readNumber(rest);
    return number === undefined ? malformed : { kind: 'ack', number };
  }
  const number = split > 0 ? readNumber(head) : undefined;
  return number === undefined ? malformed : { kind: 'message', number, body: rest };
}

function readBinary(data: Uint8Array): ClientFrame {
  const first = data.indexOf(colon);
  const second = data.indexOf(colon, first + 1);
  if (first < 1 || second < 0) return malformed;
  const number = readNumber(ascii(data.subarray(0, first)));
  const length = readNumber(ascii(data.subarray(first + 1, second)));
  const body = data.subarray(second + 1);
  return number === undefined || length !== body.length ? malformed : { kind: 'message', number, body };
}

export function writeFrame(number: number, body: Body): Body {
  if (typeof body === 'string') return `${number}:${body}`;
  const head = new TextEncoder().encode(`${number}:${body.length}:`);
  const frame = new Uint8Array(head.length + body.length);
  frame.set(head);
  frame.set(body, head.length);
  return frame;
}

const ascii = (bytes: Uint8Array) => String.fromCharCode(...bytes.subarray(0, 16));

const readNumber = (text: string) => (/^\d{1,15}$/.test(text) ? Number(text) : undefined);
