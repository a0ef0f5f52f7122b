import { DndUpdate } from '#api/messages/call-actions';
import { RouteDndUpdate, type RouteSettings } from '#api/messages/routes';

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

export const knockFailed = 'profile.routing.knock.failed';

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
