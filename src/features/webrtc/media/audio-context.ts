let shared: AudioContext | undefined;
let users = 0;

/** One for the window: browsers allow only a few. It sleeps until somebody wakes it. */
export function audioContext(): AudioContext {
  if (!shared) {
    shared = new AudioContext();
    void shared.suspend();
  }
  return shared;
}

/** Until the result is called: an open speaker costs power in silence too, and keeps a laptop from sleeping. */
export function wakeAudio(): () => void {
  const context = audioContext();
  users++;
  // On a page that nobody has clicked in, it stays silent nevertheless.
  void context.resume();
  let ended = false;
  return () => {
    if (ended) return;
    ended = true;
    users--;
    if (!users) void context.suspend();
  };
}

/** False as well on machines without a speaker, where nothing can be measured either. */
export const isAudioAwake = () => shared?.state === 'running';
