import { expect, it, vi } from 'vitest';
import { type AudioNotificationSettings, defaultSounds } from '#features/calls/contract/sound-settings';
import { DataEventDispatcher } from '#foundation/contract/events';
import { MessageSound } from './message-sound';

type Step = readonly [atMsecs: number, shown: string];

const another: readonly Step[] = [
  [10_000, 'a'],
  [20_000, 'ab'],
];

it.each<[string, readonly Step[], number, Partial<AudioNotificationSettings>?, boolean?]>([
  ['for each that is new', another, 2],
  [
    'once for many in a row',
    [
      [10_000, 'a'],
      [11_000, 'ab'],
    ],
    1,
  ],
  [
    'not when one goes',
    [
      [10_000, 'ab'],
      [20_000, 'b'],
    ],
    1,
  ],
  ['not during a call', another, 0, {}, true],
  ['during a call for who wants it', another, 2, { chatMessageNotificationInCallEnabled: true }, true],
  ['never for who wants silence', another, 0, { chatMessageNotificationSoundEnabled: false }],
])('is heard %s', (_, steps, expected, settings = {}, isInCall = false) => {
  const play = vi.fn();
  let now = 0;
  const sound = new MessageSound(
    {
      settings: new DataEventDispatcher({ ...defaultSounds, ...settings }),
      clock: { now: () => now, after: () => () => {} },
      isInCall: () => isInCall,
      isHeardElsewhere: () => false,
    },
    play,
  );
  for (const [time, shown] of steps) {
    now = time;
    sound.follow([...shown].map((id) => ({ id })));
  }
  expect(play).toHaveBeenCalledTimes(expected);
});
