import { computed, Injectable, inject, type Signal, signal } from '@angular/core';
import { type Call, callHasCallId } from '#features/calls/contract/call-model';
import { getLogger } from '#foundation/contract/logging';
import { injectSetting, type StoredSettingInfo } from '#ui/frame/contract/settings-store';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { Conferences } from '../conference/conferences';

const log = getLogger('JournalDrafts');

export interface JournalTexts {
  readonly details: string;
  /** With the references before it. */
  readonly projectCode: string;
}

/** A note that is open: what has been written and not yet saved, or nothing as long as nobody has typed. */
export interface JournalDraft extends Partial<JournalTexts> {
  /** What was stored when the user began to type, as others may change it meanwhile. */
  readonly before?: JournalTexts;
}

/** By the ids of their calls, the latest first. */
const journalDraftsSetting: StoredSettingInfo<readonly (readonly [string, JournalDraft])[]> = {
  key: 'callScreens.journalDrafts',
  storeLocation: 'Local',
  defaultValue: [],
};

/** A note is kept for a while after its call, and not for ever. */
const mostDrafts = 20;

/** The notes to calls on which the user is at work: whatever shows the call shows its note, until it is saved or dropped. */
@Injectable({ providedIn: 'root' })
export class JournalDrafts {
  private readonly store = injectSetting(journalDraftsSetting);
  private readonly written = dataEventToSignal(this.store);
  /** Nothing is lost with them, so only this window knows them. */
  private readonly begun = signal<readonly string[]>([]);

  /** By the ids of their calls. */
  readonly all: Signal<ReadonlyMap<string, JournalDraft>> = computed(
    () => new Map([...this.begun().map((id) => [id, {}] as const), ...this.written()]),
  );

  /** Those that stand open with their calls, and how each gets the keyboard: the history leaves them there. */
  private readonly withCalls = signal<ReadonlyMap<string, () => void>>(new Map());

  private readonly conferences = inject(Conferences);

  /** Whose note is open: in a conference, that of any of its calls. */
  callOf(call: Call): Call | undefined {
    const isNoted = (one: Call) => [...this.all().keys()].some((id) => callHasCallId(one, id));
    const together = call.status === 'Open' ? this.conferences.togetherWith(call) : [call];
    return together.find((one) => (one === call || one.status === 'Open') && isNoted(one));
  }

  /** Under which it is open. */
  idOf(call: Call): string | undefined {
    const noted = this.callOf(call);
    return noted && [...this.all().keys()].find((id) => callHasCallId(noted, id));
  }

  isWithCall(callId: string): boolean {
    return this.withCalls().has(callId);
  }

  /** Until the result is called. */
  showWithCall(callId: string, focus: () => void): () => void {
    this.withCalls.update((open) => new Map(open).set(callId, focus));
    return () => this.withCalls.update((open) => new Map([...open].filter(([, each]) => each !== focus)));
  }

  /** Answers false when the note isn't open with its call. */
  focusWithCall(callId: string): boolean {
    const focus = this.withCalls().get(callId);
    focus?.();
    return !!focus;
  }

  /** Opens the note of a call. */
  begin(callId: string): void {
    this.begun.update((ids) => [...ids.filter((id) => id !== callId), callId]);
  }

  keep(callId: string, draft: JournalDraft): void {
    this.change((drafts) => [[callId, draft] as const, ...without(drafts, callId)].slice(0, mostDrafts));
  }

  /** It is saved, or nobody wants it. */
  drop(callId: string): void {
    this.begun.update((ids) => ids.filter((id) => id !== callId));
    if (this.all().has(callId)) this.change((drafts) => without(drafts, callId));
  }

  /** Nobody has typed, so nothing is lost. */
  dropEmpty(call: Call): void {
    const id = this.idOf(call);
    if (id && this.all().get(id)?.details === undefined) this.drop(id);
  }

  private change(change: (drafts: Drafts) => Drafts): void {
    log.reason('Keeping a draft', this.store.update(change))();
  }
}

type Drafts = typeof journalDraftsSetting.defaultValue;

const without = (drafts: Drafts, callId: string) => drafts.filter(([id]) => id !== callId);
