import type { Subscription } from 'rxjs';
import { VoipMissedAndUnreadClientService } from '#api/clients/functions';
import { type ApiClientService, askAgain } from '#api/contract/api-client';
import type { HistoryCall } from '#api/messages/call-history';
import { VoipMarkSeenRequest, VoipMissedAndUnreadInfoRequest } from '#api/messages/telephony-settings';
import { DataEventDispatcher } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import { type MissedAndUnread, VoipMissedAndUnreadService } from '../contract/missed';

const log = getLogger('VoipMissedAndUnreadService');

export class VoipMissedAndUnreadServiceImpl extends VoipMissedAndUnreadService {
  readonly onMissedAndUnread = new DataEventDispatcher<MissedAndUnread>();
  readonly isUnknown = new DataEventDispatcher(false);
  readonly onLastSeenCallDateChange = new DataEventDispatcher<Date>();
  readonly seenCalls = new DataEventDispatcher<ReadonlySet<number>>(new Set());
  /** Those of them that the server counts: nobody has answered, not even a machine. */
  private unanswered: ReadonlySet<number> = new Set();
  private told: MissedAndUnread | undefined;
  private readonly client: VoipMissedAndUnreadClientService;
  private readonly running: Subscription;

  constructor(api: ApiClientService) {
    super();
    this.client = new VoipMissedAndUnreadClientService(api);
    const observe = () => this.client.observeRequestMissedVoip(new VoipMissedAndUnreadInfoRequest());
    this.running = api
      .permanentSubscription(observe)
      .pipe(
        askAgain((error) => {
          log.reason('Missed calls cannot be counted', error)();
          this.isUnknown.trigger(true);
        }),
      )
      .subscribe(({ calls, voiceBoxMessages, faxMessages, lastSeenCallDate }) => {
        this.isUnknown.triggerIfChanged(false);
        this.told = { calls, voiceBoxMessages, faxMessages };
        if (lastSeenCallDate) this.onLastSeenCallDateChange.triggerIfChanged(lastSeenCallDate);
        this.update(this.seenCalls.value ?? []);
      });
  }

  destroy(): void {
    this.running.unsubscribe();
  }

  markSeen(calls: readonly Pick<HistoryCall, 'startTime' | 'openTime'>[]): void {
    const unanswered = calls.filter(({ openTime }) => !openTime);
    this.unanswered = new Set([...this.unanswered, ...unanswered.map(({ startTime }) => startTime)]);
    this.update([...(this.seenCalls.value ?? []), ...calls.map(({ startTime }) => startTime)]);
  }

  /** The server knows but one date, which can only move once there is nothing before it that nobody has seen. */
  private update(seen: Iterable<number>): void {
    const isLater = (startTime: number) => startTime > this.lastSeen;
    const later = new Set([...seen].filter(isLater));
    this.unanswered = new Set([...this.unanswered].filter(isLater));
    this.seenCalls.triggerIfChanged(later);
    if (!this.told) return;
    const calls = Math.max(0, this.told.calls - this.unanswered.size);
    this.onMissedAndUnread.triggerIfChanged({ ...this.told, calls });
    if (later.size && !calls) this.updateLastSeenCallDate(Math.max(...later));
  }

  private get lastSeen(): number {
    return this.onLastSeenCallDateChange.value?.getTime() ?? 0;
  }

  updateLastSeenCallDate(startTime: number): void {
    if (startTime <= this.lastSeen) return;
    const request = VoipMarkSeenRequest.of({ markCallsDate: new Date(startTime) });
    this.client.markSeenVoip(request).catch((error) => log.reason('Marking calls as seen', error)());
  }
}
