import {
  Component,
  computed,
  ElementRef,
  effect,
  inject,
  input,
  linkedSignal,
  output,
  resource,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { CallJournal } from '#api/messages/active-calls';
import { HistoryCall } from '#api/messages/call-history';
import type { Call } from '#features/calls/contract/call-model';
import { VoipSettingsInfoService } from '#features/settings/contract/voip-settings';
import { VoipSettingsUpdateService } from '#features/settings/contract/voip-settings-update';
import { EqualityHelper } from '#foundation/contract/equality';
import { TranslateService } from '#foundation/contract/texts';
import { discardQuestion } from '#ui/forms/shared/discard-question';
import { RightsService } from '#ui/frame/contract/rights';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { injectRequest } from '#ui/frame/shared/request';
import { DialogService } from '#ui/widgets/dialog';
import { TranslatePipe } from '#ui/widgets/translate';
import { partyName } from '../shared/call-state';
import { JournalDrafts, type JournalTexts } from './journal-drafts';
import { CallJournalService } from './journal-service';
import { type CallJournalReference, joinProjectCode, type ProjectCode, splitProjectCode } from './references';
import { ShareCallComponent } from './share-call.component';

const { equals } = EqualityHelper;
const nothing: JournalTexts = { details: '', projectCode: '' };

/** Writes the notes of a call, during the call or afterwards. */
@Component({
  selector: 'call-journal',
  imports: [ShareCallComponent, TranslatePipe],
  host: { class: 'stack', '(click)': '$event.stopPropagation()' },
  templateUrl: './call-journal.component.html',
  styles:
    '.banner { flex-wrap: wrap; } .banner > .grow { flex-basis: 12rem; } .btn { max-width: 100%; white-space: normal; }',
})
export class CallJournalComponent {
  /** One of the two. */
  readonly activeCall = input<Call>();
  readonly historyCall = input<HistoryCall>();
  readonly done = output();
  /** Whoever is still writing after the call may have another one by then. */
  protected readonly parties = computed(() => {
    const { caller, callee } = this.activeCall() ?? {};
    return [caller, callee].map(partyName).filter(Boolean).join(' → ');
  });

  private readonly notes = viewChild.required<ElementRef<HTMLElement>>('notes');
  private readonly drafts = inject(JournalDrafts);
  private readonly callId = computed(() => {
    const call = this.activeCall();
    return (call ? (this.drafts.idOf(call) ?? call.callId) : this.historyCall()?.callId) ?? '';
  });
  /** What the server has told of the call, also when the call goes on without the user. */
  private readonly record = linkedSignal<Call | undefined, Call['calls'][0] | undefined>({
    source: this.activeCall,
    computation: (call, last) =>
      call?.calls[0] ?? (last?.source?.callId === call?.callId ? last?.value : undefined),
  });
  private readonly stored = computed<JournalTexts>(
    () => {
      const journal = this.record()?.callJournal ?? this.historyCall()?.callJournal;
      return { details: journal?.details ?? '', projectCode: journal?.projectCode ?? '' };
    },
    { equal: equals },
  );
  private readonly draft = computed(() => this.drafts.all().get(this.callId()), { equal: equals });
  /** What is stored, until somebody types. */
  private readonly written = linkedSignal<JournalTexts>(() => {
    const { details, projectCode = '' } = this.draft() ?? {};
    return details === undefined ? this.stored() : { details, projectCode };
  });
  protected readonly callJournalDetails = computed(() => this.written().details);
  /** What somebody else has stored since the user began to type, and nobody is to replace unseen. */
  protected readonly other = computed(() => {
    const { details, before } = this.draft() ?? {};
    const known = [nothing, before, this.written(), ...this.sent()];
    const isNews = details !== undefined && !known.some((texts) => equals(texts, this.stored()));
    return isNews ? this.stored() : undefined;
  });
  /** The user's own words, which come back from the server. */
  private readonly sent = signal<readonly JournalTexts[]>([]);

  private readonly references = resource({
    loader: () => this.journals.references(),
    defaultValue: [],
  }).value;
  protected readonly code = linkedSignal<CodeSource, ProjectCode>({
    source: () => ({ projectCode: this.written().projectCode, references: this.references() }),
    // Typing doesn't turn a word into a choice.
    computation: ({ projectCode, references }, last) =>
      last?.source.references === references && joinProjectCode(last.value) === projectCode
        ? last.value
        : splitProjectCode(projectCode, references),
  });
  /** For each level what can be chosen there. */
  protected readonly levels = computed(() =>
    [this.references(), ...this.code().chain.map(({ references }) => references)].filter(
      ({ length }) => length,
    ),
  );
  /** The notes as a template gave them: what somebody has written is never replaced unasked. */
  private readonly given = linkedSignal<unknown, string>({
    source: () => [this.callId(), this.references()],
    computation: () => untracked(this.code).chain.at(-1)?.template ?? '',
  });
  protected readonly pendingTemplate = signal<string | undefined>(undefined);
  protected readonly request = injectRequest();

  private readonly dialogs = inject(DialogService);
  private readonly texts = inject(TranslateService);
  private readonly journals = inject(CallJournalService);
  private readonly updates = inject(VoipSettingsUpdateService);
  private readonly busy = dataEventToSignal(inject(VoipSettingsInfoService).busyReworking);
  protected readonly mayStop = inject(RightsService).hasRight('StopBusyReworking');
  protected readonly reworks = computed(() => !!this.busy()?.busyReworking);

  protected readonly pastAsWritten = computed(() => {
    const past = this.historyCall();
    return past && HistoryCall.of({ ...past, callJournal: CallJournal.of(this.written()) });
  });

  constructor() {
    const focus = () => this.notes().nativeElement.focus();
    effect((onCleanup) => {
      if (this.activeCall()) onCleanup(this.drafts.showWithCall(this.callId(), focus));
    });
  }

  protected selectCallJournalReference(level: number, value: string): void {
    const given = this.given();
    const found = this.levels()[level]?.find((reference) => reference.value === value);
    this.writeCode({ chain: [...this.code().chain.slice(0, level), ...(found ? [found] : [])] });
    const last = this.code().chain.at(-1);
    if (last && !last.selectable) return;
    // Without a choice nothing is left of its template; a choice without a template leaves the notes alone.
    const changesNotes = !last || !!last.template;
    if (changesNotes && this.callJournalDetails().trim() === given.trim())
      this.applyTemplate(last?.template ?? '');
    else this.pendingTemplate.set(last?.template || undefined);
  }

  protected applyTemplate(template: string): void {
    this.given.set(template);
    this.pendingTemplate.set(undefined);
    this.write({ details: template });
  }

  protected writeCode(change: Partial<ProjectCode>): void {
    this.code.update((code) => ({ ...code, ...change }));
    this.write({ projectCode: joinProjectCode(this.code()) });
  }

  protected write(change: Partial<JournalTexts>): void {
    const draft = this.draft();
    this.written.update((texts) => ({ ...texts, ...change }));
    this.drafts.keep(this.callId(), {
      ...this.written(),
      before: draft?.details === undefined ? this.stored() : draft.before,
    });
  }

  /** Both have something to say. */
  protected addTo(other: JournalTexts): void {
    const { details, projectCode } = this.written();
    this.drafts.keep(this.callId(), {
      details: [other.details, details].filter(Boolean).join('\n'),
      projectCode: projectCode || other.projectCode,
      before: other,
    });
  }

  /** The Enter key saves; with Shift, it begins a new line. */
  protected press(event: KeyboardEvent): void {
    if (event.key !== 'Enter' || event.shiftKey || event.isComposing) return;
    event.preventDefault();
    if (!this.other()) void this.saveCallJournal();
  }

  protected async saveCallJournal(stopsReworking = false): Promise<void> {
    const [callId, texts] = [this.callId(), this.written()];
    const saved = await this.request.run(async () => {
      this.sent.update((sent) => [...sent, texts]);
      const { myEndpointId: endPointId, domain } = this.record() ?? {};
      const ids = { opvxCallId: callId, voipCallId: this.historyCall()?.id, endPointId, domain };
      await this.journals.save(ids, texts);
      if (stopsReworking) await this.updates.updateReworking(0, 'Stop');
    }, 'callJournal.save.failed');
    // What was written meanwhile is yet to be saved.
    if (saved && equals(this.written(), texts)) this.leave();
  }

  protected async cancel(): Promise<void> {
    const isWritten = this.draft()?.details !== undefined && !equals(this.written(), this.stored());
    if (!isWritten || (await this.dialogs.ask(discardQuestion(this.texts)))) this.leave();
  }

  private leave(): void {
    this.drafts.drop(this.callId());
    this.done.emit();
  }
}

interface CodeSource {
  readonly projectCode: string;
  readonly references: readonly CallJournalReference[];
}
