import { Component, inject } from '@angular/core';
import { of } from 'rxjs';
import { LoginService } from '#api/contract/login';
import { CallParticipant } from '#api/messages/active-calls';
import { HistoryCall } from '#api/messages/call-history';
import { ChatMessage } from '#api/messages/chat-messages';
import { TimelineService, type TimelineSubscription } from '../contract/timeline';
import { CallTimelineEntry } from '../entries/call-entries';
import { ChatTimelineEntry } from '../entries/chat-entries';
import type { TimelineEntry } from '../entries/entry';
import type { TimelineQuickFilter } from '../filter/quick-filter';
import { createContainers } from '../service/containers';
import { TimelineComponent } from '../view/timeline.component';

const count = 10_000;
const pauseMsecs = 7 * 60_000;
const words =
  'Gehört, passt. Ich frage Clara, ob sie es bis morgen neu aufnimmt, und melde mich dann. '.split(' ');

function createEntry(index: number, now: number, ownJid: string): TimelineEntry {
  const date = now - (count - index) * pauseMsecs;
  if (index % 5 === 0) {
    const call = HistoryCall.of({
      id: index + 1,
      startTime: date,
      openTime: index % 3 ? date + 4000 : 0,
      endTime: date + (index % 50) * 10_000,
      sourceParticipant: CallParticipant.of({ externalNumber: `+49 231 5501${index % 9}`, external: true }),
    });
    return new CallTimelineEntry(`#v${call.id}`, new Date(date), call);
  }
  const [sourceJid, targetJid] =
    index % 7 < 3 ? [ownJid, 'jonas@orvane.example'] : ['jonas@orvane.example', ownJid];
  const text = Array.from({ length: 3 + ((index * 7) % 60) }, (_, i) => words[i % words.length]).join(' ');
  const stableId = String(index);
  const message = ChatMessage.of({ stableId, date, text, sourceJid, targetJid });
  return new ChatTimelineEntry(`#c${stableId}`, new Date(date), message);
}

/** Years of calls and messages, all of them loaded. */
class LongTimeline implements Partial<TimelineService> {
  private readonly real = inject(TimelineService, { skipSelf: true });
  readonly shortCallParticipantsInTimeline = this.real.shortCallParticipantsInTimeline;
  readonly alwaysShowTargetRouteInPersonalCallHistory = this.real.alwaysShowTargetRouteInPersonalCallHistory;
  private readonly ownJid = inject(LoginService).user.value?.userChatId ?? '';

  subscription(filter: TimelineQuickFilter): TimelineSubscription {
    const now = Date.now();
    const entries = Array.from({ length: count }, (_, index) => createEntry(index, now, this.ownJid));
    const result = {
      cacheResult: false,
      loading: false,
      haveMore: false,
      waitingForFirstServerResponse: false,
      values: createContainers(entries),
      capacityLimitReached: new Set<string>(),
      sources: new Map(),
    };
    return { filter, results: of(result), unsubscribe: () => {} };
  }

  updateSubscription(): void {}
}

/** For developers: the longest timeline that anybody scrolls through. */
@Component({
  selector: 'long-timeline',
  imports: [TimelineComponent],
  providers: [{ provide: TimelineService, useClass: LongTimeline }],
  template: '<app-timeline />',
})
export class LongTimelineComponent {}
