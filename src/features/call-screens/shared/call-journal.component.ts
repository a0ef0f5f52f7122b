import { Component, computed, effect, inject, input, output, signal, untracked } from '@angular/core';
import { CallJournal } from '#api/messages/active-calls';
import { HistoryCall } from '#api/messages/call-history';
import type { Call } from '#features/calls/contract/call-model';
import { VoipSettingsInfoService } from '#features/settings/contract/voip-settings';
import { VoipSettingsUpdateService } from '#features/settings/contract/voip-settings-update';
import { RightsService } from '#ui/frame/contract/rights';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { TranslatePipe } from '#ui/widgets/translate';
import { CallJournalService } from '../journal/journal-service';
import { type CallJournalReference, joinProjectCode, splitProjectCode } from '../journal/references';
import { ShareCallComponent } from '../journal/share-call.component';
import { CallControlMenu } from './call-control-menu';
import { partyName } from './call-state';

/** Writes the notes of a call, during the call or afterwards. */
@Component({
  selector: 'call-journal',
  imports: [ShareCallComponent, TranslatePipe],
  host: { class: 'stack', '(click)': '$event.stopPropagation()' },
  templateUrl: './call-journal.component.html',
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

  protected readonly savingCallJournal = signal(false);
  protected readonly callJournalDetails = signal('');
  protected readonly callJournalProjectCode = signal('');
  protected readonly chain = signal<readonly CallJournalReference[]>([]);
  private readonly references = signal<readonly CallJournalReference[]>([]);
  /** For each level what can be chosen there. */
  protected readonly levels = computed(() =>
    [this.references(), ...this.chain().map(({ references }) => references)].filter(({ length }) => length),
  );
  /** The notes as a template gave them: what somebody has written is never replaced unasked. */
  private given = '';
  protected readonly pendingTemplate = signal<string | undefined>(undefined);

  private readonly journals = inject(CallJournalService);
  private readonly actions = inject(CallControlMenu);
  private readonly updates = inject(VoipSettingsUpdateService);
  private readonly busy = dataEventToSignal(inject(VoipSettingsInfoService).busyReworking);
  protected readonly mayStop = inject(RightsService).hasRight('StopBusyReworking');
  protected readonly reworks = computed(() => !!this.busy()?.busyReworking);

  protected readonly pastAsWritten = computed(() => {
    const past = this.historyCall();
    return past && HistoryCall.of({ ...past, callJournal: CallJournal.of(this.written()) });
  });
  private readonly callId = computed(() => this.activeCall()?.callId ?? this.historyCall()?.callId ?? '');

  constructor() {
    effect(() => {
      const callId = this.callId();
      if (callId) untracked(() => void this.begin(callId));
    });
  }

  protected selectCallJournalReference(level: number, value: string): void {
    const found = this.levels()[level]?.find((reference) => reference.value === value);
    this.chain.update((chain) => [...chain.slice(0, level), ...(found ? [found] : [])]);
    this.keep();
    const last = this.chain().at(-1);
    if (last && !last.selectable) return;
    // Without a choice nothing is left of its template; a choice without a template leaves the notes alone.
    const changesNotes = !last || !!last.template;
    if (changesNotes && this.callJournalDetails().trim() === this.given.trim())
      this.applyTemplate(last?.template ?? '');
    else this.pendingTemplate.set(last?.template || undefined);
  }

  protected applyTemplate(template: string): void {
    this.given = template;
    this.pendingTemplate.set(undefined);
    this.write(template);
  }

  protected write(details: string): void {
    this.callJournalDetails.set(details);
    this.keep();
  }

  protected writeCode(code: string): void {
    this.callJournalProjectCode.set(code);
    this.keep();
  }

  /** The Enter key saves; with Shift, it begins a new line. */
  protected press(event: KeyboardEvent): void {
    if (event.key !== 'Enter' || event.shiftKey || event.isComposing) return;
    event.preventDefault();
    void this.saveCallJournal();
  }

  protected async saveCallJournal(stopsReworking = false): Promise<void> {
    if (this.savingCallJournal()) return;
    this.savingCallJournal.set(true);
    const callId = this.callId();
    const saved = await this.actions.run(async () => {
      const { myEndpointId: endPointId, domain } = this.activeCall()?.calls[0] ?? {};
      const ids = { opvxCallId: callId, voipCallId: this.historyCall()?.id, endPointId, domain };
      await this.journals.save(ids, this.written());
      if (stopsReworking) await this.updates.updateReworking(0, 'Stop');
    }, 'callJournal.save.failed');
    this.savingCallJournal.set(false);
    if (saved) this.leave();
  }

  protected leave(): void {
    this.journals.keepDraft(this.callId(), undefined);
    this.done.emit();
  }

  private async begin(callId: string): Promise<void> {
    const stored = this.activeCall()?.calls[0]?.callJournal ?? this.historyCall()?.callJournal;
    const { details = '', projectCode = '' } = this.journals.draftOf(callId) ?? stored ?? {};
    this.callJournalDetails.set(details);
    this.callJournalProjectCode.set(projectCode);
    const references = await this.journals.references();
    if (callId !== this.callId()) return;
    this.references.set(references);
    const { chain, code } = splitProjectCode(projectCode, references);
    this.given = chain.at(-1)?.template ?? '';
    // The user may have begun to type meanwhile.
    if (this.callJournalProjectCode() !== projectCode) return;
    this.chain.set(chain);
    this.callJournalProjectCode.set(code);
  }

  private written() {
    return {
      details: this.callJournalDetails(),
      projectCode: joinProjectCode({ chain: this.chain(), code: this.callJournalProjectCode() }),
    };
  }

  private keep(): void {
    this.journals.keepDraft(this.callId(), this.written());
  }
}
