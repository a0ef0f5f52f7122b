import { booleanAttribute, Component, computed, inject, input } from '@angular/core';
import { CallControlService } from '#features/calls/contract/calls';
import type { ChatRoomPresence } from '#features/chat/contract/rooms';
import { JidHelper } from '#foundation/contract/jids';
import { AccessCheckerService } from '#ui/frame/contract/access-checker';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { PopupAnchorDirective } from '#ui/frame/shared/popup-anchor';
import { CountPipe } from '#ui/widgets/count';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { popupForDialCard } from '../contract/dial-card';

/** Under which everybody in the room can be called together, if that is possible there. */
export const conferenceNumberOf = ({ jid, chatRoomInfo }: ChatRoomPresence): string | undefined =>
  chatRoomInfo.voiceConference ? JidHelper.getRoomConferenceNumber(jid) : undefined;

/** What kind of room it is, whether people talk there by telephone, and how many are there. */
@Component({
  selector: 'room-status',
  imports: [CountPipe, PopupAnchorDirective, TooltipDirective, TranslatePipe],
  host: { class: 'line' },
  template: `
    @if (kind(); as kind) {
      <i
        [class]="'icon muted icon-' + (kind === 'temporary' ? 'clock' : 'globe')"
        role="img"
        [attr.aria-label]="'presence-status-indicator.room.' + kind | translate"
        [title]="'presence-status-indicator.room.' + kind | translate"
      ></i>
    } @else if (hasConferences && number()) {
      <button
        type="button"
        class="btn btn-icon btn-quiet btn-s"
        [class.tone-success]="talking()"
        [text-tooltip]="'presence-status-indicator.roomConference.' + (talking() ? 'active' : 'inactive') | translate"
        [clickPopup]="card"
      >
        <i class="icon icon-phone" aria-hidden="true"></i>
      </button>
    }
    @if (online(); as count) {
      @let words = 'presence-status-indicator.room.online' | translate: count;
      @if (inWords()) {
        <small class="muted">{{ words }}</small>
      } @else {
        <span class="count tone-neutral" [title]="words">{{ count | count }}</span>
      }
    }
  `,
})
export class RoomStatusComponent {
  readonly room = input.required<ChatRoomPresence>();
  /** Where there is room for them. */
  readonly inWords = input(false, { transform: booleanAttribute });

  protected readonly hasConferences = inject(AccessCheckerService).isEnabled('RoomConference');
  private readonly calls = this.hasConferences
    ? dataEventToSignal(inject(CallControlService).anyCalls)
    : () => undefined;

  protected readonly kind = computed(() => {
    const { temporary, remote } = this.room().chatRoomInfo;
    return temporary ? 'temporary' : remote ? 'remote' : undefined;
  });
  protected readonly number = computed(() => conferenceNumberOf(this.room()));
  protected readonly card = popupForDialCard(() => ({ phoneNumber: this.number() }));
  protected readonly talking = computed(() => {
    const number = this.number();
    return !!number && !!this.calls()?.calls.some(({ callee }) => callee?.externalNumber === number);
  });
  protected readonly online = computed(() => {
    const { joined, onlineUsersCount, chatRoomInfo } = this.room();
    return joined && chatRoomInfo.participantListAccess ? onlineUsersCount : 0;
  });
}
