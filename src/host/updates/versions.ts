/** Compares part by part; a longer version is the newer one, and any text is newer than nothing. */
export function compareVersions(a = '', b = ''): -1 | 0 | 1 {
  const [left, right] = [a.split(/[.\-+]/), b.split(/[.\-+]/)];
  for (let index = 0; index < Math.max(left.length, right.length); index++) {
    const difference = compareParts(left[index] ?? '', right[index] ?? '');
    if (difference) return difference > 0 ? 1 : -1;
  }
  return 0;
}

const isNumber = (text: string) => /^\d+$/.test(text);

function compareParts(a: string, b: string): number {
  if (isNumber(a) && isNumber(b)) return Number(a) - Number(b);
  return a === b ? 0 : a > b ? 1 : -1;
}
