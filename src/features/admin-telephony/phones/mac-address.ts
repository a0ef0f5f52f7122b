/** Written to read the address more easily, and no part of it. */
export const macSeparators = /[\s:.-]/g;

/** Without its separators. */
export const isMacAddress = (text: string): boolean => /^[\da-f]{12}$/i.test(text);
