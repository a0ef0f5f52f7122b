import type { UserChatStatus } from '#api/messages/call-signals';
import type { PresencePresenceStatus } from '#api/messages/presence';
import type { ChatService } from '#features/chat/contract/chat';
import type { StatusAppService } from '#features/chat/contract/own-status';
import {
  type ChatStatus,
  getMessageForStatus,
  type PresenceStatusMessages,
} from '#features/people/contract/status-messages';
import type { IDataEvent, Remover } from '#foundation/contract/events';
import type { NativePushStatusService, PushChatStatus } from '../contract/push-status';

/** The server knows fewer ways to be away. */
const statusOf = (status: ChatStatus | undefined): UserChatStatus => {
  if (status === 'Online') return 'Online';
  return status === 'Away' || status === 'Dnd' || status === 'OnThePhone' ? 'Away' : 'Offline';
};

/** What others see of a user whose phone sleeps; on a device with a status of its own, who is offline there stays so. */
export function pushChatStatus(
  wanted: PresenceStatusMessages,
  local: boolean,
  own: PresencePresenceStatus | undefined,
  mayChat: boolean,
): PushChatStatus {
  const rest = { missedCallsOnDnd: false, local };
  if (!mayChat) return { status: 'Offline', message: '', ...rest };
  if (local && own && !own.online) return { status: 'Offline', message: own.message ?? '', ...rest };
  return {
    status: statusOf(wanted.status),
    message: getMessageForStatus(wanted, wanted.status) ?? '',
    ...rest,
  };
}

interface Surroundings {
  readonly status: Pick<StatusAppService, 'pushChatStatusSetting' | 'useLocalChatStatusSetting'>;
  readonly chat: Pick<ChatService, 'onOwnPresenceStatus'>;
  readonly rights: IDataEvent<ReadonlySet<string>>;
  readonly mayChat: () => boolean;
  readonly push: Pick<NativePushStatusService, 'setPushChatStatusSettings'>;
}

/** Keeps the server informed, as it alone speaks for a phone that sleeps. */
export function followPushChatStatus({ status, chat, rights, mayChat, push }: Surroundings): Remover {
  const { pushChatStatusSetting: wanted, useLocalChatStatusSetting: local } = status;
  const update = () => {
    if (!wanted.triggered || !local.triggered || !wanted.value) return;
    const own = chat.onOwnPresenceStatus.value;
    push.setPushChatStatusSettings(pushChatStatus(wanted.value, !!local.value, own, mayChat()));
  };
  const removers = [
    wanted.on(update),
    local.on(update),
    chat.onOwnPresenceStatus.on(update),
    rights.on(update),
  ];
  return () => {
    for (const remove of removers) remove();
  };
}
