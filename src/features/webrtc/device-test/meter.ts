export const audioLevelPidCount = 15;
/** How many steps the mark of the loudest moment stays where it is. */
const hold = 100;

export interface Meter {
  readonly level: number;
  readonly peak: number;
  readonly steps: number;
}

export const restingMeter: Meter = { level: 0, peak: 0, steps: 0 };

/** The next moment: the peak follows a louder sound at once and sinks slowly. */
export function nextMeter({ peak, steps }: Meter, loudness: number): Meter {
  const level = Math.trunc(loudness * audioLevelPidCount) || 0;
  const step = steps + 1;
  const rested = Math.max(0, step % hold === 0 ? peak - 1 : peak);
  const next = Math.min(audioLevelPidCount, Math.max(rested, level));
  return { level, peak: next, steps: next > rested ? 0 : step };
}
