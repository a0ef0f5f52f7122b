import type { CallClosedReason } from '#api/messages/active-calls';
import type { CallCloseReason } from '#features/webrtc/contract/webrtc';

/** Why a call ended that this client had no part in. */
export function getCloseReason(reason: CallClosedReason | undefined): CallCloseReason {
  switch (reason) {
    case 'Declined':
    case 'Failed':
    case 'NotFound':
      return reason;
    case 'Ended':
    case 'Canceled':
      return 'OtherHangup';
    default:
      return 'Busy';
  }
}
