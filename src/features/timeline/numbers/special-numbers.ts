import { Injectable, inject } from '@angular/core';
import { DialTargetDisplayHelper, type DialTargetNames } from '#features/calls/shared/dial-target';
import { RoomService } from '#features/chat/contract/rooms';
import { JidHelper } from '#foundation/contract/jids';
import { TranslateService } from '#foundation/contract/texts';
import { EntityDisplayService } from '#ui/frame/contract/entity-display';
import { dataEventToSignal } from '#ui/frame/contract/signals';

/** Numbers that only the server understands, such as that of a room's conference. */
@Injectable({ providedIn: 'root' })
export class SpecialNumbers {
  private readonly displays = inject(EntityDisplayService, { optional: true });
  private readonly presences = inject(RoomService, { optional: true })?.roomPresences;
  private readonly rooms = this.presences && dataEventToSignal(this.presences);
  private readonly names: DialTargetNames = {
    texts: inject(TranslateService),
    displayOf: (type, id) => this.displays?.get(type, id),
    roomOf: (number) => {
      const rooms = this.rooms?.();
      return rooms?.get(JidHelper.roomOfConference(number, rooms.keys()) ?? '');
    },
  };

  /** What people read in its place; any other number stays as it is. */
  nameOf(number: string): string {
    return DialTargetDisplayHelper.getNumberToDialDisplay(number, undefined, this.names);
  }
}
