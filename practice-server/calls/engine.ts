import {
  CallParty,
  type CallSendQueryContent,
  CallSendResponse,
  type CallSignal,
  type EndPointClosedReason,
  type Invite,
} from '#api/messages/call-signals';
import type { Clock } from '#foundation/clock';
import { EventDispatcher } from '#foundation/contract/events';
import { JidHelper } from '#foundation/contract/jids';
import {
  type Call,
  callerOf,
  type Description,
  joinJournals,
  type Leg,
  passOn,
  ringingLegs,
  shortId,
  takenAs,
} from './call';
import type { Directory, Target } from './directory';
import { Gathering } from './gathering';
import { type Phone, Phones, userOf } from './phones';
import type { Redirections } from './redirections';
import { isHeld, setDirection } from './sdp';
import { describe, signalTo, toSignal } from './signals';

const longestRinging = 60_000;
/** In lines that a call goes through. */
const longestWay = 5;

/** Brings phones together: it passes on what they tell each other, and never the sound itself; that is for conferences. */
export class CallEngine {
  readonly phones: Phones;
  private readonly changed = new EventDispatcher<Call>();
  readonly onChange = this.changed.expose();
  private readonly ended = new EventDispatcher<Call>();
  /** Once for each call, before others see that it is over. */
  readonly onEnd = this.ended.expose();
  /** Makes a phone for somebody whom the company doesn't know. */
  callOutside?: (party: CallParty) => Phone;
  redirections?: Pick<Redirections, 'atOnce' | 'dialled' | 'later' | 'turnsAway'>;
  private readonly legs = new Map<string, Leg>();
  private count = 100;

  constructor(
    private readonly clock: Clock,
    readonly directory: Directory,
    private readonly refusalOf: (personId: number) => EndPointClosedReason | undefined = () => undefined,
  ) {
    this.phones = new Phones(clock, (phone) => {
      for (const leg of this.legsOf(phone.personId)) if (leg.phone === phone) this.hangUp(leg);
    });
  }

  /** Everything that rings or talks. */
  all(): Call[] {
    return [...new Set([...this.legs.values()].map(({ call }) => call))];
  }

  legsOf(personId: number): Leg[] {
    return [...this.legs.values()].filter(
      ({ phone, state }) => phone.personId === personId && state !== 'ended',
    );
  }

  membersOf(conferenceId: string): Leg[] {
    const calls = this.all().filter((call) => call.conferenceId === conferenceId);
    return calls.flatMap(({ legs }) => legs.filter(({ state }) => state === 'open'));
  }

  /** Everything over which somebody takes part in a conference, or this one alone. */
  together(leg: Leg): Leg[] {
    const { conferenceId } = leg.call;
    const isAlso = (one: Leg) => one !== leg && userOf(one.phone) === userOf(leg.phone);
    return [leg, ...(conferenceId ? this.membersOf(conferenceId).filter(isAlso) : [])];
  }

  /** For what is only written down about a call. */
  update(
    call: Call,
    fields: Pick<Call, 'recording' | 'transcribing' | 'conferenceId' | 'conferenceOwnerId' | 'journal'> = {},
  ): void {
    Object.assign(call, fields);
    this.changed.trigger(call);
  }

  /** A new call. The answer comes at once; everything else follows as signals. */
  invite(
    phone: Phone,
    { targetNumber = '', sdp = '', streamDescriptorPerMid: streams }: Invite,
    autoAnswerSeconds?: number,
  ): CallSendResponse {
    const [, code, callId] = /^\*(80|898)\*(\w+)$/.exec(targetNumber) ?? [];
    if (code === '80') return this.pickUp(phone, callId!);
    if (code === '898') return this.takeOver(phone, callId!, { sdp, streams });

    const target = this.directory.find(this.redirections?.dialled(targetNumber) ?? targetNumber);
    const party = target?.party ?? CallParty.of({ preferredNumber: targetNumber });
    const call: Call = {
      id: `${++this.count}_0`,
      startTime: this.clock.now(),
      target: party,
      legs: [],
      autoAnswerSeconds,
      broughtBy: phone.scout?.sentBy,
    };
    const leg = this.addLeg(call, phone, 'dialling', 'caller');
    leg.anonymous = this.directory.isAnonymous(phone.party);
    leg.gathering.whenReady(sdp, (ready) => {
      const offer = { sdp: ready, streams };
      if (JidHelper.isRoomConferenceNumber(targetNumber)) this.enterRoom(leg, targetNumber, offer);
      else this.ring(leg, target, offer);
    });
    this.changed.trigger(call);
    return this.accept(leg, 'Trying');
  }

