import { type Call, otherParty } from '#features/calls/contract/call-model';
import type { CallControlService } from '#features/calls/contract/calls';
import type { TranslateService } from '#foundation/contract/texts';
import type { OsNotification } from '#host/contract/os-notifications';
import {
  type AppNotification,
  chatNotificationTitle,
  lineText,
  type NotificationText,
} from '#ui/frame/contract/notification';
import type { NotificationService } from '#ui/frame/contract/notifications';

/** One notification as the operating system is to show it, with what its parts do. */
export interface NotificationDisplayEntry extends Omit<OsNotification, 'id' | 'buttons'> {
  readonly buttons?: readonly { readonly label: string; readonly run: () => void }[];
  readonly onClick?: () => void;
  readonly onClose?: () => void;
}

export interface EntrySurroundings {
  readonly texts: TranslateService;
  readonly notifications: NotificationService;
  readonly calls: Pick<CallControlService, 'accept' | 'reject'>;
  readonly forwards: CallControlService['forwards'];
  /** Only those that the system can show. */
  readonly findPicture?: (personId?: number, jid?: string) => Promise<string | undefined>;
  readonly openCalls: (call: Call) => void;
  readonly openConversation: (jid: string, room: boolean) => void;
}

const maxText = 200;

export async function callToOsNotification(
  call: Call,
  { texts, calls, findPicture, openCalls, notifications }: EntrySurroundings,
  /** To whom the user had passed it on, and who hasn't taken it. */
  backFrom?: string,
): Promise<NotificationDisplayEntry> {
  const other = otherParty(call);
  const run = (action: Promise<unknown>, key: string) => {
    action.catch((error) => notifications.publishError(error, { key }));
  };
  return {
    title:
      backFrom === undefined
        ? texts.getTranslation('os.notification.incomingCall')
        : texts.getTranslation('callCard.back', [backFrom]),
    body: other?.displayName || other?.externalNumber || texts.getTranslation('callCard.anonymous'),
    icon: other?.displayPersonId ? await findPicture?.(other.displayPersonId) : undefined,
    urgent: true,
    onClick: () => openCalls(call),
    // Who waits already has nothing to answer, and a click leads there.
    buttons: call.callActionInfo.canAccept
      ? [
          {
            label: texts.getTranslation('os.notification.incomingCall.answer'),
            run: () => run(calls.accept(call, 'notification accept click'), 'call.accept.failed'),
          },
          {
            label: texts.getTranslation('os.notification.incomingCall.reject'),
            run: () =>
              run(calls.reject(call, 'UserDecline', 'notification reject click'), 'call.reject.failed'),
          },
        ]
      : undefined,
  };
}

/** Nothing for what belongs into our windows only. */
export async function toOsNotification(
  notification: AppNotification,
  around: EntrySurroundings,
): Promise<NotificationDisplayEntry | undefined> {
  const { id, notificationType, chatInfo, message, subMessages, buttons } = notification;
  const { texts, notifications, findPicture, openConversation } = around;
  const say = (line: NotificationText) => lineText(texts, line);
  const lines = [message, ...subMessages].flatMap((line) => (line ? say(line) || [] : []));
  const plain = (silent: boolean, urgent: boolean, shown = buttons): NotificationDisplayEntry => ({
    ...titleAndBody(lines, texts),
    silent,
    urgent,
    expirationMs: notification.expiresAfterDisplayedMs,
    buttons: shown.map(({ message: msg, messageKey: key }, index) => ({
      label: say({ msg, key }),
      run: () => notifications.triggerButtonByIndex(id, index),
    })),
  });

  switch (notificationType) {
    case 'ChatMessage':
    case 'ChatRoomInvitation':
    case 'ChatBuddyInvitation':
    case 'ChatOnline': {
      if (!chatInfo) return undefined;
      const { groupChat, roomJid, presenceJid, presencePersonId } = chatInfo;
      const jid = groupChat ? roomJid : presenceJid;
      const isOnline = notificationType === 'ChatOnline';
      const body = isOnline ? lines.at(-1) : lines.join(' ');
      return {
        ...plain(isOnline, false),
        title:
          chatNotificationTitle(notification) ??
          texts.getTranslation(`os.notification.${isOnline ? 'onlineStatus' : 'newChatMessage'}`),
        body: limitStr(body ?? ''),
        icon: await findPicture?.(presencePersonId, presenceJid),
        onClick: jid ? () => openConversation(jid, groupChat) : undefined,
      };
    }
    case 'ChatOnlineGrouped':
      return plain(true, false);
    case 'AutoUpdateAvailable':
    case 'AutoUpdateDownloaded':
    case 'AutoUpdateInfo':
      // Whoever closes the question has answered it.
      return {
        ...plain(false, false, buttons.slice(0, 1)),
        ...titleAndBody(lines, texts, 'os.notification.autoUpdate'),
        onClose: () => notifications.remove(id),
      };
    case 'ConfirmLogout':
      return plain(false, true);
    case 'Error':
    case 'Warn':
    case 'Info':
    case 'NewHeadset':
    case 'Mfa':
      return plain(false, false);
    default:
      return undefined;
  }
}

/** Systems refuse notifications without a text below the title. */
function titleAndBody(
  [title = '', ...others]: readonly string[],
  texts: TranslateService,
  titleKey = 'os.notification.title',
) {
  return others.length
    ? { title, body: others.join(' ') }
    : { title: texts.getTranslation(titleKey), body: title };
}

const limitStr = (text: string) => (text.length > maxText ? `${text.slice(0, maxText - 1)}…` : text);
