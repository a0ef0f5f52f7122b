import { DialogRef } from '@angular/cdk/dialog';
import {
  afterRenderEffect,
  booleanAttribute,
  Component,
  computed,
  ElementRef,
  inject,
  input,
  linkedSignal,
  signal,
  viewChild,
} from '@angular/core';
import { ApiClientService } from '#api/contract/api-client';
import { LoginService } from '#api/contract/login';
import {
  CallHistoryActionFax,
  CallHistoryActionVoiceBox,
  type CallRecording,
  HistoryCall,
} from '#api/messages/call-history';
import { shareApp } from '#features/call-screens/contract/apps';
import {
  CallJournalComponent,
  type CallSummary,
  getCallJournalDetails,
  JournalDrafts,
  mailOf,
} from '#features/call-screens/shared/journal';
import { CallInitiationHelper } from '#features/calls/contract/call-initiation';
import { type EntryOption, offerEntrySheet } from '#features/chat/shared/entry-action-overlay';
import { EntryInUseDirective } from '#features/chat/shared/entry-in-use';
import { EntryMenuComponent } from '#features/chat/shared/entry-menu.component';
import { messageBoxOf } from '#features/chat/shared/message-boxes';
import { popupForDialCard } from '#features/people/contract/dial-card';
import { injectOutsideCompany } from '#features/people/shared/outside-company';
import { PlatformInfo } from '#foundation/contract/client';
import { DateHelper } from '#foundation/contract/dates';
import { TranslateService, textIfKnown } from '#foundation/contract/texts';
import { shortDuration } from '#foundation/format/short-duration';
import { EntityDisplayService } from '#ui/frame/contract/entity-display';
import { AppRef, type AppType } from '#ui/frame/contract/layout';
import { RightsService } from '#ui/frame/contract/rights';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { PopupAnchorDirective } from '#ui/frame/shared/popup-anchor';
import { SoundPlayerComponent } from '#ui/widgets/sound-player';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { assignCallbackApp } from '../callback/assign-callback-app';
import { callErrorReportApp } from '../contract/apps';
import { TimelineEntryListInteractions } from '../contract/entry-view';
import { VoipMissedAndUnreadService } from '../contract/missed';
import { TimelineService } from '../contract/timeline';
import { type CallTimelineEntry, callsOf } from '../entries/call-entries';
import { faxStatusMessage, hasFailed } from '../fax/fax-status';
import { CallPartyDisplayComponent } from '../shared/call-party-display.component';
import { describeCall, speakerOf, wayOfCall } from '../shared/describe-call';
import { injectPartyName } from '../shared/party-name';
import { type CallAction, CallHistoryActions } from './call-entry-actions';
import { createCallTimeStats } from './call-times';

/** A past call, with everything that it has left. */
@Component({
  selector: 'timeline-entry-call',
  imports: [
    CallJournalComponent,
    CallPartyDisplayComponent,
    EntryMenuComponent,
    PopupAnchorDirective,
    SoundPlayerComponent,
    TooltipDirective,
    TranslatePipe,
  ],
  hostDirectives: [EntryInUseDirective],
  templateUrl: './call-entry.component.html',
  styleUrl: './call-entry.component.css',
  host: {
    '[class]': `'entry ' + shown().tone`,
    '[class.new]': 'notSeen()',
    '[class.seen]': 'wasNew() && !notSeen()',
    // Else the browser would fade it again whenever a hidden tab is shown.
    '(animationend)': 'wasNew.set(false)',
    '(animationcancel)': 'wasNew.set(false)',
    '(pointerdown)': 'markSeen()',
    '(click)': 'markSeen()',
  },
})
export class TimelineEntryCallComponent {
  readonly timelineEntry = input.required<CallTimelineEntry>();
  /** No day stands above it. */
  readonly alone = input(false, { transform: booleanAttribute });

  private readonly end = viewChild.required<ElementRef<HTMLElement>>('end');
  private readonly journal = viewChild<string, ElementRef<HTMLElement>>('journal', { read: ElementRef });
  private readonly app = inject(AppRef);
  private readonly actions = inject(CallHistoryActions);
  private readonly rights = inject(RightsService);
  private readonly names = inject(EntityDisplayService);
  private readonly api = inject(ApiClientService);
  private readonly calls = inject(CallInitiationHelper);
  private readonly texts = inject(TranslateService);
  private readonly user = dataEventToSignal(inject(LoginService).user);
  private readonly companyOf = injectOutsideCompany();
  private readonly list = inject(TimelineEntryListInteractions);
  private readonly missed = inject(VoipMissedAndUnreadService);
  private readonly lastSeen = dataEventToSignal(this.missed.onLastSeenCallDateChange);