  /** What a phone says within one of its calls. */
  send(
    phone: Phone,
    { dialogId = '', callSignal: signal, trickleEvent }: CallSendQueryContent,
  ): CallSendResponse {
    const leg = this.legs.get(dialogId);
    if (leg?.phone !== phone) return refuse('Unknown dialog');
    if (leg.state === 'ended') return refuse('Call ended');
    if (trickleEvent) leg.gathering.add(trickleEvent);
    if (signal?.signalType === 'Ok')
      return leg.state === 'ringing' ? this.answer(leg, signal) : this.agree(leg, signal);
    if (signal?.signalType === 'Invite') this.propose(leg, describe(signal));
    if (signal?.signalType === 'Bye') this.hangUp(leg, signal.closedReason, signal.closedReasonMessage);
    if (signal?.signalType === 'UpdateStreamDescriptors') {
      this.push(leg.other, 'UpdateStreamDescriptors', {
        streamDescriptorPerMid: signal.streamDescriptorPerMid,
      });
    }
    return CallSendResponse.of({ success: true });
  }

  /** Without a conference the call goes on by itself. */
  joinConference(call: Call, conferenceId?: string, conferenceOwnerId?: number): void {
    if (call.conferenceId === conferenceId) return;
    call.proposer = undefined;
    this.update(call, { conferenceId, conferenceOwnerId });
    const open = call.legs.filter(({ state }) => state === 'open');
    // Each begins a transport to the server, or else one of them begins one to the other.
    for (const leg of conferenceId ? open : open.slice(0, 1)) this.push(leg, 'ChangeEndPoint');
  }

  /** The others stay; two of them go on as in any other call. */
  private leaveConference({ phone, call: { conferenceId } }: Leg): void {
    const members = () => this.membersOf(conferenceId!);
    for (const leg of members().filter((one) => one.phone === phone)) {
      const { other } = leg;
      this.end(leg, 'Ended');
      // Whoever takes part over several calls has one less, and keeps the one that is not held.
      const second = members().find((one) => one !== other && one.phone === other?.phone);
      if (other?.state !== 'open' || !second) continue;
      this.end(other.holding ? other : second, 'Ended');
      if (other.holding || !second.other) continue;
      this.move(other, second.other);
      this.push(other, 'DisplayChange');
    }
    if (JidHelper.isRoomConferenceNumber(conferenceId)) return;
    const [one, two, ...more] = members();
    if (one && !two) this.end(one, 'Ended');
    if (!one || !two || more.length) return;
    if (one.other !== two) this.bringTogether([one, two]);
    this.joinConference(one.call);
  }

  hangUp(leg: Leg, reason?: EndPointClosedReason, message?: string): void {
    const { call, state, other } = leg;
    if (state === 'ended') return;
    if (state === 'open' && call.conferenceId && other) {
      this.leaveConference(leg);
      return;
    }
    leg.declined = state === 'ringing' && (reason === 'Declined' || reason === 'Busy');
    leg.state = 'ended';
    if (state === 'dialling') for (const ringing of ringingLegs(call)) this.end(ringing, 'Canceled', message);
    else if (state === 'open') this.end(other, 'Ended', message);
    // As long as another phone rings, somebody may still answer.
    else if (!ringingLegs(call).length) this.end(other, reason ?? 'Busy', message);
    this.settle(call, reason ?? 'Ended');
  }

  /** For whoever ends a call elsewhere than on the phone itself. */
  terminate(leg: Leg, reason: EndPointClosedReason): void {
    this.push(leg, 'Bye', { closedReason: reason });
    this.hangUp(leg, reason);
  }

  /** For everybody who takes part. */
  endAll(calls: readonly Call[]): void {
    for (const leg of calls.flatMap(({ legs }) => legs)) this.end(leg, 'Ended');
  }

  /** Leaves two others alone with each other, whichever of the calls is named first. */
  connect(first: Leg, second: Leg): void {
    if (!first.other || !second.other) return;
    const others = [first.other, second.other];
    for (const leg of [first, second]) this.end(leg, 'Referred');
    const one = this.bringTogether(others);
    this.changed.trigger(one.call);
    // This one begins a new transport, and its proposal tells the other.
    this.push(one, 'ChangeEndPoint');
  }

