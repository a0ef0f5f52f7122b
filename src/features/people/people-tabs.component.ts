/*
 * Offers two tabs that switch the app in the same area between people and rooms, with a badge for
 * unread messages on each. The host tells through the input which tab is current; a click only
 * asks the layout to open the other app and leaves the mark alone.
 */
import { Component, computed, inject, input } from '@angular/core';
import { ChatService } from '#features/chat/contract/chat';
import { AppRef, LayoutManager } from '#ui/frame/contract/layout';
import { RightsService } from '#ui/frame/contract/rights';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { CountPipe } from '#ui/widgets/count';
import { TranslatePipe } from '#ui/widgets/translate';
import { presenceApp, roomsApp } from './contract/apps';

/** Between people and rooms, where they do not stand below each other. */
@Component({
  selector: 'people-tabs',
  imports: [CountPipe, TranslatePipe],
  host: { role: 'navigation' },
  template: `
    @if (isAlone() && hasRooms) {
      <div class="tabs">
        <button class="tab" type="button" [attr.aria-current]="current() === 'people' ? 'page' : null" (click)="openPeople()">
          {{ 'generic.contacts' | translate }}
          @if (direct(); as count) { <span class="count">{{ count | count }}</span> }
        </button>
        <button class="tab" type="button" [attr.aria-current]="current() === 'rooms' ? 'page' : null" (click)="openRooms()">
          {{ 'app.rooms' | translate }}
          @if (inRooms(); as count) { <span class="count">{{ count | count }}</span> }
        </button>
      </div>
    }
  `,
  styles: '.tabs { margin-inline: var(--space-2); }',
})
export class PeopleTabsComponent {
  readonly current = input.required<'people' | 'rooms'>();

  private readonly app = inject(AppRef);
  private readonly layout = inject(LayoutManager);
  private readonly chat = inject(ChatService);
  /**
   * Taken once when the component is created, so tabs already on screen do not react to a right
   * granted or withdrawn later.
   */
  protected readonly hasRooms = inject(RightsService).hasRight('ReadOwnChatRooms');
  /**
   * Recomputed when the layout shrinks or grows and when the app moves to another area.
   */
  protected readonly isAlone = computed(() => this.layout.smallLayout() || this.app.area() === 'Center');
  /**
   * A count of 0 or none yet is falsy, so the template draws no badge for it.
   */
  protected readonly direct = dataEventToSignal(this.chat.onGlobalDirectUnreadMessageCount);
  protected readonly inRooms = dataEventToSignal(this.chat.onGlobalChatRoomUnreadMessageCount);

  protected openPeople(): void {
    // Opens in the area where this app was created.
    void this.layout.openApp(this.app.createdInArea, 'app.presence', presenceApp);
  }

  protected openRooms(): void {
    void this.layout.openApp(this.app.createdInArea, 'app.rooms', roomsApp);
  }
}
