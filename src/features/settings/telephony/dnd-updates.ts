import { DndUpdate } from '#api/messages/call-actions';
import type { RouteDeviceDndUpdate, RouteDndUpdate } from '#api/messages/routes';

/** Others see the message in one line. */
export function withCleanMessage(update: DndUpdate): DndUpdate {
  return DndUpdate.of({ ...update, newMessage: update.newMessage?.replaceAll(/\s+/g, ' ').trim() });
}

/** For the log, hence without the messages. */
export function describeDnd(
  global: DndUpdate | undefined,
  routes: readonly (RouteDndUpdate | undefined)[],
  devices: readonly (RouteDeviceDndUpdate | undefined)[],
): string {
  const lines = [
    ...(global ? [`Global: ${state(global)}`] : []),
    ...routes.map((one) => `Route ${one ? `${one.routeId}: ${state(one.dndUpdate)}` : '-'}`),
    ...devices.map((one) => `Route ${one ? `${one.routeId}>${one.deviceId}: ${state(one.dndUpdate)}` : '-'}`),
  ];
  return lines.map((line) => `\n\t${line}`).join('');
}

function state({ updateType, newDnd, newBusyWhileTalking }: DndUpdate = new DndUpdate()): string {
  return `${updateType} dnd=${newDnd} busyWhileTalking=${newBusyWhileTalking}`;
}
