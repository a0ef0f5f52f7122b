import type { Data } from '#api/contract/messages';
import type { LiveCallStats } from '#api/messages/call-statistics';
import { percent, percentText } from '../statistics/figures';

export const ended = ['accepted', 'hungUp', 'rejected', 'answeringMachine', 'failed', 'other'] as const;
export const quality = ['excellent', 'good', 'poor', 'noAudio', 'noStats'] as const;
export type Count = (typeof ended)[number] | (typeof quality)[number];

/** In percent of all that are counted together. */
export function sharesOf(record: Data<LiveCallStats>, counts: readonly Count[]): readonly number[] {
  const total = counts.reduce((sum, name) => sum + Math.max(0, record[name]), 0);
  return counts.map((name) => percent(record[name], total) ?? 0);
}

/** A count with its share. */
export function shareOf(record: Data<LiveCallStats> | undefined, name: Count): string {
  if (!record) return '';
  if (!(record[name] > 0)) return '–';
  const group: readonly Count[] = (ended as readonly Count[]).includes(name) ? ended : quality;
  return `${record[name]} / ${percentText(sharesOf(record, group)[group.indexOf(name)])}`;
}
