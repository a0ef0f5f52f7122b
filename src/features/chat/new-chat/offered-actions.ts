import { JidHelper } from '#foundation/contract/jids';

export type NewChatAction = 'invitePresence' | 'joinExternalRoom' | 'createRoom';

/** What can be done with the words that somebody looks for, apart from finding a chat. */
export function offeredActions(
  searchTerm: string,
  ownJid: string | undefined,
  mayCreateRooms: boolean,
): readonly NewChatAction[] {
  const term = searchTerm.trim();
  if (!term) return [];
  const isAddress = JidHelper.isValidBareJid(term);
  return [
    ...(isAddress ? (['invitePresence'] as const) : []),
    ...(isAddress && JidHelper.foreignAddress(term, ownJid) ? (['joinExternalRoom'] as const) : []),
    ...(mayCreateRooms ? (['createRoom'] as const) : []),
  ];
}