  protected readonly use = inject(EntryInUseDirective);
  /** On a sheet, all of it stands below; fingers don't hover. */
  private readonly alwaysHasTools = PlatformInfo.isTouch() && !inject(DialogRef, { optional: true });
  protected readonly hasTools = computed(() => this.alwaysHasTools || this.use.active());
  protected readonly call = computed(() => this.timelineEntry().content);
  protected readonly shown = computed(() => {
    const { userPersonId = 0, userVisibleGroupIds = [] } = this.user() ?? {};
    return describeCall(this.call(), { personId: userPersonId, groupIds: new Set(userVisibleGroupIds) });
  });
  /** In a conversation it is plain who called, unless the call was with somebody else, such as a customer of both. */
  protected readonly named = computed(() => {
    const personId = this.list.personId();
    return !personId || this.shown().parties.some((party) => speakerOf(party) !== personId);
  });
  private readonly timelines = inject(TimelineService);
  private readonly usuallyShort = dataEventToSignal(this.timelines.shortCallParticipantsInTimeline);
  private readonly showsTarget = dataEventToSignal(this.timelines.alwaysShowTargetRouteInPersonalCallHistory);
  /** Here the user wants it otherwise than usually. */
  private readonly shortParticipantsActive = signal<boolean | undefined>(undefined);
  private readonly way = computed(() => wayOfCall(this.call()));
  protected readonly short = computed(() => this.shortParticipantsActive() ?? this.usuallyShort() ?? true);
  protected readonly callParticipants = computed(() => {
    const { parties, fromMe } = this.shown();
    if (!this.short()) return this.way();
    const [target] = this.call().targetParticipants ?? [];
    return this.showsTarget() && !fromMe && parties.length === 1 && target ? [...parties, target] : parties;
  });
  /** The colleague, not the line at which all phones rang. */
  protected readonly takenBy = computed(() => {
    const { takenBy } = this.shown();
    return takenBy && (this.nameOf(speakerOf(takenBy)) || takenBy.displayName);
  });
  protected readonly via = injectPartyName(() => this.call().referSourceParticipant ?? this.shown().via);
  protected readonly passedOnTo = injectPartyName(() => this.call().referTargetParticipant);
  private readonly seenCalls = dataEventToSignal(this.missed.seenCalls);
  protected readonly notSeen = computed(() => {
    const [lastSeen, { startTime }] = [this.lastSeen(), this.call()];
    const isLater = !!lastSeen && startTime > lastSeen.getTime() && !this.seenCalls()?.has(startTime);
    return this.shown().outcome === 'missed' && isLater;
  });
  private readonly isToMe = computed(() => !this.shown().fromMe && this.shown().parties.length === 1);
  /** A colleague is still to learn of it; what came for many is read by any of them. */
  private readonly isForAnother = computed(
    () => !this.isToMe() && !!this.call().targetParticipants?.some(({ displayPersonId: id }) => id > 0),
  );
  /** A message for the user, who has not listened to it or read it yet. */
  protected readonly hasNews = computed(() => {
    const { voiceBoxMessage, faxMessage } = this.call();
    return this.isToMe() && (voiceBoxMessage?.readFlag === false || faxMessage?.readflag === false);
  });
  protected readonly wasNew = linkedSignal<boolean, boolean>({
    source: this.notSeen,
    computation: (notSeen, before) => notSeen || !!before?.value,
  });
  protected markSeen(): void {
    if (this.notSeen()) this.missed.markSeen(callsOf(this.timelineEntry()));
  }

  protected readonly time = computed(() =>
    this.alone()
      ? DateHelper.formatDateTime(this.call().startTime)
      : DateHelper.formatTime(this.call().startTime),
  );
  protected readonly duration = computed(() =>
    this.call().endTime ? shortDuration(this.shown().durationMsecs, this.texts.getUsedLocale()) : '',
  );
  /** Older calls that this one stands for, until they are shown as well. */
  protected readonly similar = computed(() => this.timelineEntry().mergedSimilarCalls);
  protected readonly showsSimilar = signal(false);
  protected readonly callTimeStats = computed(() =>
    createCallTimeStats(this.call(), this.texts.getUsedLocale()),
  );
  /** Why it ended, where that is not the usual way. */
  protected readonly callTooltip = computed(() => {
    const { faxMessage, callClosedReason } = this.call();
    if (faxMessage && hasFailed(faxMessage)) return faxStatusMessage(this.texts, faxMessage);
    return textIfKnown(this.texts, `voipCall.closedReason.${callClosedReason}`);
  });

  private readonly notes = inject(JournalDrafts);
  protected readonly editing = computed(() => {
    const { callId = '' } = this.call();
    return this.notes.all().has(callId) && !this.notes.isWithCall(callId);
  });
  private readonly wantsToWrite = signal(false);
  protected readonly callback = computed(() => this.call().callbackRequest);
  protected readonly doneAt = computed(() => DateHelper.formatDateTime(this.callback()?.doneAt));
  protected readonly assignee = computed(() => this.nameOf(this.callback()?.assignedToPersonId));
  protected readonly assigneeCard = popupForDialCard(() => ({
    personId: this.callback()?.assignedToPersonId,
  }));
  protected readonly doneBy = computed(() => this.nameOf(this.callback()?.doneByPersonId));

