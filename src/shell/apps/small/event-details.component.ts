import { Component, inject } from '@angular/core';
import { AppRef } from '#ui/frame/contract/layout';

export interface EventDetails {
  readonly name: string;
  readonly date: string;
}

@Component({
  selector: 'event-details',
  host: { class: 'stack' },
  template: `
    <strong>{{ app.appSettings().name }}</strong>
    <span class="muted num">{{ app.appSettings().date }}</span>
  `,
  styles: ':host { padding: var(--space-3) var(--space-4); }',
})
export class EventDetailsComponent {
  protected readonly app: AppRef<EventDetails> = inject(AppRef);
}