  /** The call of one goes on with the other, who is as one who has called, and is the result. */
  private bringTogether(others: readonly Leg[]): Leg {
    const [one, two] = others.toSorted(inOrder) as [Leg, Leg];
    const { call } = two;
    if (!two.other?.phone.scout) this.beginAnew(two, one.other && takenAs(one.other));
    this.forget(call.legs.filter(({ side }) => side === 'caller'));
    call.legs = call.legs.filter(({ side }) => side === 'called');
    call.before = one.call;
    call.journal = joinJournals(one.call.journal, call.journal);
    this.move(one, two);
    return one;
  }

  /** What was said until now, with somebody else, is a call of its own. */
  private beginAnew(leg: Leg, broughtBy: CallParty | undefined): void {
    const { call } = leg;
    const now = this.clock.now();
    const legs = call.legs.map((one) => ({ ...one, state: 'ended' as const }));
    const id = `${shortId(call.id)}_${++this.count}`;
    const past = { ...call, id, legs, endTime: now, closedReason: 'Referred' as const };
    this.forget(call.legs.filter((one) => one !== leg));
    const target = leg.phone.party;
    Object.assign(leg, { side: 'called', calledAs: target, talked: true });
    Object.assign(call, {
      startTime: now,
      openTime: now,
      legs: [leg],
      target,
      passedOnBy: undefined,
      broughtBy,
    });
    this.ended.trigger(past);
  }

  private forget(legs: readonly Leg[]): void {
    for (const { dialogId } of legs) this.legs.delete(dialogId);
  }

  /** Lets somebody talk to another one, in the call of that one. The former call still tells who took part in it. */
  private move(leg: Leg, other: Leg): void {
    const { call: former, formerCallIds = [] } = leg;
    const { call } = other;
    former.legs = former.legs.map((one) =>
      one === leg ? { ...leg, dialogId: '', state: 'ended', wentOn: true } : one,
    );
    Object.assign(leg, {
      call,
      other,
      side: other.side === 'caller' ? 'called' : 'caller',
      calledAs: call.target,
      talked: true,
      formerCallIds: [...formerCallIds, former.id],
    });
    other.other = leg;
    call.legs.push(leg);
    call.proposer = undefined;
    this.settle(former, 'Referred');
  }

  /** Lets a call ring somewhere else than where it was going to. */
  redirect(
    ringing: Leg,
    party: CallParty,
    phones: readonly Phone[],
    reason: EndPointClosedReason = 'Referred',
  ): void {
    const { call, other: caller, phone } = ringing;
    if (!caller) return;
    passOn(call, party);
    for (const next of phones) this.ringAt(next, caller);
    for (const leg of ringingLegs(call)) {
      if (leg.phone.personId === phone.personId && !phones.includes(leg.phone)) this.end(leg, reason);
    }
  }

  /** The server itself answers, and whoever comes first waits for the others. */
  private enterRoom(leg: Leg, conferenceId: string, offer: Description): void {
    if (leg.state === 'ended') return;
    leg.state = 'open';
    leg.call.openTime = this.clock.now();
    const [known] = this.membersOf(conferenceId);
    const conferenceOwnerId = known?.call.conferenceOwnerId || leg.phone.personId;
    this.update(leg.call, { conferenceId, conferenceOwnerId });
    leg.seat?.answer(offer);
  }

  private ring(caller: Leg, called: Target | undefined, offer: Description): void {
    if (caller.state === 'ended') return;
    caller.offer = offer;
    if (called && this.redirections?.turnsAway(called, caller.phone.party)) {
      this.end(caller, 'Declined');
      return;
    }
    const target = called && this.follow(called, caller);
    const { ignoresDnd } = caller.phone.scout ?? {};
    const phones = this.phonesOf(target, ignoresDnd).filter((phone) => phone !== caller.phone);
    const obstacle = !target ? 'NotFound' : this.obstacle(target, phones);
    if (obstacle) {
      this.end(caller, obstacle);
      return;
    }
    for (const phone of phones) this.ringAt(phone, caller);
    this.push(caller, 'Ringing');
    this.clock.after(longestRinging, () => {
      if (caller.state !== 'dialling') return;
      for (const leg of ringingLegs(caller.call)) this.end(leg, 'Canceled');
      this.end(caller, 'Failed');
    });
    this.redirectLater(target!, caller);
    this.changed.trigger(caller.call);
  }

