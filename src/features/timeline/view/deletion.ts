import { computed, Injectable, inject, signal } from '@angular/core';
import { ChatService } from '#features/chat/contract/chat';
import type { ChatMessageData } from '#features/chat/contract/chat-message';
import { ChatOutbox } from '#features/chat/contract/outbox';
import { injectRequest } from '#ui/frame/shared/request';
import { CallTimelineEntry, callsOf } from '../entries/call-entries';
import {
  ChatLinkGroupTimelineEntry,
  ChatLinkTimelineEntry,
  ChatTimelineEntry,
} from '../entries/chat-entries';
import type { TimelineEntry } from '../entries/entry';
import { CallHistoryActions } from '../entry-views/call-entry-actions';

/** What is deleted with an entry: files go with the message that they were sent in. */
function wholeOf(entry: TimelineEntry): ChatTimelineEntry | CallTimelineEntry | undefined {
  if (entry instanceof ChatTimelineEntry) return entry;
  if (entry instanceof CallTimelineEntry) return entry.content.callDeleteAllowed ? entry : undefined;
  const isFile = entry instanceof ChatLinkTimelineEntry || entry instanceof ChatLinkGroupTimelineEntry;
  const message = isFile ? entry.associateMessage : undefined;
  const id = ChatTimelineEntry.referenceIdFromStableId(message?.stableId ?? '');
  return message && new ChatTimelineEntry(id, entry.date, message);
}

export const canDelete = (entry: TimelineEntry): boolean => !!wholeOf(entry);

/** Several entries that the user wants to get rid of together. */
@Injectable()
export class Deletion {
  private readonly chat = inject(ChatService, { optional: true });
  private readonly outbox = inject(ChatOutbox, { optional: true });
  private readonly actions = inject(CallHistoryActions);

  /** Absent while nothing is being chosen. */
  private readonly chosen = signal<ReadonlyMap<string, ChatTimelineEntry | CallTimelineEntry> | undefined>(
    undefined,
  );
  readonly active = computed(() => !!this.chosen());
  private readonly request = injectRequest();
  readonly processing = this.request.running;
  private readonly entries = computed(() => [...(this.chosen()?.values() ?? [])]);
  readonly calls = computed(() =>
    this.entries().flatMap((entry) => (entry instanceof CallTimelineEntry ? callsOf(entry) : [])),
  );
  readonly messages = computed(() => this.entries().filter((entry) => entry instanceof ChatTimelineEntry));

  isChosen(entry: TimelineEntry): boolean {
    return !!this.chosen()?.has(wholeOf(entry)?.referenceId ?? '');
  }

  start(entry: TimelineEntry): void {
    this.chosen.set(new Map());
    this.toggle(entry);
  }

  toggle(entry: TimelineEntry): void {
    const whole = wholeOf(entry);
    if (!whole) return;
    this.chosen.update((known) => {
      const chosen = new Map(known);
      if (!chosen.delete(whole.referenceId)) chosen.set(whole.referenceId, whole);
      return chosen;
    });
  }

  cancel(): void {
    this.chosen.set(undefined);
  }

  /** Calls disappear for the user alone, and so do all other messages. What could not be deleted stays chosen. */
  delete(isForAll: (message: ChatMessageData) => boolean = () => false): Promise<boolean> {
    return this.request.run(() => this.deleteChosen(isForAll));
  }

  private async deleteChosen(isForAll: (message: ChatMessageData) => boolean): Promise<void> {
    const messages = this.messages();
    const unsent = new Set(this.outbox?.waiting.value?.map(({ id }) => id));
    const deletions = messages.map(async ({ content }) =>
      unsent.has(content.stableId ?? '')
        ? this.outbox?.discard(content.stableId!)
        : this.chat?.deleteMessage(content, isForAll(content)),
    );
    await this.actions.deleteCalls(this.calls());
    const outcomes = await Promise.allSettled(deletions);
    const refused = messages.filter((_, index) => outcomes[index]?.status === 'rejected');
    this.chosen.set(refused.length ? new Map(refused.map((entry) => [entry.referenceId, entry])) : undefined);
    const failure = outcomes.find((outcome) => outcome.status === 'rejected');
    if (failure) throw failure.reason;
  }
}
