/** Time, handed to whatever waits or measures, so that tests can step it. */
export interface Clock {
  now(): number;
  /** Runs once after the delay; the result calls it off. */
  after(msecs: number, run: () => void): () => void;
}

export const systemClock: Clock = {
  now: () => Date.now(),
  after(msecs, run) {
    const timer = setTimeout(run, msecs);
    return () => clearTimeout(timer);
  },
};
