const quarterMsecs = 900_000;
const noon = { hours: 12, minutes: 1 };
const midnight = { hours: 0, minutes: 0 };

/**
 * A day of the calendar, such as a holiday, travels as a moment, but has to be the same day for everybody. Its noon is
 * that for nearly all; the odd minute tells it from the midnights that others send.
 */
export const momentOfDay = (day: Date): Date =>
  new Date(day.getFullYear(), day.getMonth(), day.getDate(), noon.hours, noon.minutes);

/** The day that was meant, wherever it was entered, as a moment of it here. */
export function dayOfMoment(moment: Date): Date {
  const rest = ((moment.getTime() % quarterMsecs) + quarterMsecs) % quarterMsecs;
  const entered = [midnight, noon].find(({ minutes }) => rest === minutes * 60_000);
  // What has a time of its own belongs to the day on which that is.
  if (!entered || moment.getHours() === entered.hours) return moment;
  const atNoon = new Date(moment.getTime() + (noon.hours - entered.hours) * 3_600_000);
  return new Date(atNoon.getUTCFullYear(), atNoon.getUTCMonth(), atNoon.getUTCDate(), noon.hours);
}
