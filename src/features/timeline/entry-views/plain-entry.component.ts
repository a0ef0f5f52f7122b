import { Component, input } from '@angular/core';
import { DocumentTimelineEntry } from '../entries/chat-entries';
import type { TimelineEntry } from '../entries/entry';

/** A text that stands for itself. */
@Component({
  selector: 'timeline-entry-plain',
  template: `
    @if (isCode()) { <pre>{{ timelineEntry().content }}</pre> } @else { <p class="msg">{{ timelineEntry().content }}</p> }
  `,
  styles: 'pre { margin: 0; overflow-x: auto; }',
})
export class PlainEntryComponent {
  readonly timelineEntry = input.required<TimelineEntry>();

  protected isCode(): boolean {
    const entry = this.timelineEntry();
    return entry instanceof DocumentTimelineEntry && entry.documentType === 'Code';
  }
}
