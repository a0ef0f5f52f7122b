import { computed, Injectable, inject, signal } from '@angular/core';
import { LoginService } from '#api/contract/login';
import type { ChatMessageData } from '#features/chat/contract/chat-message';
import { besideMessage, ChatOutbox } from '#features/chat/contract/outbox';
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
  private readonly outbox = inject(ChatOutbox, { optional: true });
  private readonly actions = inject(CallHistoryActions);
  private readonly user = inject(LoginService).user;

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

  /** Calls disappear for the user alone, and so do all other messages. */
  delete(isForAll: (message: ChatMessageData) => boolean = () => false): Promise<boolean> {
    return this.request.run(() => this.deleteChosen(isForAll));
  }

  private async deleteChosen(isForAll: (message: ChatMessageData) => boolean): Promise<void> {
    const unsent = new Set(this.outbox?.waiting.value?.map(({ id }) => id));
    const deletions = this.messages().map(async ({ content }) => {
      const { stableId = '' } = content;
      if (unsent.has(stableId)) return this.outbox?.discard(stableId);
      const deleted = { text: '', updateFor: content, onlyForMe: !isForAll(content) };
      const deletion = besideMessage(content, this.user.value?.userChatId, deleted);
      if (deletion) await this.outbox?.add(deletion);
    });
    await Promise.all([...deletions, this.actions.deleteCalls(this.calls())]);
    this.cancel();
  }
}
