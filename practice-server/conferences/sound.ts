/**
 * Sound as telephone networks carry it (G.711): 8000 samples a second, each in one byte on a logarithmic scale. Every
 * browser speaks it, and it can be mixed without a codec.
 */

/** 20 ms, which is what browsers put into a packet. */
export const packetLength = 160;
export const packetMsecs = 20;
/** As a level. */
export const silence = 127;

const bias = 132;
const loudest = 32_635;

const decoded = Int16Array.from({ length: 256 }, (_, code) => {
  const bits = ~code;
  const magnitude = ((((bits & 15) << 3) + bias) << ((bits >> 4) & 7)) - bias;
  return bits & 128 ? -magnitude : magnitude;
});

function encodeSample(sample: number): number {
  const magnitude = Math.min(Math.abs(sample), loudest) + bias;
  const exponent = 24 - Math.clz32(magnitude);
  return ~((sample < 0 ? 128 : 0) | (exponent << 4) | ((magnitude >> (exponent + 3)) & 15));
}

export const decodeSound = (packet: Uint8Array) => Int16Array.from(packet, (code) => decoded[code]!);

export interface Voice {
  readonly sound: Int16Array;
  /** From 0 to 1. */
  readonly gain: number;
}

export function mix(voices: readonly Voice[]): Uint8Array {
  return Uint8Array.from({ length: packetLength }, (_, i) =>
    encodeSample(voices.reduce((sum, { sound, gain }) => sum + (sound[i] ?? 0) * gain, 0)),
  );
}

/** From 0, as loud as can be, to silence: decibels below the loudest. */
export function levelOf(sound: Int16Array): number {
  const power = sound.reduce((sum, sample) => sum + (sample / loudest) ** 2, 0) / (sound.length || 1);
  return Math.round(Math.min(silence, Math.max(0, -10 * Math.log10(power))));
}
