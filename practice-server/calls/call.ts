import { CallJournal } from '#api/messages/active-calls';
import { CallParty, type EndPointClosedReason, type StreamDescriptor } from '#api/messages/call-signals';
import type { Seat } from '../conferences/seat';
import type { Gathering } from './gathering';
import type { Phone } from './phones';

export type Streams = Map<string, StreamDescriptor>;

/** What one side would like to send and receive. */
export interface Description {
  readonly sdp: string;
  readonly streams?: Streams;
}

/** One phone's part in a call: what the client calls a dialog. */
export interface Leg {
  readonly dialogId: string;
  readonly endPointId: string;
  readonly phone: Phone;
  readonly gathering: Gathering;
  side: 'caller' | 'called';
  call: Call;
  /** Whom this phone talks to, or would like to. */
  other?: Leg;
  state: 'dialling' | 'ringing' | 'open' | 'ended';
  /** What the call was on its way to when it came here. */
  calledAs: CallParty;
  talked?: boolean;
  declined?: boolean;
  /** Whoever is called doesn't see who calls. */
  anonymous?: boolean;
  /** They talk on in another call. */
  wentOn?: boolean;
  /** In which this talk was before. */
  formerCallIds?: readonly string[];
  /** What it has proposed last, for phones that hear of it later. */
  offer?: Description;
  /** It has put the other side on hold. */
  holding: boolean;
  /** In a conference, where the server itself is at the other end. */
  seat?: Seat;
  /** The server lets no sound through. */
  cannotSpeak?: boolean;
  cannotHear?: boolean;
}

export interface Call {
  readonly id: string;
  readonly startTime: number;
  /** Who was dialled, or where it went from there. */
  target: CallParty;
  /** Whose lines have passed it on. */
  passedOnBy?: readonly CallParty[];
  /** Whoever has talked to both sides, and left them to each other. */
  broughtBy?: CallParty;
  /** In which the caller was until then. */
  before?: Call;
  legs: Leg[];
  /** For clients that may answer by themselves. */
  readonly autoAnswerSeconds?: number;
  conferenceId?: string;
  /** Who began the conference may end it. */
  conferenceOwnerId?: number;
  recording?: boolean;
  transcribing?: boolean;
  journal?: CallJournal;
  /** Whose proposal waits for an answer. */
  proposer?: Leg;
  /** Waits for its candidates; whatever is proposed meanwhile comes after it. */
  answering?: boolean;
  next?: () => void;
  openTime?: number;
  endTime?: number;
  closedReason?: EndPointClosedReason;
}

/** By which the dial codes name a call; its parts have the same. */
export const shortId = (callId: string | undefined) => callId?.split('_')[0];

export const ringingLegs = ({ legs }: Call) => legs.filter(({ state }) => state === 'ringing');

export const callerOf = ({ legs }: Call) => legs.find(({ side }) => side === 'caller');

/** The person who talked with the caller last; nobody when the call was never answered. */
export const answeredBy = (call: Call) =>
  call.openTime ? callerOf(call)?.other?.phone.personId || undefined : undefined;

export function passOn(call: Call, target: CallParty): void {
  call.passedOnBy = [...(call.passedOnBy ?? []), call.target];
  call.target = target;
}

/** Somebody who has a call, with the line on which it came to them; what they fetched came on that of a colleague. */
export function takenAs({ calledAs, phone, side }: Leg): CallParty {
  const { preferredDatabaseRouteId } = side === 'called' && !calledAs.personId ? calledAs : phone.party;
  return CallParty.of({ ...phone.party, preferredDatabaseRouteId });
}

/** Whoever was called back now calls the other one. */
export function turnRound(call: Call, target: CallParty): void {
  for (const leg of call.legs) leg.side = leg.side === 'caller' ? 'called' : 'caller';
  Object.assign(call, { target, openTime: undefined });
}

/** Whoever takes somebody over reads what was written down about them. */
export function joinJournals(...journals: readonly (CallJournal | undefined)[]): CallJournal | undefined {
  const [one, two] = journals.filter((journal) => journal?.details || journal?.projectCode);
  if (!one || !two) return one;
  const details = [one.details, two.details].filter(Boolean).join('\n');
  return CallJournal.of({ details, projectCode: two.projectCode || one.projectCode });
}
