import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { systemClock } from '#foundation/clock';
import { UserInteractionDetector } from '#ui/frame/contract/user-interaction';
import { warnOfSilence } from './sound-warning';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it('warns of calls that nobody would hear, until sound plays', async () => {
  const [publish, remove, end] = [vi.fn(() => 'warning'), vi.fn(), vi.fn()];
  const begins = Promise.withResolvers<void>();
  const resume = vi.fn(() => begins.promise);
  const warn = (state: AudioContextState) => {
    const audio = { state: 'suspended' as AudioContextState, resume };
    warnOfSilence({ publishNotification: publish, remove }, systemClock, audio, end);
    audio.state = state;
    vi.advanceTimersByTime(1000);
  };
  warn('running');
  expect(publish).not.toHaveBeenCalled();
  expect(end).toHaveBeenCalledOnce();
  warn('suspended');
  expect(publish).toHaveBeenCalledOnce();

  UserInteractionDetector.init();
  window.dispatchEvent(new KeyboardEvent('keydown'));
  expect(resume).toHaveBeenCalledTimes(2);
  expect(remove).not.toHaveBeenCalled();
  begins.resolve();
  await begins.promise;
  expect(remove).toHaveBeenCalledWith('warning');
  expect(end).toHaveBeenCalledTimes(2);
});
