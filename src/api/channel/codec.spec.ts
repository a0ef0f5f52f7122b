import { describe, expect, it } from 'vitest';
import { decode, encode } from './codec';
import type { DataChannelMessage } from './messages';

const hex = (bytes: Uint8Array) => Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join(' ');
const bytes = (text: string) =>
  Uint8Array.from(text.split(' '), (byte) => Number.parseInt(byte, 16)) as Uint8Array;
const me = '00 00 00 00 00 00 00 00';

describe('a message between participants', () => {
  it.each<[string, DataChannelMessage]>([
    [`00 05 00 08 ${me}`, { type: 'Muted', participant: 0 }],
    [`00 06 00 08 ${me}`, { type: 'Unmute', participant: 0 }],
    [`00 02 00 09 05 ${me}`, { type: 'Volume', volume: 5, participant: 0 }],
    [
      `00 1f 00 14 ${me} 00 05 00 08 ${me}`,
      { type: 'ResetStatus', sourceId: 0, updates: [{ type: 'Muted', participant: 0 }] },
    ],
    [`00 1f 00 08 ${me}`, { type: 'ResetStatus', sourceId: 0, updates: [] }],
    [`00 0f 00 0c ${me} 00 00 ff ff`, { type: 'MoveMouseTo', controller: 0, x: 0, y: 1 }],
    [
      `00 21 00 1c ${me} 00 00 00 00 00 00 00 03 00 00 01 8c c2 51 f4 00 01 c3 a4 21`,
      {
        type: 'RttMessage',
        sender: 0,
        messageId: 3,
        timestamp: 1_704_067_200_000,
        finished: true,
        text: 'ä!',
      },
    ],
    [
      `00 22 00 0d ${me} 01 03 61 62 63`,
      { type: 'Capabilities', sender: 0, requestCapabilityReply: true, capabilities: ['abc'] },
    ],
    [
      `00 23 00 0b 02 00 00 00 00 00 00 01 00 04 05`,
      { type: 'ConnectionQualityInfo', ownQuality: 2, qualities: [{ sourceId: 256, status: 4, quality: 5 }] },
    ],
  ])('%s', (text, message) => {
    expect(hex(encode(message))).toBe(text);
    expect(decode(bytes(text))).toEqual(message);
  });

  it.each([
    ['a level with its upper bit set', `00 02 00 09 85 ${me}`, { volume: 5 }],
    ['neither finished nor not', `00 21 00 19 ${me} ${me} ${me} 02`, { finished: false, text: '' }],
    ['no capabilities', `00 22 00 09 ${me} 00`, { capabilities: [] }],
    ['less than was sent', '00 23 00 01 03 00 00', { qualities: [] }],
  ])('may say %s', (_, text, expected) => {
    expect(decode(bytes(text))).toMatchObject(expected);
  });

  it.each([
    ['too long', `00 05 00 09 ${me} 00`],
    ['too short', `00 21 00 18 ${me} ${me} ${me}`],
    ['of an unknown type', '00 63 00 00'],
    ['empty', '00'],
    ['with a capability cut short', `00 22 00 0c ${me} 01 03 61 62`],
    ['with an inner message cut short', `00 1f 00 14 ${me} 00 05 00 08 00`],
    ['with half a header inside', `00 1f 00 0a ${me} 00 05`],
    ['restating within a restatement', `00 1f 00 14 ${me} 00 1f 00 08 ${me}`],
    ['announcing more than it holds', '00 23 00 0b 01 00 00'],
  ])('is dropped when it is %s', (_, text) => {
    expect(decode(bytes(text))).toBeUndefined();
  });
});
