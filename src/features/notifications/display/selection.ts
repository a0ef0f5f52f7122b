import { isMissed } from '#features/call-screens/shared/call-state';
import { type Call, callType, isCallVisible, isFax, type Viewer } from '#features/calls/contract/call-model';
import type { AppNotification, NotificationType } from '#ui/frame/contract/notification';
import type { Wishes } from './wishes';

/** Calls and notifications together; more would cover what the user works on. */
export const maxDisplayNotifications = 5;

const kinds: Partial<Record<NotificationType, Exclude<keyof Wishes, 'calls' | 'talks'>>> = {
  ChatMessage: 'chat',
  ChatRoomInvitation: 'chat',
  ChatBuddyInvitation: 'chat',
  ChatOnline: 'onlineOffline',
  ChatOnlineGrouped: 'onlineOffline',
  AutoUpdateAvailable: 'autoUpdate',
  AutoUpdateProgress: 'autoUpdate',
  AutoUpdateDownloaded: 'autoUpdate',
  AutoUpdateInfo: 'autoUpdate',
};

export const typeEnabled = ({ notificationType }: AppNotification, wishes: Wishes): boolean =>
  wishes[kinds[notificationType] ?? 'others'];

const waitsForAnswer = ({ buttons, expiresAfterCreatedMs, expiresAfterDisplayedMs }: AppNotification) =>
  buttons.length > 0 && !expiresAfterCreatedMs && !expiresAfterDisplayedMs;

/** Without room for all, the oldest wait for their turn, questions last; the order stays. */
export function getNotificationsToDisplay(
  notifications: readonly AppNotification[],
  max: number,
): readonly AppNotification[] {
  if (notifications.length <= max) return notifications;
  const latest = notifications.toReversed();
  const chosen = new Set(
    [...latest.filter(waitsForAnswer), ...latest.filter((other) => !waitsForAnswer(other))].slice(
      0,
      Math.max(0, max),
    ),
  );
  return notifications.filter((notification) => chosen.has(notification));
}

export function getCallsToDisplay(
  calls: readonly Call[],
  { calls: option, talks = false }: Pick<Wishes, 'calls' | 'talks'>,
  viewer: Viewer,
  /** The ids of those whom nobody has taken from the user, so that they ring again. */
  back: readonly string[] = [],
  /** What is displayed until now. */
  shown: readonly Call[] = [],
): readonly Call[] {
  if (option === 'None') return [];
  const lastShown = (call: Call) => shown.find(({ callId }) => callId === call.callId);
  const isTalkShown = (call: Call) => call.status !== 'Closed' && isTalk(call) && !!lastShown(call);
  const withTalks = talks === 'OnceShown' ? calls.some(isTalkShown) : talks;
  const isShownAnyway = (call: Call) => {
    if (option === 'All' || back.includes(call.callId)) return true;
    const before = lastShown(call);
    // Somebody may write about a talk that has just ended, or look up only now to see who has given up.
    if (call.status === 'Closed') return !!before && (isTalk(before) || (withTalks && isMissed(call)));
    return call.onThisDevice && withTalks;
  };
  return calls.filter(
    (call) =>
      !isFax(call) &&
      !isLeftToMachine(call) &&
      isCallVisible(call, viewer, { onlyRinging: !isShownAnyway(call) }),
  );
}

const isTalk = (call: Call) => call.status !== 'Connecting' || callType(call) === 'Outgoing';

/** Somebody speaks to the user's answering machine, which disturbs nobody. */
const isLeftToMachine = ({ callee, personalCallDirection }: Call) =>
  personalCallDirection !== 'Source' && !!callee?.pvxParticipant?.answeringMachineDevice;
