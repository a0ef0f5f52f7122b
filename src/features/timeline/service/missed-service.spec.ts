import { Subject } from 'rxjs';
import { expect, it } from 'vitest';
import type { ApiClientService } from '#api/contract/api-client';
import type { Query } from '#api/messages/envelope';
import { VoipMarkSeenRequest, VoipMissedAndUnreadInfoResponse } from '#api/messages/telephony-settings';
import { DataEventDispatcher } from '#foundation/contract/events';
import { VoipMissedAndUnreadServiceImpl } from './missed-service';

function create() {
  const counts = new Subject<VoipMissedAndUnreadInfoResponse>();
  const marked: (number | undefined)[] = [];
  const api = {
    permanentSubscription: () => counts,
    simplePromiseSingleResponse: async (_check: unknown, { content }: Query) => {
      if (content instanceof VoipMarkSeenRequest) marked.push(content.markCallsDate?.getTime());
      return true;
    },
  } as unknown as ApiClientService;
  const messages = new DataEventDispatcher(0);
  return { counts, marked, messages, missed: new VoipMissedAndUnreadServiceImpl(api, messages) };
}

it('a call that somebody has looked at is no longer new, and those before it still are', () => {
  const { counts, marked, missed } = create();
  const tell = (calls: number, lastSeen: number) =>
    counts.next(VoipMissedAndUnreadInfoResponse.of({ calls, lastSeenCallDate: new Date(lastSeen) }));
  const call = (startTime: number, openTime = 0) => ({ startTime, openTime });
  const state = () => [missed.onMissedAndUnread.value, [...missed.seenCalls.value!], marked];

  tell(2, 10);
  missed.markSeen([call(30), call(25, 26)]);
  expect(state()).toEqual([1, [30, 25], []]);
  missed.markSeen([call(20)]);
  expect(state()).toEqual([0, [30, 25, 20], [30]]);
  tell(1, 30);
  expect(state()).toEqual([1, [], [30]]);
});

it('counts all that waits, also while nobody knows of the calls', () => {
  const { counts, messages, missed } = create();
  const state = () => [missed.onMissedAndUnread.value, missed.onAllWaiting.value];
  messages.trigger(4);
  expect(state()).toEqual([undefined, 4]);
  counts.next(VoipMissedAndUnreadInfoResponse.of({ calls: 1, voiceBoxMessages: 2, faxMessages: 1 }));
  messages.trigger(5);
  expect(state()).toEqual([4, 9]);
});
