/** Reads and writes the protobuf wire format. Whole numbers travel as zigzag varints of up to 64 bits. */

// A leading byte order mark belongs to the text.
const decoder = new TextDecoder('utf-8', { ignoreBOM: true });
const encoder = new TextEncoder();

const tooShort = () => new RangeError('The message ends within a field');

/** Deeper nesting is an attack or a loop; others who read this format draw the line here too. */
const maxDepth = 100;

export class Reader {
  pos = 0;
  private depth = 0;

  constructor(readonly bytes: Uint8Array) {}

  /** Begins a length-delimited record and tells where it ends. */
  enter(): number {
    const end = this.uint32() + this.pos;
    if (end > this.bytes.length) throw tooShort();
    if (++this.depth > maxDepth) throw new RangeError('The message is nested too deeply');
    return end;
  }

  /** Ends the record: a field that reached beyond it makes the whole message worthless. */
  leave(end: number): void {
    if (this.pos !== end) throw tooShort();
    this.depth--;
  }

  uint32(): number {
    const { bytes } = this;
    let byte = bytes[this.pos++]!;
    if (byte < 128) return byte;
    let value = byte & 127;
    let shift = 7;
    do {
      byte = this.more(shift);
      if (shift < 32) value |= (byte & 127) << shift;
      shift += 7;
    } while (byte >= 128);
    return value >>> 0;
  }

  /** A signed whole number, as its nearest double. */
  sint(): number {
    let byte = this.bytes[this.pos++]!;
    if (byte < 128) return (byte >>> 1) ^ -(byte & 1);
    const odd = byte & 1;
    // Two halves that are exact by themselves, so that only their sum is rounded.
    let low = ((byte & 127) >>> 1) + odd;
    let high = 0;
    let shift = 7;
    for (let unit = 64; byte >= 128; unit *= 128) {
      byte = this.more(shift);
      if (shift < 49) low += (byte & 127) * unit;
      else high += (byte & 127) * unit;
      shift += 7;
    }
    return odd ? -(low + high) : low + high;
  }

  private more(shift: number): number {
    const byte = this.bytes[this.pos++];
    if (byte === undefined) throw tooShort();
    if (shift > 63) throw new RangeError('A number in the message is too long');
    return byte;
  }

  double(): number {
    return this.take(8).getFloat64(0, true);
  }

  float(): number {
    return this.take(4).getFloat32(0, true);
  }

  private take(count: number): DataView {
    const { buffer, byteOffset, length } = this.bytes;
    if (this.pos + count > length) throw tooShort();
    this.pos += count;
    return new DataView(buffer, byteOffset + this.pos - count, count);
  }

  string(): string {
    const length = this.uint32();
    const { bytes, pos } = this;
    const end = pos + length;
    if (end > bytes.length) throw tooShort();
    this.pos = end;
    if (length < 24) {
      // Short plain texts are faster by hand than through the decoder.
      const codes = new Array<number>(length);
      let i = 0;
      for (; i < length && bytes[pos + i]! < 128; i++) codes[i] = bytes[pos + i]!;
      if (i === length) return String.fromCharCode(...codes);
    }
    return decoder.decode(bytes.subarray(pos, end));
  }

  /** Passes over the value of a field that nobody here knows. */
  skip(tag: number): void {
    const wire = tag & 7;
    if (tag < 8 || wire === 3 || wire === 4 || wire > 5) throw new RangeError(`Invalid tag ${tag}`);
    if (wire === 0) while (this.bytes[this.pos++]! >= 128);
    else if (wire === 1) this.pos += 8;
    else if (wire === 5) this.pos += 4;
    else this.pos = this.uint32() + this.pos;
    if (this.pos > this.bytes.length) throw tooShort();
  }
}

export class Writer {
  private bytes = new Uint8Array(1024);
  private view = new DataView(this.bytes.buffer);
  private pos = 0;
  private depth = 0;

  private room(count: number): void {
    if (this.pos + count <= this.bytes.length) return;
    const larger = new Uint8Array(Math.max(this.bytes.length * 2, this.pos + count));
    larger.set(this.bytes);
    this.bytes = larger;
    this.view = new DataView(larger.buffer);
  }

  uint32(value: number): void {
    this.room(5);
    let rest = value;
    while (rest > 127) {
      this.bytes[this.pos++] = (rest & 127) | 128;
      rest >>>= 7;
    }
    this.bytes[this.pos++] = rest;
  }

  sint(value: number): void {
    if ((value | 0) === value && value >= -0x40000000 && value < 0x40000000) {
      this.uint32(((value << 1) ^ (value >> 31)) >>> 0);
      return;
    }
    if (!Number.isInteger(value) || Math.abs(value) > 2 ** 63) {
      throw new RangeError(`${value} is not a whole number of 64 bits`);
    }
    this.room(10);
    if (!Number.isSafeInteger(value)) {
      this.huge(value);
      return;
    }
    const odd = value < 0 ? 1 : 0;
    const half = odd ? -(value + 1) : value;
    let low = (half % 64) * 2 + odd;
    let rest = Math.floor(half / 64);
    while (rest > 0) {
      this.bytes[this.pos++] = low | 128;
      low = rest % 128;
      rest = Math.floor(rest / 128);
    }
    this.bytes[this.pos++] = low;
  }

  /** Beyond what can be calculated with as a plain number. */
  private huge(value: number): void {
    // Servers write the largest number for "without end", and the nearest double is one more.
    const whole = value === 2 ** 63 ? 2n ** 63n - 1n : BigInt(value);
    let rest = whole < 0 ? -2n * whole - 1n : 2n * whole;
    for (; rest > 127n; rest >>= 7n) this.bytes[this.pos++] = Number(rest & 127n) | 128;
    this.bytes[this.pos++] = Number(rest);
  }

  double(value: number): void {
    this.room(8);
    this.view.setFloat64(this.pos, value, true);
    this.pos += 8;
  }

  string(value: string): void {
    const { length } = value;
    if (length < 128) {
      // One byte holds the length, and plain characters go straight in.
      this.room(1 + length);
      const { bytes, pos } = this;
      let i = 0;
      for (let code = 0; i < length; i++) {
        code = value.charCodeAt(i);
        if (code > 127) break;
        bytes[pos + 1 + i] = code;
      }
      if (i === length) {
        bytes[pos] = length;
        this.pos = pos + 1 + length;
        return;
      }
    }
    const start = this.begin();
    this.room(3 * length);
    this.pos += encoder.encodeInto(value, this.bytes.subarray(this.pos)).written;
    this.end(start);
  }

  /** Begins a length-delimited record; `end` puts its length in front. */
  begin(): number {
    if (++this.depth > maxDepth) throw new RangeError('The message is nested too deeply');
    this.room(1);
    return this.pos++;
  }

  end(start: number): void {
    this.depth--;
    const length = this.pos - start - 1;
    if (length < 128) {
      this.bytes[start] = length;
      return;
    }
    const extra = length < 2 ** 14 ? 1 : length < 2 ** 21 ? 2 : length < 2 ** 28 ? 3 : 4;
    this.room(extra);
    this.bytes.copyWithin(start + 1 + extra, start + 1, this.pos);
    const end = this.pos + extra;
    this.pos = start;
    this.uint32(length);
    this.pos = end;
  }

  finish(): Uint8Array<ArrayBuffer> {
    return this.bytes.slice(0, this.pos);
  }
}
