import { CallParty, CallSignal, ParticipantInfo, StreamDescriptor } from '#api/messages/call-signals';
import type { Call, Description, Leg, Streams } from './call';
import type { Phone } from './phones';

/** The other side of every client, as the client numbers them. */
const remote = '1';

/** Every client sees itself as the local side. */
export function signalTo(
  leg: Leg,
  signalType: CallSignal['signalType'],
  more: Partial<CallSignal> = {},
): CallSignal {
  const party = seenBy(leg.phone, leg.other ? partyOf(leg.other) : leg.call.target, leg.call);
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
export const partyOf = ({ anonymous, phone }: Leg): CallParty =>
  anonymous ? CallParty.of({ anonymous }) : phone.party;

/** People outside, such as guests, learn names: also of colleagues who have calls sent to another phone of theirs. */
export function seenBy({ personId }: Phone, party: CallParty, { passedOnBy = [] }: Call): CallParty {
  if (personId || party.anonymous) return party;
  const { anonymous, internal, preferredDisplayName, preferredNumber } =
    [party, ...passedOnBy].find((one) => one.preferredDisplayName) ?? party;
  // Nobody but another guest is without a number.
  return CallParty.of({ anonymous, internal: internal || !!preferredNumber, preferredDisplayName });
}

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
