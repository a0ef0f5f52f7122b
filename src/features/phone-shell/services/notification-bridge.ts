import type { IEvent, Remover } from '#foundation/contract/events';
import { describeService, event } from '#foundation/contract/messaging';
import type { NotificationService } from '#ui/frame/contract/notifications';
import { oneOf, optional, record, text } from '../bridge/records';

/** Something that the shell wants to say inside the application; both are keys of our texts. */
export interface ShellNotice {
  readonly level: 'Info' | 'Warning' | 'Error';
  readonly messageKey: string;
  readonly subMessageKey?: string;
}

abstract class NotificationServiceBridge {
  abstract readonly onNotification: IEvent<ShellNotice>;
}

export const notificationBridgeDescription = describeService(
  NotificationServiceBridge,
  'notificationBridge',
  {
    onNotification: event({
      result: record<ShellNotice>({
        level: oneOf('Info', 'Warning', 'Error'),
        messageKey: text,
        subMessageKey: optional(text),
      }),
    }),
  },
);

export function publishNotices(
  { onNotification }: NotificationServiceBridge,
  notifications: Pick<NotificationService, 'publishInfo' | 'publishWarn' | 'publishError'>,
): Remover {
  return onNotification.on(({ level, messageKey, subMessageKey }) => {
    const lines = [messageKey, subMessageKey].flatMap((key) => (key ? { key } : []));
    if (level === 'Info') notifications.publishInfo(lines);
    else if (level === 'Warning') notifications.publishWarn(lines);
    else notifications.publishError(subMessageKey && { titleKey: subMessageKey }, { key: messageKey });
  });
}