  /** To where the call goes in the end; lines that pass their calls on to each other have to stop somewhere. */
  private follow(called: Target, { call, phone }: Leg): Target {
    let target = called;
    for (let i = 0; i < longestWay; i++) {
      const next = this.redirections?.atOnce(target, phone, this.phonesOf(target).length > 0);
      if (!next) break;
      passOn(call, next.party);
      target = next;
    }
    return target;
  }

  private redirectLater(called: Target, caller: Leg): void {
    const later = this.redirections?.later(called, caller.phone.party);
    if (!later) return;
    this.clock.after(later.afterMsecs, () => {
      const [ringing] = ringingLegs(caller.call);
      // Somebody may have passed it on by hand.
      if (!ringing || caller.call.target !== called.party) return;
      this.redirect(ringing, later.target.party, this.phonesOf(later.target));
    });
  }

  /** Somebody may have become free for those who wait for a team. */
  ringWhoIsFree(): void {
    for (const call of this.all()) {
      const caller = callerOf(call);
      const target = this.directory.find(call.target.internalNumber ?? '');
      if (caller?.state !== 'dialling' || !caller.offer || target?.team !== 'Queue') continue;
      const asked = call.legs.map(({ phone }) => phone);
      const free = this.phonesOf(target).filter((phone) => !asked.includes(phone));
      for (const phone of free) this.ringAt(phone, caller);
      if (free.length) this.changed.trigger(call);
    }
  }

  phonesOf(target: Target | undefined, ignoresDnd?: boolean): Phone[] {
    if (!target) return [];
    if (!target.personIds.length && !target.team)
      return this.callOutside ? [this.callOutside(target.party)] : [];
    const refuses = (id: number) => {
      const refusal = this.refusalOf(id);
      return refusal && !(ignoresDnd && refusal === 'DND');
    };
    return target.personIds.filter((id) => !refuses(id)).flatMap((id) => this.phones.of(id));
  }

  private obstacle({ personIds, team }: Target, phones: readonly Phone[]): EndPointClosedReason | undefined {
    const isOutside = !personIds.length && !team;
    if (isOutside || team === 'Queue' || phones.length) return undefined;
    const refusals = personIds.map(this.refusalOf);
    return (refusals.every((refusal) => refusal) && refusals[0]) || 'NotFound';
  }

  private ringAt(phone: Phone, caller: Leg): Leg {
    const leg = this.addLeg(caller.call, phone, 'ringing', 'called');
    leg.other = caller;
    const { autoAnswerSeconds } = caller.call;
    this.push(leg, 'Invite', { ...toSignal(caller.offer!), requireSdpAnswer: true, autoAnswerSeconds });
    return leg;
  }

  private answer(leg: Leg, signal: CallSignal): CallSendResponse {
    const caller = leg.other!;
    if (caller.state !== 'dialling') return refuse('Answered elsewhere');
    leg.state = caller.state = 'open';
    leg.talked = true;
    caller.other = leg;
    leg.call.openTime = this.clock.now();
    for (const ringing of ringingLegs(leg.call)) this.end(ringing, 'AnsweredElsewhere');
    const { sdp, streams } = describe(signal);
    this.passAnswer(leg, sdp, (ready) => {
      // A conference gives an answer of its own.
      if (!caller.seat) this.push(caller, 'Ok', toSignal({ sdp: ready, streams }));
    });
    this.changed.trigger(leg.call);
    return this.accept(leg, 'Ack');
  }

  /** Changes an open call. When both sides try at once, the later proposal is void. */
  private propose(leg: Leg, { sdp, streams }: Description): void {
    const { call, other, seat } = leg;
    if (seat) {
      leg.holding = isHeld(sdp);
      seat.answer({ sdp, streams });
      this.changed.trigger(call);
      return;
    }
    if (call.answering) call.next = () => this.propose(leg, { sdp, streams });
    if (call.answering || (call.proposer && call.proposer !== leg)) return;
    call.proposer = leg;
    leg.holding = isHeld(sdp);
    leg.gathering.whenReady(sdp, (ready) => {
      if (leg.other !== other || leg.state === 'ended' || leg.seat) return;
      leg.offer = { sdp: ready, streams };
      this.passProposal(leg);
    });
    this.changed.trigger(call);
  }

  /** The other side has to see who holds whom, or it could end a hold that isn't its own. */
  private passProposal({ offer, holding, other }: Leg): void {
    const { sdp, streams } = offer!;
    const seen = holding ? setDirection(sdp, 'sendonly') : sdp;
    this.push(other, 'Invite', { ...toSignal({ sdp: seen, streams }), requireSdpAnswer: true });
  }

