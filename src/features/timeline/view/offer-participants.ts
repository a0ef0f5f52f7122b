import { inject } from '@angular/core';
import { RoomService } from '#features/chat/contract/rooms';
import { roomParticipantsApp } from '#features/people/contract/apps';
import { AppRef } from '#ui/frame/contract/layout';
import type { TimelineModel } from './timeline-model';

const subId = 'room-participants';

/**
 * Shows who is in a room beside what is said there, unless the user has closed that before. Tells when they are in their
 * place, above whatever else opens there.
 */
export function offerParticipants(model: TimelineModel): Promise<void> {
  const app = inject(AppRef);
  const rooms = inject(RoomService, { optional: true });
  const { jid: roomJid } = model.filter();
  if (!rooms || !roomJid || model.type() !== 'Room' || app.createdInArea !== 'Center')
    return Promise.resolve();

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
  const { promise: placed, resolve } = Promise.withResolvers<void>();
  app.onAfterInitialized(async () => {
    const hidden = await rooms.hideParticipantsFor.awaitTriggered();
    if (!hidden.has(roomJid) && !app.viewPortInfo().small)
      await app.openAssociateApp('RightBar', subId, roomParticipantsApp, settings);
    resolve();
  });
  return placed;
}
