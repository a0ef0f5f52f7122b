export const day = 24 * 3600_000;

/** The sample company's last busy moment; what happened "today" happened before it. */
const latest = '11:30';

/**
 * Tells when something was that belongs to the company's past: so many days ago, at that time of the day. Early in the
 * morning the day before counts as today, as nothing may lie in the future.
 */
export function createPast(now: number): (daysAgo: number, time: string) => number {
  const at = (start: number, time: string) => {
    const [hours = 0, minutes = 0] = time.split(':').map(Number);
    return new Date(start).setHours(hours, minutes, 0, 0);
  };
  const today = at(now, latest) <= now ? now : now - day;
  return (daysAgo, time) => at(today - daysAgo * day, time);
}
