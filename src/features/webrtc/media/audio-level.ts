/** From the quietest sound that counts to the loudest there is. */
const range = { from: -47, to: 0 };

/** How loud a piece of sound is: 1 is the loudest, and what is hardly audible lies below 0. */
export function loudness(samples: Uint8Array): number {
  let sum = 0;
  for (const sample of samples) sum += ((sample - 127) / 128) ** 2;
  const average = Math.sqrt(sum / samples.length);
  const decibels = average > 0 ? Math.max(-127, Math.min(0, 20 * Math.log10(average))) : 0;
  return (decibels - range.from) / (range.to - range.from);
}
