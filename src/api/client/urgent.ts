import type { Query } from '../contract/envelope';
import { classOf } from './describe-message';

/** So long a line may be away without a word about it. */
export const urgentTimeout = 5000;

// By their names, as the first page would otherwise load every message about calls.
const ofThisMoment: unknown[] = [
  ...['Invite', 'GuestInvite'],
  // A minute later, the user may have chosen another status or profile elsewhere.
  ...['VoipSettingsDndUpdateRequest', 'VoipSettingsProfileLoadRequest'],
];

/** Nobody expects a call a minute after having asked for it, while the end of one is welcome at any time. */
export function isUrgent({ content, path }: Query): boolean {
  const name = classOf(content);
  return ofThisMoment.includes(name) || (path === '/call/action' && name !== 'CallActionHangupRequest');
}
