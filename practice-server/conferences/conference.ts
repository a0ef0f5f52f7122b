/*
 * Brings the calls with a common conference id together, so that their phones hear and see each
 * other and exchange messages. Each change in the call engine leads to a fresh list of open legs
 * for every conference; seating them comes first, because the notices after it go through the legs
 * and members that seating has set. Each leg gets a `Seat` as its connection, whose callbacks lead
 * back into the conference. Members are kept by user, so several phones of one person share a
 * number, states and volumes. Sound runs on its own timer for as long as there are legs.
 */
import { decode, encode } from '#api/channel/codec';
import type { DataChannelMessage } from '#api/channel/messages';
import { type CallSignal, ParticipantInfo } from '#api/messages/call-signals';
import type { Clock } from '#foundation/clock';
import { EqualityHelper } from '#foundation/contract/equality';
import type { Leg } from '../calls/call';
import type { CallEngine } from '../calls/engine';
import { type Phone, userOf } from '../calls/phones';
import { partyOf, seenBy } from '../calls/signals';
import { Seat } from './seat';
import { decodeSound, levelOf, mix, packetMsecs, silence } from './sound';

/** One who takes part, over however many calls and phones. */
interface Member {
  readonly id: number;
  /** What those have to know who come later. */
  readonly states: Set<'RaiseHand' | 'Muted' | 'ServerMuted'>;
  /** How loud this member wants to hear the others. */
  readonly volumes: Map<number, number>;
  /** The loudest since the others were told. */
  level: number;
}

const capabilities = ['rtt', 'attention', 'emotion', 'volume'];
/**
 * Also the divisor that turns a volume into a gain: 127 gives 1, and 64 about 0.5.
 */
const fullVolume = 127;
/**
 * At 20 ms a packet, levels go out about every 200 ms.
 */
const packetsPerLevel = 10;
/**
 * In milliseconds. After a longer pause, about eleven packets are passed at once and the rest is
 * skipped.
 */
const longestPause = 200;

const isSame = (one: Phone, other: Phone) => userOf(one) === userOf(other);
/**
 * The listener keeps the volumes, by the speaker's number. Whoever was never adjusted is heard at
 * full volume.
 */
const volumeOf = (speaker: Member, listener: Member) => listener.volumes.get(speaker.id) ?? fullVolume;

/** Keeps a conference for all calls that have the same `conferenceId`. */
export function holdConferences(calls: CallEngine, clock: Clock): void {
  const conferences = new Map<string, Conference>();
  calls.onChange.on(({ conferenceId: joined }) => {
    if (joined && !conferences.has(joined)) conferences.set(joined, new Conference(calls, clock));
    // Goes through all conferences and not only the one in the event, since a call that has left
    // no longer names the one it was in.
    for (const [id, conference] of conferences) {
      const members = calls.all().filter(({ conferenceId }) => conferenceId === id);
      const legs = members.flatMap((call) => call.legs.filter(({ state }) => state === 'open'));
      conference.seat(legs);
      conference.tellKeeping([
        ...(members.some(({ recording }) => recording) ? ['recording'] : []),
        ...(members.some(({ transcribing }) => transcribing) ? ['transcribing'] : []),
      ]);
      conference.tellSilenced();
      // By now `seat` has dismissed the last legs, and the sound stops at its next step. A later
      // call with the same id begins a new conference, with numbers counted afresh.
      if (!legs.length) conferences.delete(id);
    }
  });
}

/** Lets its members hear, see and notice each other. */
class Conference {
  private readonly members = new Map<ReturnType<typeof userOf>, Member>();
  private legs: readonly Leg[] = [];
  /** 0 is how everybody calls himself, and 1 was the other side of the call before. */
  private lastId = 1;
  private packets = 0;
  private kept: readonly string[] = [];

  constructor(
    private readonly calls: CallEngine,
    private readonly clock: Clock,
  ) {}

