import { expect, it, vi } from 'vitest';
import { type AudioNotificationSettings, defaultSounds } from '#features/calls/contract/sound-settings';
import { DataEventDispatcher } from '#foundation/contract/events';
import { MessageSound } from './message-sound';

type Step = readonly [atMsecs: number, unread: number];

it.each<[string, readonly Step[], number, Partial<AudioNotificationSettings>?, boolean?]>([
  [
    'for each new message',
    [
      [0, 2],
      [10_000, 3],
      [20_000, 4],
    ],
    2,
  ],
  [
    'once for many in a row',
    [
      [0, 2],
      [10_000, 3],
      [11_000, 4],
    ],
    1,
  ],
  [
    'not for reading',
    [
      [0, 2],
      [10_000, 1],
    ],
    0,
  ],
  [
    'not during a call',
    [
      [0, 2],
      [10_000, 3],
    ],
    0,
    {},
    true,
  ],
  [
    'during a call for who wants it',
    [
      [0, 2],
      [10_000, 3],
    ],
    1,
    { chatMessageNotificationInCallEnabled: true },
    true,
  ],
  [
    'never for who wants silence',
    [
      [0, 2],
      [10_000, 3],
    ],
    0,
    { chatMessageNotificationSoundEnabled: false },
  ],
])('is heard %s', (_, steps, expected, settings = {}, isInCall = false) => {
  const play = vi.fn();
  let now = 0;
  const sound = new MessageSound(
    {
      settings: new DataEventDispatcher({ ...defaultSounds, ...settings }),
      clock: { now: () => now, after: () => () => {} },
      isInCall: () => isInCall,
    },
    play,
  );
  for (const [time, count] of steps) {
    now = time;
    sound.updateUnreadMessagesCount(count);
  }
  expect(play).toHaveBeenCalledTimes(expected);
});
