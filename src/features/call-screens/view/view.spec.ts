import { describe, expect, it, onTestFinished, vi } from 'vitest';
import type { MediaTrackInfo } from '#features/webrtc/contract/media';
import type { ActiveCallParticipantStatus } from '#features/webrtc/contract/webrtc';
import { isSpeaking } from '../conference/participants';
import {
  type Candidate,
  checkFocusByVolume,
  checkForFocusByMixed,
  checkForFocusByStreamType,
  type FocusState,
  noFocus,
  withSpeakerInSight,
} from './focus';
import { positionIn } from './movable';
import { setMediaStreamToVideoElement } from './play-stream';
import { pointOnPicture } from './remote-pointer';
import { VolumeFocusCalculator } from './volume-focus';

/** "anna:screen+camera" */
const people = (text: string): Candidate[] =>
  text.split(' ').map((word) => {
    const [id = '', shown = ''] = word.split(':');
    return { id, sharesScreen: shown.includes('screen'), showsCamera: shown.includes('camera') };
  });

describe('the large picture', () => {
  const after = (...steps: string[]) => {
    let state: FocusState = noFocus;
    for (const step of steps) {
      const [chosen] = /(?<=choose ).*/.exec(step) ?? [];
      state = chosen
        ? { ...state, focused: chosen, focusLayout: true, manual: true }
        : checkForFocusByStreamType(state, people(step));
    }
    return state;
  };

  it.each<[string, string[], string | undefined]>([
    ['nobody while nobody shares', ['anna:camera bert'], undefined],
    ['the first one who shares', ['anna bert', 'anna bert:screen'], 'bert'],
    ['the sharer, even after another choice', ['anna bert', 'choose anna', 'anna bert:screen'], 'bert'],
    [
      "the user's choice, when a second one begins to share",
      ['anna bert:screen carl', 'choose anna', 'anna bert:screen carl:screen'],
      'anna',
    ],
    ['nobody again after the last screen', ['anna bert:screen', 'anna bert'], undefined],
    [
      'whoever stops to share, but still shows the camera',
      ['anna bert:screen+camera', 'anna bert:camera'],
      'bert',
    ],
    [
      'the other sharer, when the first one stops',
      [
        'anna:screen bert:screen+camera',
        'choose bert',
        'anna:screen bert:screen+camera',
        'anna:screen bert:camera',
      ],
      'anna',
    ],
    ['nobody who has left', ['anna bert', 'choose bert', 'anna carl'], undefined],
    [
      "the sharer again, once the user's choice has left",
      ['anna bert:screen carl', 'choose carl', 'anna bert:screen'],
      'bert',
    ],
  ])('is %s', (_what, steps, expected) => {
    const { focused, focusLayout } = after(...steps);
    expect({ focused, focusLayout }).toEqual({ focused: expected, focusLayout: !!expected });
  });

  it.each([
    ['somebody who can be seen', 'bert', 'anna bert carl dora'],
    ['nobody', undefined, 'anna bert carl dora'],
    ['somebody out of sight', 'dora', 'dora anna bert carl'],
  ])('has beside it, where two have room and %s speaks, the right ones', (_who, speaker, expected) => {
    expect(withSpeakerInSight(['anna', 'bert', 'carl', 'dora'], speaker, 2).join(' ')).toBe(expected);
  });

  it('follows the talk only while one is large', () => {
    const large = { ...noFocus, focused: 'anna', focusLayout: true };
    expect(checkFocusByVolume(large, people('anna bert'), 'bert').focused).toBe('bert');
    expect(checkFocusByVolume(large, people('anna bert'), '0').focused).toBe('anna');
    expect(checkFocusByVolume(noFocus, people('anna bert'), 'bert').focused).toBeUndefined();
  });

  it('is the screen of whoever speaks, and goes with the last one', () => {
    const levels: Record<string, number> = { anna: 60, bert: 30, carl: 10 };
    const look = (state: FocusState, who: string) =>
      checkForFocusByMixed(state, people(who), (id) => levels[id] ?? 127);
    const shared = look(noFocus, 'anna:screen bert:screen carl');
    expect(shared).toMatchObject({ focused: 'bert', focusLayout: true });
    expect(look({ ...shared, focused: 'anna', manual: true }, 'anna:screen bert:screen').focused).toBe(
      'anna',
    );
    expect(look(shared, 'anna bert carl')).toEqual(noFocus);
  });
});

