export type ChatStatus = 'Unknown' | 'Offline' | 'Online' | 'Away' | 'Dnd' | 'OnThePhone';

/** The user's words to each status; those who are busy are away as well. */
export interface PresenceStatusMessages {
  readonly status: ChatStatus;
  readonly msgOnline: string;
  readonly msgOffline: string;
  readonly msgAway: string;
}

export const noStatusMessages: PresenceStatusMessages = {
  status: 'Offline',
  msgOnline: '',
  msgOffline: '',
  msgAway: '',
};

const fields = {
  Unknown: 'msgOffline',
  Offline: 'msgOffline',
  Online: 'msgOnline',
  Away: 'msgAway',
  Dnd: 'msgAway',
  OnThePhone: 'msgAway',
} as const satisfies Record<ChatStatus, keyof PresenceStatusMessages>;

export const getMessageForStatus = (messages: PresenceStatusMessages, status: ChatStatus) =>
  messages[fields[status]];

export const withMessageForStatus = (
  messages: PresenceStatusMessages,
  status: ChatStatus,
  message = '',
): PresenceStatusMessages => ({ ...messages, [fields[status]]: message });

/** What phones say on which "do not disturb" was switched on without a word. */
export const dndWithoutMessage = 'DND';

/** The message beside a phone status, if somebody has written one. */
export function writtenMessage(message: string | undefined): string | undefined {
  const text = message?.trim();
  return text && text !== dndWithoutMessage ? text : undefined;
}
