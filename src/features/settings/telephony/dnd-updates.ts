import { DndUpdate } from '#api/messages/call-actions';
import type { DndUpdates } from '../contract/voip-settings-update';

/** Others see the message in one line. */
export function withCleanMessage(update: DndUpdate): DndUpdate {
  return DndUpdate.of({ ...update, newMessage: update.newMessage?.replaceAll(/\s+/g, ' ').trim() });
}

/** For the log, hence without the messages. */
export function describeDnd({ global, lines: routes = [], devices = [] }: DndUpdates): string {
  const lines = [
    ...(global ? [`Global: ${state(global)}`] : []),
    ...routes.map(({ routeId, dndUpdate }) => `Route ${routeId}: ${state(dndUpdate)}`),
    ...devices.map(({ routeId, deviceId, dndUpdate }) => `Route ${routeId}>${deviceId}: ${state(dndUpdate)}`),
  ];
  return lines.map((line) => `\n\t${line}`).join('');
}

function state({ updateType, newDnd, newBusyWhileTalking }: DndUpdate = new DndUpdate()): string {
  return `${updateType} dnd=${newDnd} busyWhileTalking=${newBusyWhileTalking}`;
}
