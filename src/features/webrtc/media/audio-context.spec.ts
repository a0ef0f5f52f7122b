import { afterEach, expect, it, vi } from 'vitest';
import { wakeAudio } from './audio-context';

let running = true;

class FakeContext {
  async resume() {
    running = true;
  }
  async suspend() {
    running = false;
  }
}

afterEach(() => vi.unstubAllGlobals());

it('keeps the speaker open only as long as somebody needs it', () => {
  vi.stubGlobal('AudioContext', FakeContext);
  const [endCall, endTone] = [wakeAudio(), wakeAudio()];
  endTone();
  endTone();
  expect(running).toBe(true);
  endCall();
  expect(running).toBe(false);
  wakeAudio();
  expect(running).toBe(true);
});
