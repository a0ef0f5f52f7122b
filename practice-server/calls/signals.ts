import { CallParty, CallSignal, ParticipantInfo, StreamDescriptor } from '#api/messages/call-signals';
import type { Description, Leg, Streams } from './call';

/** The other side of every client, as the client numbers them. */
const remote = '1';

/** Every client sees itself as the local side. */
export function signalTo(
  leg: Leg,
  signalType: CallSignal['signalType'],
  more: Partial<CallSignal> = {},
): CallSignal {
  const party = leg.other ? partyOf(leg.other) : leg.call.target;
  return CallSignal.of({
    dialogId: leg.dialogId,
    endPointId: leg.endPointId,
    callId: leg.call.id,
    signalType,
    local: leg.phone.party,
    remote: party,
    ...(more.sdp && { remoteParticipants: new Map([[remote, ParticipantInfo.of({ party })]]) }),
    ...more,
  });
}

/** As the others see it. */
export const partyOf = ({ call, side, phone }: Leg): CallParty =>
  call.anonymous && side === 'caller' ? CallParty.of({ anonymous: true }) : phone.party;

export const describe = ({ sdp = '', streamDescriptorPerMid: streams }: CallSignal): Description => ({
  sdp,
  streams,
});

export const toSignal = ({ sdp, streams }: Description) => ({
  sdp,
  streamDescriptorPerMid: streams && named(streams),
});

/** Clients tell only what they send; whose it is, the server adds. */
const named = (streams: Streams): Streams =>
  new Map(
    [...streams].map(([mid, stream]) => [
      mid,
      StreamDescriptor.of({ ...stream, participantId: remote, direction: stream.direction ?? 'SendRecv' }),
    ]),
  );
