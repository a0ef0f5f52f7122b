import type { EndPointClosedReason } from '#api/messages/call-signals';
import type { CallCloseReason, CallRejectReason } from '../contract/webrtc';

const closeReasons: Readonly<Record<EndPointClosedReason, CallCloseReason>> = {
  Ended: 'RemoteHangup',
  Canceled: 'RemoteHangup',
  AnsweredElsewhere: 'OtherHangup',
  Referred: 'OtherHangup',
  Busy: 'Busy',
  Declined: 'Declined',
  DND: 'DND',
  NotFound: 'NotFound',
  Failed: 'Failed',
};

/** What the end of a call means to the user. */
export const closeReasonOf = (reason: EndPointClosedReason | undefined) => closeReasons[reason ?? 'Ended'];

const refusals: Readonly<Record<CallRejectReason, EndPointClosedReason>> = {
  UserDecline: 'Busy',
  DoNotDisturb: 'DND',
  NativeCallScreenRejected: 'DND',
  BlockList: 'Declined',
};

/** What the caller is told. */
export const refusalOf = (why: CallRejectReason = 'UserDecline') => refusals[why];