  /**
   * Legs are compared by identity. If nobody has come or gone, nothing is sent, so this can be
   * called on every change.
   */
  seat(legs: readonly Leg[]): void {
    const gone = this.legs.filter((leg) => !legs.includes(leg));
    const come = legs.filter((leg) => !this.legs.includes(leg));
    if (!gone.length && !come.length) return;
    // Has to be read before the legs are replaced; otherwise the sound would not start.
    const isNew = !this.legs.length;
    this.legs = legs;
    for (const leg of gone) {
      leg.seat?.leave();
      leg.seat = undefined;
    }
    // A member stays while any leg belongs to the same user. Whoever changes phones within one
    // update thus keeps number, raised hand and volumes.
    for (const user of this.members.keys())
      if (!legs.some((leg) => userOf(leg.phone) === user)) this.members.delete(user);
    for (const leg of come) this.welcome(leg);
    // Only after everyone has been welcomed, because the list of participants looks up a member
    // for each leg.
    for (const { seat } of legs) seat?.tell();
    this.showPictures();
    if (isNew) this.startSound();
  }

  /** Guests have no list of calls to see it in. */
  tellKeeping(kept: readonly string[]): void {
    // Compared by content, since the caller builds a new array each time.
    if (EqualityHelper.equals(kept, this.kept)) return;
    this.kept = kept;
    for (const { seat } of this.legs) seat?.send(this.capabilities());
  }

  tellSilenced(): void {
    for (const leg of this.legs) {
      const member = this.memberOf(leg.phone);
      const { id: participant, states } = member;
      // `!!` turns a missing flag into false, so that it can be compared with the state. A leg
      // that agrees with its member's state is passed over.
      if (!!leg.cannotSpeak === states.has('ServerMuted')) continue;
      if (leg.cannotSpeak) states.add('ServerMuted');
      else states.delete('ServerMuted');
      this.tellWhetherHeard(leg);
      this.tellOthers(member, { type: leg.cannotSpeak ? 'ServerMuted' : 'ServerUnmuted', participant });
    }
  }

  /** Like everybody, the phone itself is 0. */
  private tellWhetherHeard({ cannotSpeak, seat }: Leg): void {
    seat?.send(encode({ type: cannotSpeak ? 'ServerMuted' : 'ServerUnmuted', participant: 0 }));
  }

  private capabilities(): Uint8Array {
    const names = [...capabilities, ...this.kept];
    return encode({ type: 'Capabilities', sender: 0, requestCapabilityReply: false, capabilities: names });
  }

  private welcome(leg: Leg): void {
    const { phone } = leg;
    // The counter moves only when the user is not yet a member. The first one gets 2.
    const member = this.members.get(userOf(phone)) ?? {
      id: ++this.lastId,
      states: new Set(),
      volumes: new Map(),
      level: silence,
    };
    this.members.set(userOf(phone), member);
    leg.seat = new Seat({
      clock: this.clock,
      participantId: String(member.id),
      // The participants are collected when the signal is sent, not when the seat is made, so they
      // are up to date.
      signal: (type, signal) =>
        this.calls.push(leg, type, {
          ...signal,
          conference: true,
          remoteParticipants: this.participantsFor(phone),
        }),
      onMessage: (bytes) => this.take(leg, decode(bytes)),
      onPictures: () => this.showPictures(),
    });
  }

  private memberOf(phone: Phone): Member {
    // Holds only for legs that have been welcomed and have not gone. `take` looks the member up
    // itself, as a message may come from a leg without one.
    return this.members.get(userOf(phone))!;
  }

  private participantsFor(viewer: Phone): CallSignal['remoteParticipants'] {
    // Two phones of one user have the same key and become one entry, in which the later leg wins.
    return new Map(
      this.legs.map((leg) => [
        String(this.memberOf(leg.phone).id),
        ParticipantInfo.of({ me: isSame(leg.phone, viewer), party: seenBy(viewer, partyOf(leg), leg.call) }),
      ]),
    );
  }

