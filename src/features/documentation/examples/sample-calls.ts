import { ActiveCall, CallParticipant } from '#api/messages/active-calls';
import {
  type Call,
  type CallActionInfo,
  createCall,
  createParty,
  noActions,
  type ParticipantDisplay,
} from '#features/calls/contract/call-model';
import type { TranslateService } from '#foundation/contract/texts';
import type { ExampleParameters } from './example';

type Texts = Pick<TranslateService, 'getTranslation'>;

const isOn = (value: string | undefined) => value?.toLowerCase() === 'true';

interface Person {
  readonly key: string;
  readonly number: string;
  readonly fields?: Partial<CallParticipant>;
}

const participant = (texts: Texts, { key, number, fields }: Person) =>
  CallParticipant.of({ displayName: texts.getTranslation(key), internalNumber: number, ...fields });

/** Sample people have faces, too. */
const pictures: Readonly<Record<string, string>> = {
  fakeid0: 'david',
  fakeid1: 'anna',
  fakeid2: 'miriam',
  fakeid3: 'jonas',
};

function displayOf(who: CallParticipant, fields: Partial<ParticipantDisplay>): ParticipantDisplay {
  const { internalNumber, displayName, routeId } = who;
  const picture = pictures[String(routeId)];
  const imageUrl = picture && `assets/samples/${picture}.svg`;
  return createParty({ internalNumber, displayName, imageUrl, ...fields, pvxParticipant: who });
}

interface SampleCall {
  readonly participants: readonly CallParticipant[];
  readonly caller: ParticipantDisplay;
  readonly callee: ParticipantDisplay;
  readonly status: 'Connecting' | 'Open';
  readonly openTime?: number;
  readonly actions: Partial<CallActionInfo>;
  /** Such a call has a keypad. */
  readonly isHere?: boolean;
  /** It can be connected with others of this kind. */
  readonly hasEndpoint?: boolean;
}

/** Each is opened and closed by itself, however often the same people call on a page. */
let samples = 0;

/** Known to no server, so nothing can happen to it. */
function createSampleCall(sample: SampleCall): Call {
  const { participants, status, openTime = 0, actions, isHere, hasEndpoint, caller, callee } = sample;
  samples += 1;
  const callId = `sample-${samples}`;
  const record = ActiveCall.of({
    participants: [...participants],
    callJournalEditAllowed: true,
    openTime,
    ...(hasEndpoint && { myEndpointId: `${samples}`, myEndpointOpen: true }),
  });
  return createCall({
    callId,
    webrtcCallId: isHere ? -samples : undefined,
    status,
    caller: { ...caller, callId },
    callee: { ...callee, callId },
    calls: [record],
    callActionInfo: { ...noActions, ...actions },
    silenced: false,
    personalCallDirection: callee.me ? 'Target' : undefined,
    onThisDevice: false,
    serverTimeDelta: 0,
    closeTime: 0,
    startClientTime: openTime,
    openClientTime: openTime,
  });
}

const heldMsecs = 600_000;

/** One call that rings, is open or on hold, as the page asks for it. */
export function createDocuCallData(
  texts: Texts,
  parameters: ExampleParameters = {},
  conference = false,
  now = Date.now(),
): Call {
  const fields = conference ? { conferenceId: 'fakeConference', conferenceDevice: true } : {};
  const a = participant(texts, { key: 'tour.person.name', number: '+49 1234567890', fields });
  const b = participant(texts, { key: 'tour.person.extra.name.2', number: '+49 9876543210', fields });
  const given = {
    canAcceptWithVideo: isOn(parameters.camera),
    canEditCallJournal: isOn(parameters.journal),
    canHangup: true,
    canForward: true,
  };
  const asked = parameters.callStatus?.toLowerCase();
  const state = {
    open: {
      status: 'Open',
      openTime: now,
      actions: {
        canHold: true,
        canMuteLocal: true,
        canMuteRemote: true,
        currentWebRtcCall: true,
        canSendDtmf: isOn(parameters.keypad),
        canEnableCamera: isOn(parameters.camera),
        canEnableScreenSharing: isOn(parameters.camera),
      },
    },
    hold: { status: 'Open', openTime: now - heldMsecs, actions: { canAccept: true, localHold: true } },
    rings: { status: 'Connecting', openTime: 0, actions: { canAccept: true } },
  } as const;
  const { actions, ...rest } = state[asked === 'open' || asked === 'hold' ? asked : 'rings'];
  return createSampleCall({
    participants: [a],
    caller: displayOf(a, { status: 'Connecting', caller: true }),
    callee: displayOf(b, { status: 'Connecting', me: !conference }),
    ...rest,
    isHere: isOn(parameters.keypad),
    actions: { ...given, ...actions },
  });
}

