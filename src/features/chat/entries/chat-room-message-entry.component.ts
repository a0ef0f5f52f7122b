import { Component, computed, input } from '@angular/core';
import type { ChatRoomMessageTimelineEntry } from '#features/timeline/contract/entries';
import { TranslatePipe } from '#ui/widgets/translate';
import { roomEventText } from './room-event-text';

/** Who came to a room or left it, and what it is about now. */
@Component({
  selector: 'timeline-entry-chat-room-message',
  imports: [TranslatePipe],
  host: { class: 'muted' },
  template: `
    <p>{{ text().key | translate: text().args[0] : text().args[1] }}</p>
    @if (timelineEntry().content.reasonMsg; as reason) { <p class="quote">{{ reason }}</p> }
  `,
  // Where messages have their text.
  styles: `
    :host {
      display: block;
      padding: var(--space-1) 0 var(--space-1) calc(2.5rem + var(--space-3));
    }
  `,
})
export class TimelineEntryChatRoomComponent {
  readonly timelineEntry = input.required<ChatRoomMessageTimelineEntry>();

  protected readonly text = computed(() => roomEventText(this.timelineEntry().content));
}
