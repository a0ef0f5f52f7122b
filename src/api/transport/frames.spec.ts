import { describe, expect, it } from 'vitest';
import {
  frameLimit,
  frameSize,
  readBinaryFrame,
  readControlFrame,
  readTextFrame,
  writeFrame,
} from './frames';

const bytes = (text: string) => new TextEncoder().encode(text);
const protobuf = (text: string) => ({ protobuf: bytes(text) });
const damaged = { kind: 'error', reason: 'error parsing data' };

describe('text frames', () => {
  it.each([
    ['pong', { kind: 'pong' }],
    ['ack:7', { kind: 'ack', sequence: 7 }],
    ['12:{"id":"a:b"}', { kind: 'messages', sequence: 12, messages: [{ json: { id: 'a:b' } }] }],
    ['12:{"id', damaged],
    ['12:null', damaged],
    ['12', { kind: 'error', reason: '12' }],
    ['{"error":"unknown session"}', { kind: 'error', reason: 'unknown session' }],
    ['{"error":{"code":1}}', { kind: 'error', reason: '{"error":{"code":1}}' }],
    ['null', { kind: 'error', reason: 'null' }],
    ['gone: away', { kind: 'error', reason: 'gone: away' }],
    ['', { kind: 'error', reason: '' }],
  ])('%j', (text, frame) => {
    expect(readTextFrame(text)).toEqual(frame);
  });

  it('are only control frames on a binary socket', () => {
    expect(readControlFrame('ack:7')).toEqual({ kind: 'ack', sequence: 7 });
    expect(readControlFrame('12:{}')).toEqual({ kind: 'unknown', text: '12:{}' });
  });
});

describe('binary frames', () => {
  it.each([
    ['5:3:a:c', { kind: 'messages', sequence: 5, messages: [protobuf('a:c')] }],
    ['5:3:abc:2:de', { kind: 'messages', sequence: 5, messages: [protobuf('abc'), protobuf('de')] }],
    ['5:0:', { kind: 'messages', sequence: 5, messages: [protobuf('')] }],
    ['ack:7', { kind: 'ack', sequence: 7 }],
    ['pong', { kind: 'pong' }],
    ['5:4:abc', damaged],
    ['5:3:abcde', damaged],
    ['5:x:abc', damaged],
    ['5:', damaged],
    ['5', damaged],
    [':3:abc', damaged],
    ['', damaged],
  ])('%j', (text, frame) => {
    expect(readBinaryFrame(bytes(text))).toEqual(frame);
  });
});

it('measures a frame without building it', () => {
  const messages = [{ json: '{"id":"ä"}' }, { protobuf: new Uint8Array(1234) }];
  for (const message of messages) expect(frameSize(100, message)).toBe(writeFrame(100, message).length);
  expect(frameSize(100, { json: ' '.repeat(frameLimit - 4) })).toBe(frameLimit);
});

it('writes what the server reads', () => {
  expect(writeFrame(12, { json: '{}' })).toBe('12:{}');
  expect(writeFrame(12, protobuf('a:c'))).toEqual(bytes('12:3:a:c'));
});
