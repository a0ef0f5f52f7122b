let shared: AudioContext | undefined;

/** One for the window: browsers allow only a few. */
export function audioContext(): AudioContext {
  shared ??= new AudioContext();
  // It starts silent on a page that nobody has clicked in.
  if (shared.state === 'suspended') void shared.resume();
  return shared;
}
