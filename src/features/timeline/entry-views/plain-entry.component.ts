import { Component, computed, inject, input } from '@angular/core';
import { LoginService } from '#api/contract/login';
import { linkAddress } from '#features/chat/shared/message-parts';
import { ClipboardButtonComponent } from '#ui/forms/shared/clipboard-button.component';
import { TranslatePipe } from '#ui/widgets/translate';
import { DocumentTimelineEntry } from '../entries/chat-entries';
import type { TimelineEntry } from '../entries/entry';

/** A text that stands for itself, or a document that the server keeps. */
@Component({
  selector: 'timeline-entry-plain',
  imports: [ClipboardButtonComponent, TranslatePipe],
  template: `
    @if (code(); as code) {
      <div class="code"><pre>{{ code }}</pre><clipboard-button [text]="code" /></div>
    } @else if (address(); as address) {
      <a class="link" href="{{ address }}" target="_blank" rel="noopener noreferrer">
        <i class="icon icon-file" aria-hidden="true"></i> {{ document()?.title || ('timeline.document' | translate) }}
      </a>
    } @else {
      <p class="msg">{{ timelineEntry().content }}</p>
    }
  `,
  styles: `
    .code { display: flex; align-items: start; }
    pre { flex: 1; margin: 0; overflow-x: auto; }
  `,
})
export class PlainEntryComponent {
  readonly timelineEntry = input.required<TimelineEntry>();

  private readonly login = inject(LoginService);
  protected readonly document = computed(() => {
    const entry = this.timelineEntry();
    return entry instanceof DocumentTimelineEntry ? entry : undefined;
  });
  protected readonly code = computed(() =>
    this.document()?.documentType === 'Code' ? this.document()?.content : undefined,
  );
  protected readonly address = computed(() =>
    linkAddress({ url: this.document()?.url, trustedUrl: false }, this.login.baseUrl),
  );
}
