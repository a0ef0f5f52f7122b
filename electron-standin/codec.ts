/**
 * Values on their way between host and page, as JSON text: what a message port copies arrives as it was, and what it
 * refuses is refused here too.
 */
type Json = unknown;

/** Marks the records that stand for something JSON doesn't know. */
const tag = '\u0001kind';

export function encode(value: unknown): string {
  return JSON.stringify(pack(value, new Set()));
}

export function decode(text: string): unknown {
  return unpack(JSON.parse(text));
}

function pack(value: unknown, parents: Set<object>): Json {
  switch (typeof value) {
    case 'undefined':
      return { [tag]: 'undefined' };
    case 'bigint':
      return { [tag]: 'bigint', value: String(value) };
    // JSON would turn NaN and the infinities into null and -0 into 0, so these travel as text.
    // `String(-0)` is '0', which is why -0 gets its own spelling; `Number('-0')` reads it back.
    case 'number':
      if (Number.isFinite(value) && !Object.is(value, -0)) return value;
      return { [tag]: 'number', value: Object.is(value, -0) ? '-0' : String(value) };
    case 'function':
    case 'symbol':
      throw new DOMException(`${String(value).slice(0, 60)} could not be cloned.`, 'DataCloneError');
    case 'object':
      // Null has the type 'object' as well; it falls through the `&&` and goes as JSON's own null.
      return value && packObject(value, parents);
    default:
      return value;
  }
}

/**
 * `parents` holds the objects on the way from the root down to this one, not those seen before. An
 * object that stands twice side by side is therefore packed twice and arrives as two copies, while
 * one found again inside itself throws before the recursion runs away. After a throw the set keeps
 * its entries, but `encode` makes a new one for the next call.
 */
function packObject(value: object, parents: Set<object>): Json {
  if (parents.has(value)) throw new DOMException('A value that holds itself.', 'DataCloneError');
  parents.add(value);
  // Takes one argument on purpose: `map` also passes index and array, and with `pack` itself the
  // index would land in `parents`.
  const inner = (part: unknown) => pack(part, parents);
  const packed = packKind(value, inner);
  parents.delete(value);
  return packed;
}

function packKind(value: object, inner: (part: unknown) => Json): Json {
  if (Array.isArray(value)) return value.map(inner);
  if (value instanceof Date) return { [tag]: 'Date', value: value.getTime() };
  if (value instanceof Map) return { [tag]: 'Map', value: [...value].map((entry) => entry.map(inner)) };
  if (value instanceof Set) return { [tag]: 'Set', value: [...value].map(inner) };
  if (value instanceof RegExp) return { [tag]: 'RegExp', value: [value.source, value.flags] };
  if (value instanceof Error) return { [tag]: 'Error', value: [value.name, value.message, value.stack] };
  if (value instanceof ArrayBuffer) return { [tag]: 'ArrayBuffer', value: toBase64(new Uint8Array(value)) };
  if (ArrayBuffer.isView(value)) {
    // Just the window that the view shows, not the whole buffer below it, which may be far larger.
    const bytes = new Uint8Array(value.buffer, value.byteOffset, value.byteLength);
    // Node's Buffer arrives as the plain array that it is.
    const type = value.constructor.name === 'Buffer' ? 'Uint8Array' : value.constructor.name;
    return { [tag]: 'View', type, value: toBase64(bytes) };
  }
  // What is left counts as a plain object: its own enumerable string keys are kept, while a class
  // instance loses its prototype.
  return Object.fromEntries(Object.entries(value).map(([key, part]) => [key, inner(part)]));
}

function unpack(json: Json): unknown {
  if (typeof json !== 'object' || json === null) return json;
  if (Array.isArray(json)) return json.map(unpack);
  if (tag in json) return unpackKind(json as Packed);
  return Object.fromEntries(Object.entries(json).map(([key, part]) => [key, unpack(part)]));
}

interface Packed {
  readonly [tag]: string;
  readonly type: string;
  // biome-ignore lint/suspicious/noExplicitAny: each kind has its own
  readonly value: any;
}

function unpackKind({ [tag]: kind, type, value }: Packed): unknown {
  switch (kind) {
    case 'bigint':
      return BigInt(value);
    case 'number':
      return Number(value);
    case 'Date':
      return new Date(value);
    case 'Map':
      return new Map(value.map((entry: Json[]) => entry.map(unpack)));
    case 'Set':
      return new Set(value.map(unpack));
    case 'RegExp':
      return new RegExp(value[0], value[1]);
    case 'Error':
      // Built as a plain Error whatever its class was: a TypeError arrives with the name
      // 'TypeError', but isn't an instance of it.
      return Object.assign(new Error(value[1]), { name: value[0], stack: value[2] });
    case 'ArrayBuffer':
      return fromBase64(value).buffer;
    case 'View':
      // The type is the name of a global constructor, such as 'Float64Array'. It takes the whole
      // buffer, as the bytes were cut to the view before: 16 of them give two elements.
      return new (globalThis as never as Record<string, new (data: unknown) => object>)[type]!(
        fromBase64(value).buffer,
      );
    default:
      return undefined;
  }
}

function toBase64(bytes: Uint8Array): string {
  let text = '';
  // In pieces, as a call takes only so many arguments.
  for (let i = 0; i < bytes.length; i += 0x8000)
    text += String.fromCharCode(...bytes.subarray(i, i + 0x8000));
  return btoa(text);
}

/**
 * One character per byte. The array owns a buffer of exactly that length, which the callers that
 * take `.buffer` count on.
 */
function fromBase64(text: string): Uint8Array {
  return Uint8Array.from(atob(text), (char) => char.charCodeAt(0));
}
