import type { Query } from '../contract/envelope';
import { CallActionHangupRequest } from '../messages/call-actions';
import { GuestInvite, Invite } from '../messages/call-signals';

/** So long a line may be away without a word about it. */
export const urgentTimeout = 5000;

/** Nobody expects a call a minute after having asked for it, while the end of one is welcome at any time. */
export const isUrgent = ({ content, path }: Query): boolean =>
  content instanceof Invite ||
  content instanceof GuestInvite ||
  (path === '/call/action' && !(content instanceof CallActionHangupRequest));
