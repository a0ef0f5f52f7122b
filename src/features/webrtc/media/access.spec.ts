import { expect, it, vi } from 'vitest';
import type { MediaStreamType } from '../contract/media';
import { type MediaAccess, MediaAccessCheck } from './access';

function setUp(answers: Partial<Record<'Audio' | 'Video' | 'Screen', MediaAccess>>) {
  let now = 0;
  const asked: string[] = [];
  const ask = (kind: keyof typeof answers) => async () => {
    asked.push(kind);
    return answers[kind] ?? Promise.reject('The system does not answer');
  };
  const clock = { now: () => now, after: vi.fn() };
  const check = new MediaAccessCheck(clock, {
    requestMediaAccessAudio: ask('Audio'),
    requestMediaAccessVideo: ask('Video'),
    requestMediaAccessScreen: ask('Screen'),
  });
  const outcome = async (type: MediaStreamType) => {
    asked.length = 0;
    const refusal = await check.requestMediaAccess(type, 'Call 1').catch((reason) => reason.titleKey);
    return [refusal ?? 'granted', ...asked];
  };
  return { outcome, check, asked, later: (msecs: number) => (now += msecs) };
}

it('asks the system for what a call needs, and says what it refuses', async () => {
  const { outcome, later } = setUp({ Audio: 'Granted', Video: 'Denied' });
  expect(await outcome('ScreenVideo')).toEqual(['granted', 'Audio']);
  expect(await outcome('Video')).toEqual(['error.media.accessCamera.notAllowed', 'Video']);
  expect(await outcome('Screen')).toEqual(['error.media.accessDesktopCapturer.notAllowed', 'Screen']);
  later(59_999);
  expect(await outcome('Audio')).toEqual(['granted']);
  later(1);
  expect(await outcome('Audio')).toEqual(['granted', 'Audio']);
});

it('asks early only for what is undecided, and never fails then', async () => {
  const { check, asked } = setUp({ Audio: 'Denied', Video: 'Granted' });
  await check.ensureAll();
  await check.ensureAll();
  expect(asked).toEqual(['Audio', 'Video', 'Screen']);
});

it('allows everything where there is no system to ask', async () => {
  await expect(
    new MediaAccessCheck({ now: () => 0, after: vi.fn() }).requestMediaAccess('Video'),
  ).resolves.toBe(undefined);
});
