/** Bars say how high they are; a line does so at its peaks and at its end. */
export function hasValueLabel(values: readonly (number | null)[], at: number, isBar: boolean): boolean {
  const value = values[at];
  if (!value) return false;
  const next = values[at + 1];
  return isBar || next === undefined || next === null || (value > next && value > (values[at - 1] ?? 0));
}
