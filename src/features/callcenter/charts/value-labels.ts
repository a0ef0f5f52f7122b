/** Bars say how high they are; a line does so at its peaks and at its end. */
export function hasValueLabel(values: readonly (number | null)[], at: number, isBar: boolean): boolean {
  const value = values[at];
  if (!value) return false;
  const next = values[at + 1];
  return isBar || next === undefined || next === null || (value > next && value > (values[at - 1] ?? 0));
}

/** Whether a part of a bar has room for its number. */
export const fitsInto = (part: { readonly width: number; readonly height: number }, value: number) =>
  part.height >= 14 && part.width >= 7 * String(value).length + 2;

/** Above a bar stands the sum of its parts; nothing where another part lies on top, or above nothing. */
export function sumOnTop(parts: readonly (number | null | undefined)[], part: number): number | undefined {
  const highest = parts.findLastIndex((value) => value);
  return part === highest ? parts.reduce<number>((sum, value) => sum + (value ?? 0), 0) : undefined;
}