const typicalActions: Partial<CallActionInfo> = {
  canHangup: true,
  canHold: true,
  canMuteLocal: true,
  canForward: true,
  canEditCallJournal: true,
  currentWebRtcCall: true,
};

const members: readonly Person[] = [
  { key: 'tour.person.extra.name.2', number: '+49 9876543222' },
  { key: 'tour.person.name', number: '+49 1234567890' },
  { key: 'tour.person.female.name', number: '+49 9876543210' },
  { key: 'tour.person.extra.name', number: '+49 9876543218' },
];

export function initializeParticipants(texts: Texts, conferenceId?: string): readonly CallParticipant[] {
  return members.map((person, index) =>
    participant(texts, { ...person, fields: { conferenceId, routeId: `fakeid${index}` } }),
  );
}

/** Of two people who have called the user one after the other. */
export function createTwoCalls(texts: Texts, now = Date.now()): readonly Call[] {
  const [first, , , second] = initializeParticipants(texts);
  return [first!, second!].map((caller) =>
    createSampleCall({
      participants: [caller],
      caller: displayOf(caller, { status: 'Open', caller: true }),
      callee: createParty({ status: 'Open', me: true }),
      status: 'Open',
      openTime: now,
      actions: typicalActions,
      hasEndpoint: true,
    }),
  );
}

/** Two open calls of one conference, in a room if the page says so. */
export function conferenceCallArray(
  texts: Texts,
  parameters: ExampleParameters = {},
  now = Date.now(),
): readonly [Call, Call] {
  const [first, second, third, fourth] = initializeParticipants(texts, 'dokuConference') as [
    CallParticipant,
    CallParticipant,
    CallParticipant,
    CallParticipant,
  ];
  const callee = isOn(parameters.conferenceRoom)
    ? CallParticipant.of({
        ...second,
        displayName: texts.getTranslation('tour.person.room.name'),
        bridgeConferenceId: 'dokuConference',
        conferenceDevice: true,
      })
    : second;
  const open = { status: 'Open', openTime: now, actions: typicalActions } as const;
  const display = (who: CallParticipant, me = false) => displayOf(who, { status: 'Open', caller: true, me });
  return [
    createSampleCall({
      participants: [callee, first],
      caller: display(first),
      callee: display(callee),
      ...open,
    }),
    createSampleCall({
      participants: [third, fourth],
      caller: display(third, true),
      callee: display(fourth),
      ...open,
    }),
  ];
}

/** A conference that the user has begun. */
export function getConferenceCall(texts: Texts, now = Date.now()): Call {
  const fields = { conferenceId: 'dokuConference', conferenceDevice: true };
  const a = participant(texts, { key: 'tour.person.name', number: '+49 1234567890', fields });
  const b = participant(texts, { key: 'tour.person.female.name', number: '+49 9876543210', fields });
  return createSampleCall({
    participants: [a, b],
    caller: displayOf(a, { status: 'Open', caller: true, me: true }),
    callee: displayOf(b, { status: 'Open', caller: true }),
    status: 'Open',
    openTime: now,
    actions: typicalActions,
  });
}
