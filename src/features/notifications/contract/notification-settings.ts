import type { IDataEvent, ISettableDataEvent } from '#foundation/contract/events';
import type { CallNotificationOption } from '#host/contract/external-app-config';
import type { OsNotificationMode } from '#host/contract/os-integration';

/** What the user wants to be told: "internal" is in our windows, "external" is over those of other programs. */
export abstract class NotificationSettingsService {
  abstract readonly internalCallNotifications: ISettableDataEvent<CallNotificationOption>;
  abstract readonly internalChatEnabled: ISettableDataEvent<boolean>;
  abstract readonly internalOnlineOfflineEnabled: ISettableDataEvent<boolean>;

  abstract readonly externalNotifications: ISettableDataEvent<boolean>;
  abstract readonly externalCallNotifications: ISettableDataEvent<CallNotificationOption>;
  abstract readonly externalChatEnabled: ISettableDataEvent<boolean>;
  abstract readonly externalOnlineOfflineEnabled: ISettableDataEvent<boolean>;
  abstract readonly externalAutoUpdateEnabled: ISettableDataEvent<boolean>;
  abstract readonly externalNotificationMode: ISettableDataEvent<OsNotificationMode>;
  /** What administrators have settled; the user's own choice of calls does not count then. */
  abstract readonly forcedCallNotifications: IDataEvent<CallNotificationOption | undefined>;

  // While the operating system keeps notifications back.
  abstract readonly notificationsDuringOsDnd: ISettableDataEvent<boolean>;
  abstract readonly notificationsDuringOsDndAudible: ISettableDataEvent<boolean>;

  /** Messages only count as read in the window that the user works in. */
  abstract readonly useFocusForMarkRead: ISettableDataEvent<boolean>;
}
