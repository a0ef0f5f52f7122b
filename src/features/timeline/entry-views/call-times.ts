import type { HistoryCall } from '#api/messages/call-history';
import { DateHelper } from '#foundation/contract/dates';
import { shortDuration } from '#foundation/format/short-duration';

/** When a call was, for how long it rang here and for how long they talked. */
export function createCallTimeStats(
  { startTime, openTime, endTime, internalRingDurationMsec }: HistoryCall,
  locale: string,
): string {
  const [startDay, endDay] = [startTime, endTime].map((time) => DateHelper.formatDate(time, 'Short'));
  const [start, end] = [startTime, endTime].map((time) => DateHelper.formatTime(time, 'Long'));
  const lines = [`${startDay} ${start}`, `${endDay} ${end}`];
  if (!endTime) lines.pop();
  else if (startDay === endDay) lines.splice(0, 2, `${startDay}`, `${start} – ${end}`);
  if (internalRingDurationMsec) lines.push(`🔔 ${shortDuration(internalRingDurationMsec, locale)}`);
  if (openTime && endTime) lines.push(`🕑 ${shortDuration(endTime - openTime, locale)}`);
  return lines.join('\n');
}
