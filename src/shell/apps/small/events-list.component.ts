import { Component, inject } from '@angular/core';
import { AppRef } from '#ui/frame/contract/layout';
import type { PopupSettings } from '#ui/frame/contract/popup';
import { PopupAnchorDirective } from '#ui/frame/shared/popup-anchor';
import { TranslatePipe } from '#ui/widgets/translate';
import { eventDetailsPopup } from '../apps';

export interface EventsListSettings {
  /** The names of the events. */
  readonly events: readonly string[];
}

/** Events have names only so far: no server tells their dates and counts, which are examples. */
@Component({
  selector: 'events-list',
  imports: [PopupAnchorDirective, TranslatePipe],
  template: `
    @for (name of app.appSettings().events; track $index) {
      <div class="row">
        <i class="icon muted icon-calendar" aria-hidden="true"></i>
        <button class="row-main" type="button" [clickPopup]="createEventDetails($index)">
          <small>{{ dateOf($index) }}</small>
          <span class="row-name">{{ name }}</span>
        </button>
        <span class="row-end"><span class="count tone-neutral">5</span></span>
      </div>
    } @empty {
      <p class="empty muted">{{ 'app.events.none' | translate }}</p>
    }
  `,
})
export class EventsListComponent {
  protected readonly app: AppRef<EventsListSettings> = inject(AppRef);

  constructor() {
    this.app.setTitle('app.events', undefined, 'icon-calendar');
  }

  protected dateOf(position: number): string {
    return `${position + 1}.01.2019, 12:00`;
  }

  protected createEventDetails(position: number): PopupSettings {
    const name = this.app.appSettings().events[position] ?? '';
    return { info: () => ({ type: eventDetailsPopup, settings: { name, date: this.dateOf(position) } }) };
  }
}
