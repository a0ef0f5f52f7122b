/** Bars say how high they are; a line does so at its peaks and at its end. */
export function hasValueLabel(values: readonly (number | null)[], at: number, isBar: boolean): boolean {
  const value = values[at];
  if (!value) return false;
  const next = values[at + 1];
  return isBar || next === undefined || next === null || (value > next && value > (values[at - 1] ?? 0));
}

/** A label that is larger than its part of the bar would hide it, and the parts beside it; the tooltip has all of them. */
export const fitsInto = (part: { readonly width: number; readonly height: number }, value: number | null) =>
  part.height >= 14 && part.width >= 7 * String(value).length + 4;