  constructor() {
    // Whoever chose to write a note begins at once; one that is only drawn again takes no keyboard.
    afterRenderEffect(() => {
      const field = this.journal()?.nativeElement.querySelector('textarea');
      if (!field || !this.wantsToWrite()) return;
      this.wantsToWrite.set(false);
      field.focus();
    });
    offerEntrySheet<CallAction>(
      () => ({
        entry: this.timelineEntry(),
        view: TimelineEntryCallComponent,
        options: this.controls(),
        numberToCall: this.shown().callbackNumber,
      }),
      (choice) => {
        if ('action' in choice) void this.act(choice.action);
      },
    );
  }

  private nameOf(personId = 0): string | undefined {
    return personId > 0 ? this.names.get('Contact', personId)?.fullDisplay : undefined;
  }

  protected readonly controls = computed<readonly EntryOption<CallAction>[]>(() => {
    const mayChat = this.rights.hasRight('XmppSend');
    const options = this.actions
      .optionsFor(this.call(), mayChat && !!this.list.jid())
      .filter(({ value }) => value !== 'share' || mayChat);
    const labelOf: Partial<Record<CallAction, string>> = {
      flag: `timeline.controls.${this.list.flagged().has(this.timelineEntry().referenceId) ? 'unflag' : 'flag'}`,
      participants: `timeline.controls.call.${this.short() ? 'unshorten' : 'shorten'}`,
    };
    return options.map((option) => ({ ...option, labelKey: labelOf[option.value] ?? option.labelKey }));
  });

  protected async act(chosen: CallAction): Promise<void> {
    const { referenceId } = this.timelineEntry();
    if (chosen === 'participants') this.shortParticipantsActive.set(!this.short());
    else if (chosen === 'flag') this.list.toggleFlag(referenceId);
    else if (chosen === 'journal') this.writeNote();
    else if (chosen === 'select') this.list.startMultiDelete(this.timelineEntry());
    else if (chosen === 'report') this.reportProblem();
    else if (chosen === 'mail') location.assign(mailOf(this.summary()));
    else if (chosen === 'share') this.openBeside(shareApp, { text: this.summary().body });
    else if (chosen === 'reference') (await messageBoxOf(this.app)).insertText(`${referenceId} `);
    else if (chosen === 'callbackOther')
      this.openBeside(assignCallbackApp, { callbackRequestId: this.callback()?.id ?? 0 });
    else if (chosen === 'delete' && !this.showsSimilar())
      await this.actions.run(chosen, ...callsOf(this.timelineEntry()));
    else await this.actions.run(chosen, this.call());
  }

  private writeNote(): void {
    const { callId = '' } = this.call();
    if (this.notes.focusWithCall(callId)) return;
    this.notes.begin(callId);
    this.wantsToWrite.set(true);
  }

  private reportProblem(): void {
    const display = `${DateHelper.formatDateTime(this.call().startTime)} ${this.shown().callbackNumber ?? ''}`;
    this.openBeside(callErrorReportApp, { voipCallId: this.call().id, voipCallDisplay: display });
  }

  private openBeside<S>(type: AppType<S>, settings: S): void {
    void this.app.openAssociatePopup(this.end().nativeElement, type.name, type, settings);
  }

  private summary(): CallSummary {
    const { texts, names: displays, companyOf } = this;
    return getCallJournalDetails(this.call(), { texts, displays, companyOf });
  }

  protected callBack(): void {
    this.calls.call(this.shown().callbackNumber);
  }

  protected urlOf(kind: 'voiceBoxMessage' | 'callRecording' | 'faxMessage', id: number): string {
    return this.api.getCallFileUrl(kind, id);
  }

  protected markReadVoiceBoxMessage(voiceBoxMessageId: number): void {
    if (this.isForAnother() || !this.call().voiceboxMarkReadAllowed || this.call().voiceBoxMessage?.readFlag)
      return;
    void this.actions.send(CallHistoryActionVoiceBox.of({ voiceBoxMessageId, action: 'MarkRead' }));
  }

  protected deleteRecording(recording: CallRecording): void {
    void this.actions.run('deleteRecordings', HistoryCall.of({ ...this.call(), callRecording: [recording] }));
  }

  protected deleteFax(): void {
    void this.actions.run('deleteFax', this.call());
  }

  protected markReadFaxMessage(faxMessageId: number): void {
    if (this.isForAnother() || !this.call().faxMessageMarkReadAllowed || this.call().faxMessage?.readflag)
      return;
    void this.actions.send(CallHistoryActionFax.of({ faxMessageId, action: 'MarkRead' }));
  }
}