  /** Whoever says something calls himself 0, and has a number for the others. */
  private take(leg: Leg, message: DataChannelMessage | undefined): void {
    const member = this.members.get(userOf(leg.phone));
    if (!member || !message) return;
    const { id, states } = member;
    switch (message.type) {
      case 'RaiseHand':
      case 'Muted':
        states.add(message.type);
        // `participant` comes after the spread to replace the sender's own 0 with the number the
        // others know.
        this.tellOthers(member, { ...message, participant: id });
        break;
      case 'LowerHand':
      case 'Unmute':
        states.delete(message.type === 'Unmute' ? 'Muted' : 'RaiseHand');
        this.tellOthers(member, { ...message, participant: id });
        break;
      case 'EmotionDisplay':
      case 'RttMessage':
        this.tellOthers(member, { ...message, sender: id });
        break;
      case 'SetParticipantLocalVolume':
        // Told to nobody; it takes effect with the next packet that is mixed for this member.
        member.volumes.set(message.participant, message.volume);
        break;
      case 'Capabilities':
        if (message.requestCapabilityReply) this.introduce(leg);
        break;
    }
  }

  /** To one who has just come: what can be said here, and how the others are. */
  private introduce(leg: Leg): void {
    const { phone, seat } = leg;
    seat?.send(this.capabilities());
    this.tellWhetherHeard(leg);
    const listener = this.memberOf(phone);
    // If member 3 has raised a hand and was never adjusted, the updates are `RaiseHand` and a
    // volume of 127, both for participant 3.
    for (const member of this.members.values()) {
      if (member === listener) continue;
      const { id: participant, states } = member;
      const volume = volumeOf(member, listener);
      const updates = [
        ...Array.from(states, (type) => ({ type, participant })),
        { type: 'SetParticipantLocalVolume', participant, volume } as const,
      ];
      seat?.send(encode({ type: 'ResetStatus', sourceId: participant, updates }));
    }
  }

  private tellOthers(sender: Member, message: DataChannelMessage): void {
    // Compares members rather than legs, so the sender's other phones get nothing either.
    for (const { phone, seat } of this.legs) if (this.memberOf(phone) !== sender) seat?.send(encode(message));
  }

  private showPictures(): void {
    for (const { phone, seat, holding } of this.legs) {
      // A phone that is holding gets an empty list, and nobody is shown the pictures of their own
      // phones.
      const others = this.legs.filter((leg) => !holding && !isSame(leg.phone, phone));
      seat?.show(others.flatMap((leg) => leg.seat?.pictures ?? []));
    }
  }

  private startSound(): void {
    let next = performance.now();
    const step = () => {
      if (!this.legs.length) return;
      const now = performance.now();
      // Whoever has slept does not catch up.
      for (next = Math.max(next, now - longestPause); next <= now; next += packetMsecs) this.passSound();
      // `next` is a planned time, so delays do not add up. If 1000 was due and it is 1045, packets
      // go out for 1000, 1020 and 1040, and the next step follows in 15 ms.
      this.clock.after(next - now, step);
    };
    step();
  }

  /** Everybody hears all others at once. */
  private passSound(): void {
    const voices = this.legs.flatMap(({ phone, cannotSpeak, seat }) => {
      // Taken even from those who cannot speak, so that old packets do not wait in the queue until
      // they may speak again.
      const packet = seat?.listen();
      return packet && !cannotSpeak ? [{ member: this.memberOf(phone), sound: decodeSound(packet) }] : [];
    });
    // Every listener needs a separate mix, without their own voice and with their own volumes.
    // Whoever cannot hear still gets a packet, mixed from no voices and therefore silent.
    for (const { phone, cannotHear, seat } of this.legs) {
      const listener = this.memberOf(phone);
      const others = voices.filter(({ member }) => !cannotHear && member !== listener);
      seat?.play(
        mix(others.map(({ member, sound }) => ({ sound, gain: volumeOf(member, listener) / fullVolume }))),
      );
    }
    // Levels count decibels below the loudest, so the minimum is the loudest: 23 followed by 3
    // leaves 3.
    for (const { member, sound } of voices) member.level = Math.min(member.level, levelOf(sound));
    if (++this.packets % packetsPerLevel === 0) this.tellLevels();
  }

  private tellLevels(): void {
    for (const member of this.members.values()) {
      this.tellOthers(member, { type: 'Volume', participant: member.id, volume: member.level });
      // Starts the next measurement; without it, the loudest moment would be reported forever.
      member.level = silence;
    }
  }
}
