const sampleRate = 8000;
const silence = 0.000_001;

/** One level from 0 to 1 for each part of the sound: -60 dB and less is 0, +40 dB is 1. */
function levelsOf(samples: Float32Array, count: number): number[] {
  return Array.from({ length: count }, (_, index) => {
    const slice = samples.subarray(
      Math.floor((index * samples.length) / count),
      Math.floor(((index + 1) * samples.length) / count),
    );
    const loudest = slice.reduce((max, sample) => Math.max(max, Math.abs(sample)), 0);
    const decibels = 20 * Math.log10(loudest || silence);
    return Math.min(1, Math.max(0, (decibels + 60) / 100));
  });
}

export interface AnalysedSound {
  readonly seconds: number;
  readonly levels: readonly number[];
}

/** Recordings of a browser don't say how long they are, so the whole sound has to be read. */
export async function analyseSound(url: string, levelCount: number): Promise<AnalysedSound> {
  const response = await fetch(url, { credentials: 'include' });
  if (!response.ok) throw new Error(`HTTP ${response.status}`);
  const context = new OfflineAudioContext(1, 1, sampleRate);
  const sound = await context.decodeAudioData(await response.arrayBuffer());
  return { seconds: sound.duration, levels: levelsOf(sound.getChannelData(0), levelCount) };
}
