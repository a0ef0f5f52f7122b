import { Component, computed, inject, input } from '@angular/core';
import { CallClientService } from '../../../api/clients/functions';
import { ApiClientService } from '../../../api/contract/api-client';
import { LoginService } from '../../../api/contract/login';
import { CallHistoryActionFax, CallHistoryActionVoiceBox } from '../../../api/messages/call-history';
import { DateHelper } from '../../../foundation/contract/dates';
import { getLogger } from '../../../foundation/contract/logging';
import { TranslateService } from '../../../foundation/contract/texts';
import { CallInitiationHelper } from '../../calls/contract/call-initiation';
import { dataEventToSignal } from '../../shell/contract/signals';
import { TooltipDirective } from '../../widgets/tooltip';
import { TranslatePipe } from '../../widgets/translate';
import { TimelineEntryListInteractions } from '../contract/entry-view';
import { VoipMissedAndUnreadService } from '../contract/missed';
import type { CallTimelineEntry } from '../entries/call-entries';
import { shortDuration } from '../shared/short-duration';
import { SoundPlayerComponent } from '../shared/sound-player.component';
import { CallPartyComponent } from './call-party.component';
import { describeCall } from './describe-call';

const log = getLogger('TimelineEntryCall');

/** A past call, with everything that it has left. */
@Component({
  selector: 'timeline-entry-call',
  imports: [CallPartyComponent, SoundPlayerComponent, TooltipDirective, TranslatePipe],
  templateUrl: './call-entry.component.html',
  styleUrl: './call-entry.component.css',
  host: { '[class]': `'entry ' + shown().tone`, '[class.new]': 'isNew()' },
})
export class CallEntryComponent {
  readonly timelineEntry = input.required<CallTimelineEntry>();

  private readonly api = inject(ApiClientService);
  private readonly calls = inject(CallInitiationHelper);
  private readonly history = new CallClientService(this.api);
  private readonly texts = inject(TranslateService);
  private readonly user = dataEventToSignal(inject(LoginService).user);
  private readonly list = inject(TimelineEntryListInteractions);
  private readonly lastSeen = dataEventToSignal(inject(VoipMissedAndUnreadService).onLastSeenCallDateChange);

  protected readonly call = computed(() => this.timelineEntry().content);
  protected readonly shown = computed(() => {
    const { userPersonId = 0, userVisibleGroupIds = [] } = this.user() ?? {};
    return describeCall(this.call(), { personId: userPersonId, groupIds: new Set(userVisibleGroupIds) });
  });
  /** In a person's own timeline it is plain who called. */
  protected readonly named = computed(() => !this.list.jid() && !this.list.personId());
  protected readonly isNew = computed(() => {
    const lastSeen = this.lastSeen();
    return this.shown().outcome === 'missed' && !!lastSeen && this.call().startTime > lastSeen.getTime();
  });
  protected readonly time = computed(() => DateHelper.formatTime(this.call().startTime));
  protected readonly duration = computed(() =>
    this.call().openTime ? shortDuration(this.shown().durationMsecs, this.texts.getUsedLocale()) : '',
  );
  protected readonly similar = computed(() => this.timelineEntry().mergedSimilarCalls.length);
  protected readonly times = computed(() => {
    const { startTime, endTime } = this.call();
    return `${DateHelper.formatDateTime(startTime)} – ${DateHelper.formatTime(endTime)}`;
  });

  protected callBack(): void {
    this.calls.call(this.shown().callbackNumber);
  }

  protected urlOf(kind: 'voiceBoxMessage' | 'callRecording' | 'faxMessage', id: number): string {
    return this.api.getCallFileUrl(kind, id);
  }

  protected markHeard(voiceBoxMessageId: number): void {
    if (!this.call().voiceboxMarkReadAllowed || this.call().voiceBoxMessage?.readFlag) return;
    this.act(CallHistoryActionVoiceBox.of({ voiceBoxMessageId, action: 'MarkRead' }));
  }

  protected markFaxRead(faxMessageId: number): void {
    if (!this.call().faxMessageMarkReadAllowed || this.call().faxMessage?.readflag) return;
    this.act(CallHistoryActionFax.of({ faxMessageId, action: 'MarkRead' }));
  }

  private act(action: Parameters<CallClientService['actOnHistory']>[0]): void {
    this.history.actOnHistory(action).catch((error) => log.reason('Marking as read', error)());
  }
}