  private agree(leg: Leg, signal: CallSignal): CallSendResponse {
    const { proposer } = leg.call;
    if (leg.seat) leg.seat.agree(describe(signal));
    else if (proposer && proposer === leg.other) {
      const { sdp, streams } = describe(signal);
      leg.holding = isHeld(sdp);
      this.passAnswer(leg, sdp, (ready) => {
        // Somebody else may have taken this side's place, or a conference.
        if (proposer.other !== leg || leg.seat) return;
        const held = proposer.holding ? 'inactive' : leg.holding && 'sendonly';
        const seen = held ? setDirection(ready, held) : ready;
        this.push(proposer, 'Ok', toSignal({ sdp: seen, streams }));
      });
      this.changed.trigger(leg.call);
    }
    return CallSendResponse.of({ success: true });
  }

  private passAnswer({ call, gathering }: Leg, sdp: string, pass: (sdp: string) => void): void {
    call.answering = true;
    gathering.whenReady(sdp, (ready) => {
      const { next } = call;
      call.answering = false;
      call.proposer = call.next = undefined;
      pass(ready);
      next?.();
    });
  }

  /** Lets a call that rings elsewhere ring here too; the phone answers it by itself. */
  private pickUp(phone: Phone, callId: string): CallSendResponse {
    const caller = this.findLeg(callId, ({ state, offer }) => state === 'dialling' && !!offer);
    return caller ? this.accept(this.ringAt(phone, caller), 'Trying') : refuse('This call no longer rings');
  }

  /** Moves the user's own talk to this phone. */
  private takeOver(phone: Phone, callId: string, offer: Description): CallSendResponse {
    const former = this.findLeg(
      callId,
      (leg) => leg.state === 'open' && leg.phone.personId === phone.personId,
    );
    // In a conference, nobody need be at the other end.
    if (!former?.other && !former?.seat) return refuse('This call is no longer open');
    const { call, cannotSpeak, cannotHear } = former;
    const ending = this.together(former);
    const leg = this.addLeg(call, phone, 'open', former.side);
    if (former.other) former.other.other = leg;
    Object.assign(leg, { other: former.other }, former.seat && { cannotSpeak, cannotHear });
    call.proposer = undefined;
    for (const one of ending) this.end(one, 'Referred');
    this.propose(leg, offer);
    return this.accept(leg, 'Trying');
  }

  private findLeg(callId: string, fits: (leg: Leg) => boolean): Leg | undefined {
    return [...this.legs.values()].find((leg) => shortId(leg.call.id) === callId && fits(leg));
  }

  private addLeg(call: Call, phone: Phone, state: Leg['state'], side: Leg['side']): Leg {
    const number = ++this.count;
    const gathering = new Gathering(this.clock);
    const leg: Leg = {
      dialogId: `d${number}`,
      endPointId: `e${number}`,
      phone,
      gathering,
      side,
      call,
      state,
      calledAs: call.target,
      holding: false,
    };
    this.legs.set(leg.dialogId, leg);
    call.legs.push(leg);
    return leg;
  }

  private end(leg: Leg | undefined, closedReason: EndPointClosedReason, closedReasonMessage?: string): void {
    if (!leg || leg.state === 'ended') return;
    leg.state = 'ended';
    this.push(leg, 'Bye', { closedReason, closedReasonMessage });
    this.settle(leg.call, closedReason);
  }

  private settle(call: Call, reason: EndPointClosedReason): void {
    const over = call.legs.every(({ state }) => state === 'ended');
    if (over) this.forget(call.legs);
    if (over && !call.endTime) {
      Object.assign(call, { endTime: this.clock.now(), closedReason: reason });
      this.ended.trigger(call);
    }
    this.changed.trigger(call);
  }

  private accept(leg: Leg, signalType: CallSignal['signalType']): CallSendResponse {
    return CallSendResponse.of({ success: true, signal: signalTo(leg, signalType) });
  }

  push(leg: Leg | undefined, type: CallSignal['signalType'], more?: Partial<CallSignal>): void {
    if (leg) this.phones.send(leg.phone, signalTo(leg, type, more));
  }
}

/** Whoever has called comes before those who were called, and then whoever was there first. */
const inOrder = (a: Leg, b: Leg) =>
  Number(b.side === 'caller') - Number(a.side === 'caller') || a.call.startTime - b.call.startTime;

const refuse = (errorMessage: string) => CallSendResponse.of({ errorMessage });
