/*
 * Checks how frames are read and written: pings, acknowledgements and numbered messages, whose
 * bytes carry a length that texts do without. Malformed input is expected to be reported as a kind
 * of frame, not thrown.
 */
import { describe, expect, it } from 'vitest';
import { readFrame, writeFrame } from './frames';

const bytes = (text: string) => new TextEncoder().encode(text);

describe('frames', () => {
  it.each([
    ['ping', { kind: 'ping' }],
    ['ack:12', { kind: 'ack', number: 12 }],
    ['12:{"a":":"}', { kind: 'message', number: 12, body: '{"a":":"}' }],
    [bytes('5:3:a:b'), { kind: 'message', number: 5, body: bytes('a:b') }],
    ['', { kind: 'malformed' }],
    ['ack:', { kind: 'malformed' }],
    [':{}', { kind: 'malformed' }],
    ['1e3:{}', { kind: 'malformed' }],
    ['{"a":1}', { kind: 'malformed' }],
    [bytes('5:4:abc'), { kind: 'malformed' }],
    [bytes('5'), { kind: 'malformed' }],
    [`1:${'x'.repeat(299_999)}`, { kind: 'malformed' }],
  ])('reads %j', (frame, expected) => {
    expect(readFrame(frame)).toEqual(expected);
  });

  it('writes bytes with their length, texts without', () => {
    expect(writeFrame(7, '{}')).toBe('7:{}');
    // The length counts bytes, not characters: ä takes two in UTF-8, so äb has 3.
    expect(writeFrame(7, bytes('äb'))).toEqual(bytes('7:3:äb'));
  });
});
