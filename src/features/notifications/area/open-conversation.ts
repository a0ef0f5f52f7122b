import { Injector, inject } from '@angular/core';
import { TimelineOpenService } from '#features/timeline/contract/open';
import { WindowHelper } from '#foundation/contract/windows';
import { WindowManagementService } from '#host/contract/windows';

/** Shows a person's or a room's timeline, from windows without one in a main window. Runs where `inject` works. */
export function conversationOpener(): (jid: string, room: boolean) => void {
  const injector = inject(Injector);
  return (jid, room) => {
    if (!WindowHelper.inWindow('Browser', 'Tq')) {
      void injector.get(WindowManagementService).openTimeline(jid, room);
      return;
    }
    const timelines = injector.get(TimelineOpenService);
    void (room ? timelines.openForRoom(jid) : timelines.openForPersonJid(jid));
  };
}
