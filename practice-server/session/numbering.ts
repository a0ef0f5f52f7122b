/** Messages on the way at a time; the other side takes larger steps for a numbering that began again. */
export const numberWindow = 50;

/** No sender begins again before it, so 1 after a smaller number is never new. */
const smallestMaximum = 100;

export function numberAfter(number: number, maximum: number): number {
  return number >= maximum ? 1 : number + 1;
}

/**
 * Judges a number by the last one taken (0 at the start). The sender keeps its own maximum to itself, hence the
 * guess by distance.
 */
export function judgeNumber(last: number, number: number): 'next' | 'repeated' | 'gap' {
  if (number === last + 1 || (number === 1 && last > smallestMaximum)) return 'next';
  return number > last && number - last <= numberWindow ? 'gap' : 'repeated';
}
