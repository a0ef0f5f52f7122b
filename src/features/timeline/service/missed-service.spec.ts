import { Subject } from 'rxjs';
import { expect, it } from 'vitest';
import type { ApiClientService } from '#api/contract/api-client';
import type { Query } from '#api/messages/envelope';
import { VoipMarkSeenRequest, VoipMissedAndUnreadInfoResponse } from '#api/messages/telephony-settings';
import { VoipMissedAndUnreadServiceImpl } from './missed-service';

it('a call that somebody has looked at is no longer new, and those before it still are', () => {
  const counts = new Subject<VoipMissedAndUnreadInfoResponse>();
  const marked: (number | undefined)[] = [];
  const api = {
    permanentSubscription: () => counts,
    simplePromiseSingleResponse: async (_check: unknown, { content }: Query) => {
      if (content instanceof VoipMarkSeenRequest) marked.push(content.markCallsDate?.getTime());
      return true;
    },
  } as unknown as ApiClientService;
  const missed = new VoipMissedAndUnreadServiceImpl(api);
  const tell = (calls: number, lastSeen: number) =>
    counts.next(VoipMissedAndUnreadInfoResponse.of({ calls, lastSeenCallDate: new Date(lastSeen) }));
  const call = (startTime: number, openTime = 0) => ({ startTime, openTime });
  const state = () => [missed.onMissedAndUnread.value?.calls, [...missed.seenCalls.value!], marked];

  tell(2, 10);
  missed.markSeen([call(30), call(25, 26)]);
  expect(state()).toEqual([1, [30, 25], []]);
  missed.markSeen([call(20)]);
  expect(state()).toEqual([0, [30, 25, 20], [30]]);
  tell(1, 30);
  expect(state()).toEqual([1, [], [30]]);
});
