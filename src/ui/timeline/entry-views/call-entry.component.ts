import { Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { ApiClientService } from '../../../api/contract/api-client';
import { LoginService } from '../../../api/contract/login';
import { CallHistoryActionFax, CallHistoryActionVoiceBox } from '../../../api/messages/call-history';
import { DateHelper } from '../../../foundation/contract/dates';
import { TranslateService } from '../../../foundation/contract/texts';
import { shareApp } from '../../call-screens/contract/apps';
import { CallJournalComponent } from '../../call-screens/shared/call-journal.component';
import { type CallSummary, mailOf, summarizeCall } from '../../call-screens/shared/call-summary';
import { CallInitiationHelper } from '../../calls/contract/call-initiation';
import { messageBoxOf } from '../../chat/shared/message-boxes';
import { EntityDisplayService } from '../../people/contract/entity-display';
import { AppRef, type AppType } from '../../shell/contract/layout';
import { dataEventToSignal } from '../../shell/contract/signals';
import { openDropdown } from '../../shell/shared/dropdown';
import { TooltipDirective } from '../../widgets/tooltip';
import { TranslatePipe } from '../../widgets/translate';
import { assignCallbackApp } from '../callback/assign-callback-app';
import { callProblemApp } from '../contract/apps';
import { TimelineEntryListInteractions } from '../contract/entry-view';
import { VoipMissedAndUnreadService } from '../contract/missed';
import { TimelineService } from '../contract/timeline';
import type { CallTimelineEntry } from '../entries/call-entries';
import { describeCall, wayOfCall } from '../shared/describe-call';
import { shortDuration } from '../shared/short-duration';
import { SoundPlayerComponent } from '../shared/sound-player.component';
import { CallHistoryActions } from './call-entry-actions';
import { CallPartyComponent } from './call-party.component';
import { timesOfCall } from './call-times';

/** A past call, with everything that it has left. */
@Component({
  selector: 'timeline-entry-call',
  imports: [CallJournalComponent, CallPartyComponent, SoundPlayerComponent, TooltipDirective, TranslatePipe],
  templateUrl: './call-entry.component.html',
  styleUrl: './call-entry.component.css',
  host: {
    '[class]': `'entry ' + shown().tone`,
    '[class.new]': 'isNew()',
    '[class.seen]': 'wasNew() && !isNew()',
  },
})
export class CallEntryComponent {
  readonly timelineEntry = input.required<CallTimelineEntry>();

  private readonly app = inject(AppRef);
  private readonly actions = inject(CallHistoryActions);
  private readonly names = inject(EntityDisplayService);
  private readonly api = inject(ApiClientService);
  private readonly calls = inject(CallInitiationHelper);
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
  private readonly usuallyShort = dataEventToSignal(inject(TimelineService).shortCallParticipantsInTimeline);
  /** Here the user wants it otherwise than usually. */
  private readonly isShort = signal<boolean | undefined>(undefined);
  private readonly way = computed(() => wayOfCall(this.call()));
  protected readonly short = computed(() => this.isShort() ?? this.usuallyShort() ?? true);
  protected readonly parties = computed(() => (this.short() ? this.shown().parties : this.way()));
  protected readonly isNew = computed(() => {
    const lastSeen = this.lastSeen();
    return this.shown().outcome === 'missed' && !!lastSeen && this.call().startTime > lastSeen.getTime();
  });
  protected readonly wasNew = linkedSignal<boolean, boolean>({
    source: this.isNew,
    computation: (isNew, before) => isNew || !!before?.value,
  });
  protected readonly time = computed(() => DateHelper.formatTime(this.call().startTime));
  protected readonly duration = computed(() =>
    this.call().openTime ? shortDuration(this.shown().durationMsecs, this.texts.getUsedLocale()) : '',
  );
  /** Older calls that this one stands for. */
  protected readonly similar = computed(() =>
    this.timelineEntry().mergedSimilarCalls.map(({ content: { startTime, openTime, endTime } }) => ({
      time: DateHelper.formatDateTime(startTime),
      duration: openTime && shortDuration(endTime - openTime, this.texts.getUsedLocale()),
    })),
  );
  protected readonly showsSimilar = signal(false);
  protected readonly times = computed(() => timesOfCall(this.call(), this.texts.getUsedLocale()));
  /** Why it ended, where that is not the usual way. */
  protected readonly reason = computed(() =>
    this.texts.getTranslationIfExists(`timeline.call.ended.${this.call().callClosedReason}`),
  );

  protected readonly editing = signal(false);
  protected readonly callback = computed(() => this.call().callbackRequest);
  protected readonly doneAt = computed(() => DateHelper.formatDateTime(this.callback()?.doneAt));
  protected readonly assignee = computed(() => {
    const personId = this.callback()?.assignedToPersonId ?? 0;
    return this.nameOf(personId);
  });
  protected readonly doneBy = computed(() => this.nameOf(this.callback()?.doneByPersonId));

  private nameOf(personId = 0): string | undefined {
    return personId > 0 ? this.names.get('Contact', personId)?.fullDisplay : undefined;
  }

  protected async chooseAction(anchor: HTMLElement): Promise<void> {
    const participants = {
      value: 'participants',
      labelKey: `timeline.controls.call.${this.short() ? 'unshorten' : 'shorten'}`,
      iconCssClass: 'icon-persons',
    } as const;
    const canWrite = !!this.list.jid() && !!this.user()?.userChatId;
    const options = [...this.actions.optionsFor(this.call(), canWrite), participants];
    const name = this.texts.getTranslation('timeline.call.actions');
    const chosen = (await openDropdown(this.app, anchor, { name, options }))?.value;
    if (chosen === 'participants') this.isShort.set(!this.short());
    else if (chosen === 'journal') this.editing.set(true);
    else if (chosen === 'select') this.list.startDelete(this.timelineEntry());
    else if (chosen === 'report') this.reportProblem(anchor);
    else if (chosen === 'mail') location.assign(mailOf(this.summary()));
    else if (chosen === 'share') this.openBeside(anchor, shareApp, { text: this.summary().body });
    else if (chosen === 'reference')
      (await messageBoxOf(this.app)).insertText(`${this.timelineEntry().referenceId} `);
    else if (chosen === 'callbackOther')
      this.openBeside(anchor, assignCallbackApp, { callbackRequestId: this.callback()?.id ?? 0 });
    else if (chosen) await this.actions.run(chosen, this.call());
  }

  private reportProblem(anchor: HTMLElement): void {
    const display = `${DateHelper.formatDateTime(this.call().startTime)} ${this.shown().callbackNumber ?? ''}`;
    this.openBeside(anchor, callProblemApp, { voipCallId: this.call().id, voipCallDisplay: display });
  }

  private openBeside<S>(anchor: HTMLElement, type: AppType<S>, settings: S): void {
    void this.app.openAssociatePopup(anchor, type.name, type, settings);
  }

  private summary(): CallSummary {
    const { texts, names: displays, user } = this;
    return summarizeCall(this.call(), { texts, displays, ownCompanyId: user()?.userCompanyId });
  }

  protected callBack(): void {
    this.calls.call(this.shown().callbackNumber);
  }

  protected urlOf(kind: 'voiceBoxMessage' | 'callRecording' | 'faxMessage', id: number): string {
    return this.api.getCallFileUrl(kind, id);
  }

  protected markHeard(voiceBoxMessageId: number): void {
    if (!this.call().voiceboxMarkReadAllowed || this.call().voiceBoxMessage?.readFlag) return;
    void this.actions.send(CallHistoryActionVoiceBox.of({ voiceBoxMessageId, action: 'MarkRead' }));
  }

  protected markFaxRead(faxMessageId: number): void {
    if (!this.call().faxMessageMarkReadAllowed || this.call().faxMessage?.readflag) return;
    void this.actions.send(CallHistoryActionFax.of({ faxMessageId, action: 'MarkRead' }));
  }
}
