import { ErrorMessage } from '#api/messages/envelope';

/** What keeps the user out of a room, by what the chat server writes about it; the first one that fits counts. */
const reasons = [
  ['user is banned', 'banned'],
  ['room unavailable', 'roomUnavailable'],
  ['user limit exceeded', 'userLimitExceeded'],
  ['user must use registered nickname', 'wrongNickname'],
  ['nickname already in use', 'nicknameInUse'],
  ['no nickname specified', 'noNickName'],
  ['you cannot join external chatrooms with an offline presence', 'externalRoomOffline'],
  ['password required', 'passwordRequired'],
  ['registration required', 'registrationRequired'],
] as const;

export interface JoinError {
  /** Of the text for the user, which names the room and the details. */
  readonly key: string;
  readonly reason?: (typeof reasons)[number][1];
  /** The only one that the room accepts from this user. */
  readonly nickname?: string;
  /** The chat server's own words, where nobody here understands them. */
  readonly details?: string;
}

export function joinErrorOf(error: unknown): JoinError {
  const text = textOf(error);
  const lower = text.toLowerCase();
  const reason = reasons.find(([phrase]) => lower.includes(phrase))?.[1];
  const nickname = reason === 'wrongNickname' ? /registered nick: *(.+)/i.exec(text)?.[1]?.trim() : undefined;
  const details = !reason && error instanceof ErrorMessage ? error.msg : undefined;
  const kind = reason ?? (details && 'details');
  return { key: `error.cannotJoinChatRoom${kind ? `.${kind}` : ''}`, reason, nickname, details };
}

function textOf(error: unknown): string {
  if (typeof error === 'string') return error;
  const { errorMessage, msg, message } = (error ?? {}) as {
    errorMessage?: { msg?: string };
    msg?: string;
    message?: string;
  };
  return errorMessage?.msg ?? msg ?? message ?? '';
}
