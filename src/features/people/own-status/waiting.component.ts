/*
 * Shows the number of waiting items on a button and decides on a click where to lead. Both counts
 * come from data events as signals: the total feeds the badge and the tooltip, and together with
 * the room count it settles whether the click opens the user's own timeline or a room.
 */
import { Component, computed, inject } from '@angular/core';
import { OpenActiveCallsService } from '#features/calls/contract/open-active-calls';
import { ChatService } from '#features/chat/contract/chat';
import { RoomService } from '#features/chat/contract/rooms';
import { VoipMissedAndUnreadService } from '#features/timeline/contract/missed';
import { TimelineOpenService } from '#features/timeline/contract/open';
import { EmbeddedInfo } from '#foundation/contract/client';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { CountPipe } from '#ui/widgets/count';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';

/** How much waits for the user; a click leads there: first to what was meant for them alone, then to the rooms. */
@Component({
  selector: 'waiting-for-me',
  imports: [CountPipe, TooltipDirective, TranslatePipe],
  template: `
    <button class="btn btn-quiet" type="button" [text-tooltip]="label() | translate: all()" (click)="open()">
      <ng-content />
      @if (all(); as count) { <span class="count" aria-hidden="true">{{ count | count }}</span> }
    </button>
  `,
  styles: `
    .btn { position: relative; height: auto; padding: var(--space-1); border-radius: var(--radius-full); }
    .count { position: absolute; inset: -0.125rem -0.25rem auto auto; }
  `,
})
export class WaitingForMeComponent {
  private readonly rooms = inject(RoomService);
  private readonly timelines = inject(TimelineOpenService, { optional: true });
  private readonly activeCalls = inject(OpenActiveCallsService, { optional: true });
  private readonly inRooms = dataEventToSignal(inject(ChatService).onGlobalChatRoomUnreadMessageCount);
  protected readonly all = dataEventToSignal(inject(VoipMissedAndUnreadService).onAllWaiting);
  protected readonly label = computed(() => (this.all() ? 'people.ownStatus.waiting' : 'people.history'));

  protected open(): void {
    // Embedded, the click ends here: it opens the active calls, or does nothing if that optional
    // service is not provided.
    if (EmbeddedInfo.embedded) {
      this.activeCalls?.openActiveCalls('AvatarClick');
      return;
    }
    const rooms = [...(this.rooms.roomPresences.value?.values() ?? [])];
    // The total above the room count means something outside the rooms waits. With 5 in all and 3
    // in rooms, the own timeline opens; with 3 and 3, the first room with notifications. Counts
    // that have not arrived yet count as 0.
    const isForMe = (this.all() ?? 0) > (this.inRooms() ?? 0);
    const room = isForMe ? undefined : rooms.find(({ numberOfNotifications }) => numberOfNotifications > 0);
    // Without such a room the own timeline opens after all.
    void (room ? this.timelines?.openForRoom(room.jid) : this.timelines?.openMyTimeline());
  }
}
