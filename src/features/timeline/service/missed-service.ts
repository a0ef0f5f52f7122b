import type { Subscription } from 'rxjs';
import { VoipMissedAndUnreadClientService } from '#api/clients/functions';
import { type ApiClientService, askAgain } from '#api/contract/api-client';
import type { HistoryCall } from '#api/messages/call-history';
import {
  VoipMarkSeenRequest,
  VoipMissedAndUnreadInfoRequest,
  type VoipMissedAndUnreadInfoResponse,
} from '#api/messages/telephony-settings';
import { DataEventDispatcher, type IDataEvent, type Remover } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import { VoipMissedAndUnreadService } from '../contract/missed';

const log = getLogger('VoipMissedAndUnreadService');

export class VoipMissedAndUnreadServiceImpl extends VoipMissedAndUnreadService {
  readonly onMissedAndUnread = new DataEventDispatcher<number>();
  readonly onAllWaiting = new DataEventDispatcher(0);
  readonly isUnknown = new DataEventDispatcher(false);
  readonly onLastSeenCallDateChange = new DataEventDispatcher<Date>();
  readonly seenCalls = new DataEventDispatcher<ReadonlySet<number>>(new Set());
  /** Those of them that the server counts: nobody has answered, not even a machine. */
  private unanswered: ReadonlySet<number> = new Set();
  private told: VoipMissedAndUnreadInfoResponse | undefined;
  private readonly client: VoipMissedAndUnreadClientService;
  private readonly running: Subscription;
  private readonly removers: readonly Remover[];

  constructor(api: ApiClientService, messages: IDataEvent<number>) {
    super();
    const add = () =>
      this.onAllWaiting.triggerIfChanged((messages.value ?? 0) + (this.onMissedAndUnread.value ?? 0));
    this.removers = [messages.on(add), this.onMissedAndUnread.on(add)];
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
      .subscribe((told) => {
        this.isUnknown.triggerIfChanged(false);
        this.told = told;
        if (told.lastSeenCallDate) this.onLastSeenCallDateChange.triggerIfChanged(told.lastSeenCallDate);
        this.update(this.seenCalls.value ?? []);
      });
  }

  destroy(): void {
    this.running.unsubscribe();
    for (const remove of this.removers) remove();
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
    const { voiceBoxMessages, faxMessages } = this.told;
    const calls = Math.max(0, this.told.calls - this.unanswered.size);
    this.onMissedAndUnread.triggerIfChanged(calls + voiceBoxMessages + faxMessages);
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