describe('who speaks', () => {
  const heard = (...samples: Record<string, number>[]) => {
    const calculator = new VolumeFocusCalculator();
    for (const sample of samples) {
      calculator.addListVolume(Object.entries(sample).map(([id, volume]) => ({ id, volume })));
    }
    return calculator.getActive();
  };

  it.each<[string, Record<string, number>[], string | undefined]>([
    ['the loudest', [{ anna: 50, bert: 40 }], 'bert'],
    ['the first of two alike', [{ anna: 40, bert: 40 }], 'anna'],
    ['nobody in silence', [{ anna: 65, bert: 127 }], undefined],
    [
      'not who coughs once',
      [
        { anna: 40, bert: 127 },
        { anna: 40, bert: 127 },
        { anna: 40, bert: 1 },
      ],
      'anna',
    ],
    ['still who takes a breath', [{ anna: 60 }, { anna: 60 }, { anna: 80 }], 'anna'],
    ['nobody who has left', [{ anna: 20, bert: 50 }, { bert: 50 }], 'bert'],
  ])('is %s', (_who, samples, expected) => {
    expect(heard(...samples)).toBe(expected);
  });

  it('is nobody who was never heard of', () => {
    const unknown = { volume: 0, muteWarning: 'None' } as ActiveCallParticipantStatus;
    expect(isSpeaking(unknown, false)).toBe(false);
    expect(isSpeaking({ ...unknown, volume: 30 }, false)).toBe(true);
  });
});

it('a picture stays at its edge when the window grows', () => {
  const window = { left: 100, top: 0, width: 800, height: 600 };
  const at = (left: number, top: number) => positionIn(window, { left, top, width: 200, height: 100 });
  expect(at(700, 250)).toEqual({ left: 100, top: 50 });
  expect(at(5000, -20)).toEqual({ left: 100, top: 0 });
  // As large as its container, it can go nowhere.
  expect(positionIn(window, { ...window, left: 200 })).toEqual({ left: 0, top: 0 });
});

it.each([
  ['in the middle', 500, 250, { x: 0.5, y: 0.5 }],
  ['at the upper left', 250, 0, { x: 0, y: 0 }],
  ['beside it', 249, 250, undefined],
])('a point %s of a square picture in a wide box', (_, clientX, clientY, expected) => {
  const box = { left: 0, top: 0, width: 1000, height: 500 };
  expect(pointOnPicture(box, { width: 100, height: 100 }, { clientX, clientY })).toEqual(expected);
});

it('a picture that never begins holds up no other', async () => {
  vi.useFakeTimers();
  vi.stubGlobal(
    'MediaStream',
    class {
      constructor(private readonly tracks: readonly MediaStreamTrack[]) {}
      getTracks = () => this.tracks;
    },
  );
  onTestFinished(() => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
  });
  const element = { srcObject: null, play: () => new Promise(() => {}) } as unknown as HTMLVideoElement;
  const show = (track: string) =>
    void setMediaStreamToVideoElement({ track } as unknown as MediaTrackInfo, element);
  show('camera');
  await vi.advanceTimersByTimeAsync(0);
  const shown = () => (element.srcObject as MediaStream).getTracks();
  expect(shown()).toEqual(['camera']);
  show('screen');
  await vi.advanceTimersByTimeAsync(3000);
  expect(shown()).toEqual(['screen']);
});
