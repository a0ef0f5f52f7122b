import type { PresencePresenceStatus } from '#api/messages/presence';
import type { PhoneStatus, RingingStatus } from '#features/people/contract/presence';
import type { ChatStatus, PresenceStatusMessages } from '#features/people/contract/status-messages';
import type { IDataEvent, ISettableDataEvent } from '#foundation/contract/events';

/** The user's own status: what they chose, and what takes its place while they are away. */
export abstract class StatusAppService {
  abstract readonly serverChatStatusSetting: ISettableDataEvent<PresenceStatusMessages>;
  abstract readonly localChatStatusSetting: ISettableDataEvent<PresenceStatusMessages>;
  /** Which of the two is in force. */
  abstract readonly useLocalChatStatusSetting: ISettableDataEvent<boolean>;
  /** While the computer is idle, or set not to disturb. */
  abstract readonly idleChatStatusSetting: ISettableDataEvent<PresenceStatusMessages>;
  /** While it is locked, or idle for long. */
  abstract readonly extendedIdleChatStatusSetting: ISettableDataEvent<PresenceStatusMessages>;
  /** While a phone's app is in the background. */
  abstract readonly pushChatStatusSetting: ISettableDataEvent<PresenceStatusMessages>;
  abstract getDefaultIdleChatStatus(): PresenceStatusMessages;
  abstract getDefaultExtendedIdleChatStatus(): PresenceStatusMessages;
  abstract getDefaultPushChatStatus(): PresenceStatusMessages;

  /** The status in force, with its messages. */
  abstract readonly chatStatus: IDataEvent<PresenceStatusMessages>;
  abstract getMessageForStatus(status: ChatStatus): string;
  /** Stores it where the setting in force is kept. */
  abstract setChatStatusInternal(status: PresenceStatusMessages): Promise<void>;
  abstract getPresenceStatusOverrideForIdle(): PresencePresenceStatus | undefined;

  abstract readonly currentPhoneStatus: IDataEvent<PhoneStatus>;
  abstract readonly currentRingingStatus: IDataEvent<RingingStatus | undefined>;
}
