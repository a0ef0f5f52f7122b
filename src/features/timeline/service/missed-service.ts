import type { Subscription } from 'rxjs';
import { VoipMissedAndUnreadClientService } from '#api/clients/functions';
import { type ApiClientService, askAgain } from '#api/contract/api-client';
import { VoipMarkSeenRequest, VoipMissedAndUnreadInfoRequest } from '#api/messages/telephony-settings';
import { DataEventDispatcher } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import { type MissedAndUnread, VoipMissedAndUnreadService } from '../contract/missed';

const log = getLogger('VoipMissedAndUnreadService');

export class VoipMissedAndUnreadServiceImpl extends VoipMissedAndUnreadService {
  readonly onMissedAndUnread = new DataEventDispatcher<MissedAndUnread>();
  readonly isUnknown = new DataEventDispatcher(false);
  readonly onLastSeenCallDateChange = new DataEventDispatcher<Date>();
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
        this.onMissedAndUnread.triggerIfChanged({ calls, voiceBoxMessages, faxMessages });
        if (lastSeenCallDate) this.onLastSeenCallDateChange.triggerIfChanged(lastSeenCallDate);
      });
  }

  destroy(): void {
    this.running.unsubscribe();
  }

  updateLastSeenCallDate(startTime: number): void {
    if (startTime <= (this.onLastSeenCallDateChange.value?.getTime() ?? 0)) return;
    const request = VoipMarkSeenRequest.of({ markCallsDate: new Date(startTime) });
    this.client.markSeenVoip(request).catch((error) => log.reason('Marking calls as seen', error)());
  }
}
