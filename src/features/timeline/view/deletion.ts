import { computed, Injectable, inject, signal } from '@angular/core';
import { ChatService } from '#features/chat/contract/chat';
import type { ChatMessageData } from '#features/chat/contract/chat-message';
import { NotificationService } from '#ui/frame/contract/notifications';
import { CallTimelineEntry } from '../entries/call-entries';
import { ChatTimelineEntry } from '../entries/chat-entries';
import type { TimelineEntry } from '../entries/entry';
import { CallHistoryActions } from '../entry-views/call-entry-actions';

export const canDelete = (entry: TimelineEntry): boolean =>
  entry instanceof ChatTimelineEntry ||
  (entry instanceof CallTimelineEntry && entry.content.callDeleteAllowed);

/** Several entries that the user wants to get rid of together. */
@Injectable()
export class Deletion {
  private readonly chat = inject(ChatService, { optional: true });
  private readonly actions = inject(CallHistoryActions);
  private readonly notifications = inject(NotificationService);

  /** Absent while nothing is being chosen. */
  private readonly chosen = signal<ReadonlyMap<string, TimelineEntry> | undefined>(undefined);
  readonly active = computed(() => !!this.chosen());
  readonly processing = signal(false);
  private readonly entries = computed(() => [...(this.chosen()?.values() ?? [])]);
  readonly calls = computed(() => this.entries().filter((entry) => entry instanceof CallTimelineEntry));
  readonly messages = computed(() => this.entries().filter((entry) => entry instanceof ChatTimelineEntry));

  isChosen(entry: TimelineEntry): boolean {
    return !!this.chosen()?.has(entry.referenceId);
  }

  start(entry: TimelineEntry): void {
    this.chosen.set(new Map([[entry.referenceId, entry]]));
  }

  toggle(entry: TimelineEntry): void {
    if (!canDelete(entry)) return;
    this.chosen.update((known) => {
      const chosen = new Map(known);
      if (!chosen.delete(entry.referenceId)) chosen.set(entry.referenceId, entry);
      return chosen;
    });
  }

  cancel(): void {
    this.chosen.set(undefined);
  }

  /** Calls disappear for the user alone, and so do all other messages. What could not be deleted stays chosen. */
  async delete(isForAll: (message: ChatMessageData) => boolean = () => false): Promise<void> {
    this.processing.set(true);
    const calls = this.actions.deleteCalls(this.calls().map(({ content }) => content));
    const messages = this.messages().map(({ content }) =>
      this.chat?.deleteMessage(content, isForAll(content)),
    );
    try {
      await Promise.all([calls, ...messages]);
      this.cancel();
    } catch (error) {
      this.notifications.publishError(error);
    } finally {
      this.processing.set(false);
    }
  }
}
