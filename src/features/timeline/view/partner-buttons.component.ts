import { Component, computed, effect, inject } from '@angular/core';
import { CallInitiationHelper } from '#features/calls/contract/call-initiation';
import { RoomService } from '#features/chat/contract/rooms';
import { popupForJid, roomFormApp } from '#features/people/contract/apps';
import { PresenceService } from '#features/people/contract/presence';
import { VcardService } from '#features/people/contract/vcards';
import { dialoutNumberOf } from '#features/people/shared/dialout-number';
import { OpenPersonService } from '#features/people/shared/open-person';
import type { PopupSettings } from '#ui/frame/contract/popup';
import { latestOf } from '#ui/frame/contract/signals';
import { PopupAnchorDirective } from '#ui/frame/shared/popup-anchor';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { TimelineModel } from './timeline-model';

/** Calls whom a conversation is with, or tells about its room. */
@Component({
  selector: 'partner-buttons',
  imports: [PopupAnchorDirective, TooltipDirective, TranslatePipe],
  host: { style: 'display: contents' },
  template: `
    @if (number(); as number) {
      <button
        class="btn btn-icon btn-quiet"
        type="button"
        [text-tooltip]="'people.call' | translate: (person()?.displayName || number)"
        (click)="calls.call(number)"
      >
        <i class="icon icon-phone" aria-hidden="true"></i>
      </button>
    } @else if (room()) {
      <button
        class="btn btn-icon btn-quiet"
        type="button"
        [text-tooltip]="'app.room.popup' | translate"
        [clickPopup]="roomPopup"
      >
        <i class="icon icon-info" aria-hidden="true"></i>
      </button>
      <button
        class="btn btn-icon btn-quiet"
        type="button"
        [text-tooltip]="'app.room.details' | translate"
        [clickPopup]="roomDetails"
      >
        <i class="icon icon-settings" aria-hidden="true"></i>
      </button>
    }
  `,
})
export class PartnerButtonsComponent {
  protected readonly model = inject(TimelineModel);
  protected readonly calls = inject(CallInitiationHelper);
  private readonly opening = inject(OpenPersonService);
  private readonly people = inject(PresenceService, { optional: true });

  private readonly rooms = inject(RoomService, { optional: true });

  private readonly jid = computed(() => this.model.filter().jid);
  private readonly personId = computed(() => this.model.filter().personId);
  protected readonly person = latestOf(() =>
    this.model.type() === 'OneOnOne'
      ? this.people?.observePersonPresence(this.jid(), this.personId(), 0)
      : undefined,
  );
  protected readonly number = computed(() => {
    const person = this.person();
    return person && !this.opening.isMe(person) ? dialoutNumberOf(person) : undefined;
  });

  /** Nothing is known of a room that the user can't enter yet. */
  protected readonly room = latestOf(() =>
    this.model.type() === 'Room' ? this.rooms?.observeChatRoomPresence(0, this.jid() ?? '') : undefined,
  );
  protected readonly roomPopup = popupForJid(this.jid);
  protected readonly roomDetails: PopupSettings = {
    info: () => ({ type: roomFormApp, settings: { roomJid: this.jid() }, subId: this.jid() }),
  };

  constructor() {
    const cards = inject(VcardService, { optional: true });
    effect(() => cards?.refresh(this.personId()));
  }
}
