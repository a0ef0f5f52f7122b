import { Component, input } from '@angular/core';
import type { ChatTimelineEntry } from '../entries/chat-entries';

@Component({
  selector: 'timeline-entry-text',
  template: '<p class="msg">{{ timelineEntry().content.text }}</p>',
})
export class TextEntryComponent {
  readonly timelineEntry = input.required<ChatTimelineEntry>();
}
