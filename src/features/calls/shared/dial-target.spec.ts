import { expect, it } from 'vitest';
import { DialTargetDisplayHelper } from './dial-target';

it.each([
  [undefined, ''],
  ['listen17', 'listen AnsweringMachine 17'],
  ['Record17', 'record AnsweringMachine 17'],
  ['MediaFile3', 'SoundFile 3'],
  ['room4', 'room.conference Nordlicht'],
  ['adhocConference12', 'person.conference Person 12'],
  ['AlwaysTransfer0171', '0171'],
  ['+49 89 1', '+49 89 1'],
])('%s reads as "%s"', (number, expected) => {
  const display = DialTargetDisplayHelper.getNumberToDialDisplay(number, 'Anna', {
    texts: { getTranslation: (key) => key },
    displayOf: (type, id) => ({ fullDisplay: `${type} ${id}` }) as never,
    roomOf: (asked) => (asked === 'room4' ? { name: 'Nordlicht' } : undefined),
  });
  expect(display).toBe(expected);
});
