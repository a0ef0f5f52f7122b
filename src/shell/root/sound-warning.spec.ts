import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { systemClock } from '#foundation/clock';
import { UserInteractionDetector } from '#ui/frame/contract/user-interaction';
import { warnOfSilence } from './sound-warning';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it('warns of calls that nobody would hear, until somebody uses the window', () => {
  const [publish, remove, end] = [vi.fn(() => 'warning'), vi.fn(), vi.fn()];
  const resume = vi.fn(async () => {});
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
  expect(remove).not.toHaveBeenCalled();
  window.dispatchEvent(new KeyboardEvent('keydown'));
  expect(remove).toHaveBeenCalledWith('warning');
  expect(resume).toHaveBeenCalledOnce();
});
