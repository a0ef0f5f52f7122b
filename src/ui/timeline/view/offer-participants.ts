import { inject } from '@angular/core';
import { RoomService } from '../../chat/contract/rooms';
import { roomParticipantsApp } from '../../people/contract/apps';
import { AppRef } from '../../shell/contract/layout';
import type { TimelineModel } from './timeline-model';

const subId = 'room-participants';

/** Shows who is in a room beside what is said there, unless the user has closed that before. */
export function offerParticipants(model: TimelineModel): void {
  const app = inject(AppRef);
  const rooms = inject(RoomService, { optional: true });
  const { jid: roomJid } = model.filter();
  if (!rooms || !roomJid || model.type() !== 'Room' || app.createdInArea !== 'Center') return;

  const settings = { roomJid };
  const [label, iconCssClass] = ['app.room-participants', 'icon-persons'];
  app.registerAssociateApp({
    subId,
    type: roomParticipantsApp,
    settings,
    area: 'RightBar',
    label,
    iconCssClass,
  });
  app.onAfterInitialized(async () => {
    const hidden = await rooms.hideParticipantsFor.awaitTriggered();
    if (hidden.has(roomJid) || app.viewPortInfo().small) return;
    await app.openAssociateApp('RightBar', subId, roomParticipantsApp, settings);
  });
}
