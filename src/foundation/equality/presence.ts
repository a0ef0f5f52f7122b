/** Whether a value is there at all, and whether there is anything in it. */

export function isDefined<T>(value: T): value is NonNullable<T> {
  return value !== undefined && value !== null;
}

export function isUndefined(value: unknown): value is undefined | null {
  return value === undefined || value === null;
}

/** Blanks count: whoever cares trims the text first. */
export function hasText(value: unknown): value is string {
  return typeof value === 'string' && value !== '';
}

/** Takes any list, such as the pasted files of a clipboard event. */
export function hasValues<T>(
  list: ArrayLike<T> | null | undefined,
): list is ArrayLike<T> & { readonly 0: T } {
  return typeof list === 'object' && list !== null && list.length > 0;
}

export function hasSize(collection: { readonly size: number } | null | undefined): boolean {
  return (collection?.size ?? 0) > 0;
}

/** True when there is any text in it, however deep; numbers and dates are no content. */
export function hasContent(value: unknown): boolean {
  if (typeof value !== 'object' || value === null) return hasText(value);
  if (value instanceof Map || value instanceof Set) return [...value.values()].some(hasContent);
  return Object.values(value).some(hasContent);
}

/** The server numbers its objects from 1. */
export function isValidNumberId(value: unknown): value is number {
  return typeof value === 'number' && Number.isFinite(value) && value > 0;
}

export function isValidDataURL(value: unknown): value is string {
  return (
    typeof value === 'string' && /^data:([\w.+-]+\/[\w.+-]+)?(;[\w.+-]+=[^;,]*)*(;base64)?,/i.test(value)
  );
}

/** Leaves out control characters and what else nobody sees, save the one that joins pictures into one. */
export function printable(text: string): string {
  return text.replace(/[\p{Cc}\p{Co}\p{Cn}\p{Cs}]|(?!\u200d)\p{Cf}/gu, '');
}
