import { InjectionToken, inject, type Signal } from '@angular/core';
import { filter, firstValueFrom, takeUntil, timer } from 'rxjs';
import { DndUpdate } from '#api/messages/call-actions';
import { type RouteDeviceDndUpdate, RouteDndUpdate, type RouteSettings } from '#api/messages/routes';
import type { VoipSettingsInfoResponse } from '#api/messages/telephony-settings';
import { PromiseHelper } from '#foundation/contract/promises';
import { VoipSettingsInfoService } from '../contract/voip-settings';
import { VoipSettingsUpdateService } from '../contract/voip-settings-update';

/** What holds for a person or one of the lines; a second call may knock unless `busyWhileTalking`. */
export interface DndState {
  readonly dnd: boolean;
  readonly message?: string;
  readonly busyWhileTalking: boolean;
}

/** Without a message, the one before stays. */
export type DndChange = { readonly message?: string } & (
  | { readonly dnd: boolean }
  | { readonly knock: boolean }
);

export const updateOf = (state: DndState, change: DndChange): DndUpdate =>
  'knock' in change
    ? DndUpdate.of({
        updateType: 'DndBusyWhileTalking',
        newDnd: state.dnd,
        newMessage: change.message ?? state.message,
        newBusyWhileTalking: !change.knock,
      })
    : DndUpdate.of({
        updateType: 'DndOnly',
        newDnd: change.dnd,
        newMessage: change.message ?? state.message,
      });

/** A change for the person reaches all lines, each of which keeps its message. */
export const updatesOfLines = (
  lines: readonly RouteSettings[],
  change: DndChange,
): readonly RouteDndUpdate[] =>
  lines.map((line) =>
    RouteDndUpdate.of({
      routeId: line.routeId,
      dndUpdate: updateOf(line, { ...change, message: undefined }),
    }),
  );

interface DndUpdates {
  readonly global?: DndUpdate;
  readonly lines?: readonly RouteDndUpdate[];
  readonly devices?: readonly RouteDeviceDndUpdate[];
}

/** By then the server has told what holds after a change, unless that is the same as before. */
const newsMsecs = 1000;

const DND_QUEUE = new InjectionToken('DND_QUEUE', { factory: () => PromiseHelper.serialize() });

/**
 * Each change says again what else holds, so it is put together from what those before it have left. Runs where
 * `inject` works.
 */
export function dndOf(person: Signal<number>) {
  const queue = inject(DND_QUEUE);
  const infos = inject(VoipSettingsInfoService);
  const service = inject(VoipSettingsUpdateService);
  return (updatesFor: (now: VoipSettingsInfoResponse) => DndUpdates): Promise<void> => {
    const personId = person();
    return queue.invoke(async () => {
      const info = infos.observeVoipSettingsInfo(personId);
      const now = await firstValueFrom(info);
      const { global, lines, devices } = updatesFor(now);
      await service.setDnd(global, lines, devices, personId);
      const news = info.pipe(
        filter((later) => !later.equals(now)),
        takeUntil(timer(newsMsecs)),
      );
      await firstValueFrom(news, { defaultValue: now });
    });
  };
}
