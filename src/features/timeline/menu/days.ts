/** Days as date fields write them, in the user's own time. */
export function dayText(date: Date | undefined): string {
  if (!date) return '';
  const part = (value: number) => String(value).padStart(2, '0');
  return `${date.getFullYear()}-${part(date.getMonth() + 1)}-${part(date.getDate())}`;
}

/** Nothing while the field is empty or half written: after the first digit of a year, browsers take it for the year 2. */
export function dayOf(text: string): Date | undefined {
  const date = new Date(`${text}T00:00:00`);
  return date.getFullYear() >= 1000 ? date : undefined;
}

/** Whoever is done after "24.12.26" means this century, and not the year 26. */
export const withCentury = (text: string) => text.replace(/^00/, '20');

/** The midnight that follows. */
export function endOfDay(text: string): Date | undefined {
  const day = dayOf(text);
  return day && new Date(day.getFullYear(), day.getMonth(), day.getDate() + 1);
}

/** The day that ends at this time. */
export const dayBefore = (end: Date | undefined) => dayText(end && new Date(end.getTime() - 1));
