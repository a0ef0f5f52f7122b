import { Component, computed, input } from '@angular/core';
import type { ChatRoomMessageTimelineEntry } from '../../timeline/contract/entries';
import { TranslatePipe } from '../../widgets/translate';

/** Who came to a room or left it, and what it is about now. */
@Component({
  selector: 'timeline-entry-chat-room-message',
  imports: [TranslatePipe],
  template: `<p class="muted">{{ key() | translate: name() : more() }}</p>`,
})
export class ChatRoomMessageEntryComponent {
  readonly timelineEntry = input.required<ChatRoomMessageTimelineEntry>();

  protected readonly key = computed(() => `chat.room.${this.timelineEntry().content.chatRoomMessageType}`);
  protected readonly name = computed(() => this.timelineEntry().content.displayName ?? '');
  protected readonly more = computed(() => {
    const { subject, removedByDisplayName, reasonMsg } = this.timelineEntry().content;
    return subject ?? removedByDisplayName ?? reasonMsg ?? '';
  });
}
