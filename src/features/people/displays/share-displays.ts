import { EntityDisplay } from '#api/messages/data-access';
import { type Clock, systemClock } from '#foundation/clock';
import type { Remover } from '#foundation/contract/events';
import type { IpcWrapper } from '#foundation/contract/ipc';
import { getLogger } from '#foundation/contract/logging';
import type { EntityDisplayServiceImpl } from './entity-displays';

const log = getLogger('EntityDisplays');

const newsChannel = 'entityDisplays.new';
const allChannel = 'entityDisplays.all';

/** What one window learns, all know; a new one gets everything from the Api window, which learns most. */
export function shareDisplays(
  displays: EntityDisplayServiceImpl,
  ipc: IpcWrapper,
  isApiWindow: boolean,
  clock: Clock = systemClock,
): Remover {
  const pending = new Map<string, EntityDisplay>();
  const send = () => {
    ipc.broadcast(newsChannel, [...pending.values()]);
    pending.clear();
  };
  const receive = (received: readonly EntityDisplay[]) => {
    for (const display of received) displays.add(EntityDisplay.of(display));
  };

  const removers = [
    displays.onAdded.on((added) => {
      if (!pending.size) clock.after(1, send);
      for (const display of added) pending.set(`${display.type} ${display.id}`, display);
    }),
    ipc.on(newsChannel, ({ senderId }, received: readonly EntityDisplay[]) => {
      if (senderId !== ipc.myWindowId) receive(received);
    }),
  ];
  if (isApiWindow) removers.push(ipc.handle(allChannel, () => displays.all()));
  else {
    ipc
      .invoke<EntityDisplay[]>('Api', allChannel)
      .then(receive, (error) => log.reason('The Api window tells no displays', error)());
  }
  return () => {
    for (const remove of removers) remove();
  };
}
