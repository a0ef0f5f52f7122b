import type { Data } from '#api/contract/messages';
import type { ChatMessageVoteOption } from '#api/messages/chat-messages';

export interface PollResult {
  readonly text: string;
  readonly voters: readonly (string | undefined)[];
  readonly count: number;
  readonly percent: number;
  readonly winner: boolean;
}

/** Where several have the most votes, all of them win; without votes nobody does. */
export function countVotes(options: readonly Data<ChatMessageVoteOption>[]): readonly PollResult[] {
  const counts = options.map(({ voteCount, voterJids = [] }) => voteCount || voterJids.length);
  const total = counts.reduce((sum, count) => sum + count, 0);
  const most = Math.max(0, ...counts);
  return options.map(({ text = '', voterJids: voters = [] }, index) => {
    const count = counts[index]!;
    const percent = total ? Math.round((100 * count) / total) : 0;
    return { text, voters, count, percent, winner: count > 0 && count === most };
  });
}

const lastMinute = 60_000;

/** When the time that is left has to be shown anew: every ten seconds, and every second at the end. */
export function untilNextTick(leftMsecs: number): number | undefined {
  if (leftMsecs <= 0) return undefined;
  return leftMsecs > lastMinute + 12_000 ? 10_000 : 1000;
}
