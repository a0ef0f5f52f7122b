/** The levels of a call: from 0, the loudest, to 127. */
export interface Volume {
  readonly id: string;
  readonly volume: number;
}

const keptSamples = 8;
const fading = 0.95;
const speakingVolumeThreshold = 65;

/** Finds who speaks, and not who coughs. */
export class VolumeFocusCalculator {
  private samples: ReadonlyMap<string, readonly number[]> = new Map();

  addListVolume(volumes: readonly Volume[]): void {
    const before = this.samples;
    const known = [...before.keys()].filter((id) => volumes.some((volume) => volume.id === id));
    const ids = [...new Set([...known, ...volumes.map(({ id }) => id)])];
    const now = new Map(volumes.map(({ id, volume }) => [id, volume]));
    this.samples = new Map(
      ids.map((id) => {
        const faded = (before.get(id) ?? []).map((sample) => sample * fading);
        return [id, [...faded, now.get(id)!].slice(-keptSamples)];
      }),
    );
  }

  /** The loudest one who speaks; of two, the one who was heard first. */
  getActive(): string | undefined {
    const average = (samples: readonly number[]) =>
      samples.reduce((sum, one) => sum + one, 0) / samples.length;
    const speakers = Array.from(this.samples, ([id, samples]) => ({ id, level: average(samples) }))
      .filter(({ level }) => level < speakingVolumeThreshold)
      .sort((a, b) => a.level - b.level);
    return speakers[0]?.id;
  }
}
