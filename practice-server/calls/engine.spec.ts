/*
 * Runs CallEngine against a small made-up company, with fake timers in place of waiting, and
 * checks what each phone hears. Registered clients record the signals pushed to them, and tests
 * speak for them through the engine's invite and send. A proposal or answer goes on only once its
 * candidates are gathered, so time has to be moved forward between a step and what it causes.
 * Reading a client's signals with told also empties its record, so later indexes count from the
 * last reading.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import {
  CallSendQueryContent,
  CallSignal,
  IceCandidate,
  Invite,
  TrickleEvent,
} from '#api/messages/call-signals';
import { systemClock } from '#foundation/clock';
import { createAccounts } from '../company/accounts';
import { people } from '../company/people';
import { createCompany } from '../company/records';
import { Directory } from './directory';
import { CallEngine } from './engine';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/** Some browsers give the data channel a direction, too. */
const sdpOf = (transport: string, direction = 'sendrecv') =>
  'v=0\r\nm=application 9 SCTP\r\na=mid:1\r\na=sendrecv\r\n' +
  `m=audio 9 RTP 0\r\na=mid:0\r\na=ice-ufrag:${transport}\r\na=${direction}\r\n`;

/**
 * Each test gets an engine of its own, so ids and calls start afresh. Paul is the one person who
 * refuses calls.
 */
function setUp() {
  const engine = new CallEngine(systemClock, new Directory(createCompany(createAccounts())), (id) =>
    id === idOf('Paul') ? 'DND' : undefined,
  );

  /** A client that writes down what it hears. */
  const register = (name: string, device = 'browser') => {
    const heard: CallSignal[] = [];
    const personId = idOf(name);
    const phone = {
      loginId: `${name} ${device}`,
      personId,
      party: engine.directory.partyOf(personId),
      deviceIds: [1],
    };
    // Subscribing again uses the same phone, so its calls can go on after a lost line or in
    // another session.
    const subscribe = (session = 'first') =>
      engine.phones.register(phone, {
        session,
        isOpen: () => line.open,
        push: (signal) => void (line.open && heard.push(signal)),
      });
    // The callbacks in subscribe read this constant, so it has to exist before subscribe is first
    // called.
    const line = { open: true };
    const leave = subscribe();
    // The engine takes a signal only from the very phone object that the leg holds, so this asks
    // Phones for it instead of passing the literal above.
    const own = () => engine.phones.find(phone.loginId, personId)!;
    // Returns the immediate answer, whose dialogId is that of the caller's own leg. It was made
    // before the pause, so Ringing or a refusal by the other side is found in heard. A call that
    // invite itself refuses has no signal to return.
    const dial = (targetNumber: string, sdp = sdpOf('a')) => {
      const answer = engine.invite(own(), Invite.of({ targetNumber, sdp }));
      vi.advanceTimersByTime(510); // no candidates, so the server waits for them
      return answer.signal!;
    };
    // With a pause of 0, the signal's candidates are still awaited when this returns, which lets a
    // test put another signal in between.
    const say = (
      dialogId: string | undefined,
      signal: Parameters<typeof CallSignal.of<CallSignal>>[0],
      pause = 510,
    ) => {
      const answer = engine.send(
        own(),
        CallSendQueryContent.of({ dialogId, callSignal: CallSignal.of(signal) }),
      );
      vi.advanceTimersByTime(pause);
      return answer;
    };
    // A Bye shows up as its reason, so an entry reads Canceled or Busy rather than Bye.
    const told = () => heard.splice(0).map(({ signalType, closedReason }) => closedReason ?? signalType);
    return { heard, line, subscribe, leave, own, dial, say, told };
  };

  /** Anna and Jonas, talking. */
  const talk = () => {
    const [anna, jonas] = [register('Anna'), register('Jonas')];
    const { dialogId, callId = '' } = anna.dial('141');
    const invited = jonas.heard[0]!.dialogId;
    jonas.say(invited, { signalType: 'Ok', sdp: sdpOf('j') });
    // The first call of a new engine has the id 101_0, and the codes for picking up and taking
    // over want just the 101.
    const code = callId.split('_')[0];
    for (const phone of [anna, jonas]) phone.told();
    return { anna, jonas, annas: dialogId, jonases: invited, code, callId };
  };
  return { engine, register, talk };
}

const idOf = (name: string) => people.find(({ first }) => first === name)!.id;

describe('a call', () => {
  it('rings on every device until one answers', () => {
    const { register } = setUp();
    const [anna, laptop, mobile] = [
      register('Anna'),
      register('Jonas', 'laptop'),
      register('Jonas', 'mobile'),
    ];
    anna.dial('0221 4710-141');
    expect(anna.told()).toEqual(['Ringing']);
    expect(mobile.heard[0]).toMatchObject({
      signalType: 'Invite',
      local: { preferredDisplayName: 'Jonas Keller' },
      remote: { preferredDisplayName: 'Anna Berg', internalNumber: '143' },
    });

    // Kept now, because told empties the record before this dialog is used again.
    const rings = mobile.heard[0]!.dialogId;
    const answer = laptop.say(laptop.heard[0]!.dialogId, { signalType: 'Ok', sdp: sdpOf('l') });
    expect(answer).toMatchObject({ success: true, signal: { signalType: 'Ack' } });
    expect([anna.told(), mobile.told()]).toEqual([['Ok'], ['Invite', 'AnsweredElsewhere']]);
    expect(mobile.say(rings, { signalType: 'Ok', sdp: sdpOf('m') })).toMatchObject({ success: false });
  });

  it('carries the candidates of its own transport', () => {
    const { engine, register } = setUp();
    const [anna, jonas] = [register('Anna'), register('Jonas')];
    const sdp = `${sdpOf('new')}a=ice-options:trickle\r\n`;
    // Calls invite directly, since dial would let 510 ms pass before the candidates are sent.
    const { dialogId } = engine.invite(anna.own(), Invite.of({ targetNumber: '141', sdp })).signal!;
    const candidates = ['old', 'new'].map((usernameFragment) =>
      IceCandidate.of({ sdpMid: '0', candidate: `candidate:${usernameFragment}`, usernameFragment }),
    );
    const trickleEvent = TrickleEvent.of({ state: 'Complete', candidates });
    engine.send(anna.own(), CallSendQueryContent.of({ dialogId, trickleEvent }));
    vi.advanceTimersByTime(1);
    // The audio section with mid 0 comes last in the description, so its candidates end up at the
    // very end. The one with the fragment "old" is left out, as the description names "new".
    expect(jonas.heard[0]?.sdp).toBe(`${sdp}a=candidate:new\r\na=end-of-candidates\r\n`);
  });

  it('waits for a busy client to find a way to itself', () => {
    const { engine, register } = setUp();
    const [anna, jonas] = [register('Anna'), register('Jonas')];
    const sdp = `${sdpOf('new')}a=ice-options:trickle\r\n`;
    const { dialogId } = engine.invite(anna.own(), Invite.of({ targetNumber: '141', sdp })).signal!;
    vi.advanceTimersByTime(3000);
    expect(jonas.heard).toEqual([]);
    const candidates = [IceCandidate.of({ sdpMid: '0', candidate: 'candidate:1', usernameFragment: 'new' })];
    // Gathering isn't complete here, yet a single candidate is enough to let the offer go.
    const trickleEvent = TrickleEvent.of({ state: 'Gathering', candidates });
    engine.send(anna.own(), CallSendQueryContent.of({ dialogId, trickleEvent }));
    vi.advanceTimersByTime(1);
    expect(jonas.heard[0]?.sdp).toContain('a=candidate:1');
  });

  // A caller who meets an obstacle is ended before Ringing is pushed, so the reason is all that is
  // heard. DND needs everybody at the number to refuse; a person who merely has no phone gives
  // NotFound.
  it.each([
    ['999', 'NotFound'],
    ['147', 'DND'],
    ['131', 'NotFound'], // Ruth has no phone here
  ])('to %s ends with %s', (number, reason) => {
    const { register } = setUp();
    const anna = register('Anna');
    register('Paul');
    anna.dial(number);
    expect(anna.told()).toEqual([reason]);
  });

  it('that nobody answers ends for both after a minute', () => {
    const { register } = setUp();
    const [anna, jonas] = [register('Anna'), register('Jonas')];
    anna.dial('141');
    // The minute starts when the phones begin to ring, which was within the 510 ms of dial, so it
    // is over by now.
    vi.advanceTimersByTime(60_000);
    expect([anna.told(), jonas.told()]).toEqual([
      ['Ringing', 'Failed'],
      ['Invite', 'Canceled'],
    ]);
  });

  it('tells the last refusal, and who gave up', () => {
    const { register } = setUp();
    const [anna, laptop, mobile] = [
      register('Anna'),
      register('Jonas', 'laptop'),
      register('Jonas', 'mobile'),
    ];
    anna.dial('141');
    // Another phone still rings, so Anna hears nothing of this refusal. The next one leaves none
    // ringing, and its reason is the one she gets.
    laptop.say(laptop.heard[0]!.dialogId, { signalType: 'Bye', closedReason: 'Declined' });
    expect(anna.told()).toEqual(['Ringing']);
    mobile.say(mobile.heard[0]!.dialogId, { signalType: 'Bye', closedReason: 'Busy' });
    expect(anna.told()).toEqual(['Busy']);

    const { dialogId } = anna.dial('141');
    anna.say(dialogId, { signalType: 'Bye' });
    // The first Invite is from the earlier call. The mobile's own Bye isn't sent back to it, so no
    // Busy stands between the two.
    expect(mobile.told()).toEqual(['Invite', 'Invite', 'Canceled']);
  });
});

describe('an open call', () => {
  it('shows each side who holds it', () => {
    const { anna, jonas, annas, jonases } = setUp().talk();
    anna.say(annas, { signalType: 'Invite', sdp: sdpOf('a', 'inactive') });
    expect(jonas.heard[0]?.sdp).toBe(sdpOf('a', 'sendonly'));
    jonas.say(jonases, { signalType: 'Ok', sdp: sdpOf('j', 'recvonly') });
    // Jonas offers recvonly, but Anna is the one who holds, so her answer is turned to inactive.
    expect(anna.heard.splice(0)[0]?.sdp).toBe(sdpOf('j', 'inactive'));

    // Who is held may change something, too, and is still held then.
    jonas.say(jonases, { signalType: 'Invite', sdp: sdpOf('j2') });
    // Now Anna only answers, but her inactive still counts as a hold, and Jonas is shown sendonly.
    anna.say(annas, { signalType: 'Ok', sdp: sdpOf('a2', 'inactive') });
    expect(jonas.heard.at(-1)?.sdp).toBe(sdpOf('a2', 'sendonly'));
  });

  it('tells the lists also of who holds it by an answer', () => {
    const { engine, talk } = setUp();
    const { anna, jonas, annas, jonases } = talk();
    anna.say(annas, { signalType: 'Invite', sdp: sdpOf('a', 'inactive') });
    const holding: boolean[][] = [];
    // Listens only after Anna's proposal, so the single entry comes from the answer. Her leg was
    // already marked as holding.
    engine.onChange.on(({ legs }) => holding.push(legs.map((leg) => leg.holding)));
    jonas.say(jonases, { signalType: 'Ok', sdp: sdpOf('j', 'inactive') });
    expect(holding).toEqual([[true, true]]);
  });

  it('changes by one proposal at a time', () => {
    const { anna, jonas, annas, jonases } = setUp().talk();
    anna.say(annas, { signalType: 'Invite', sdp: sdpOf('a') });
    // The proposal is dropped although the response says success: Anna's is still open, and she
    // never hears of this one.
    expect(jonas.say(jonases, { signalType: 'Invite', sdp: sdpOf('j') })).toMatchObject({ success: true });
    expect([anna.told(), jonas.told()]).toEqual([[], ['Invite']]);
  });

  it('takes the next proposal while an answer waits for its candidates', () => {
    const { anna, jonas, annas, jonases } = setUp().talk();
    anna.say(annas, { signalType: 'Invite', sdp: sdpOf('a2') });
    jonas.say(jonases, { signalType: 'Ok', sdp: sdpOf('j2') }, 0);
    jonas.say(jonases, { signalType: 'Invite', sdp: sdpOf('j3') });
    // The proposal was kept until the answer had gone out, and only then began to wait for
    // candidates of its own. That takes a second pause.
    vi.advanceTimersByTime(510);
    expect(anna.told()).toEqual(['Ok', 'Invite']);
  });

  it('outlasts a lost line, but not for ever', () => {
    const { anna, jonas, annas } = setUp().talk();
    jonas.leave();
    vi.advanceTimersByTime(50_000);
    anna.say(annas, { signalType: 'Invite', sdp: sdpOf('a') });
    const leaveAgain = jonas.subscribe();
    vi.advanceTimersByTime(1);
    expect(jonas.told()).toEqual(['Invite']);

    leaveAgain();
    // Coming back ended the first wait, so a full one has to pass again. Phones then reports Jonas
    // as gone, and the engine hangs up his leg, which ends Anna's.
    vi.advanceTimersByTime(60_001);
    expect(anna.told()).toEqual(['Ended']);
  });

  it('loses no signal with a session that ends', () => {
    const { anna, jonas, annas } = setUp().talk();
    // The session is still subscribed but can't deliver, unlike after leave.
    jonas.line.open = false;
    anna.say(annas, { signalType: 'Invite', sdp: sdpOf('a') });
    jonas.line.open = true;
    jonas.subscribe('second');
    vi.advanceTimersByTime(1);
    expect(jonas.told()).toEqual(['Invite']);
  });

  it('moves to another device of the same person', () => {
    const { register, talk } = setUp();
    const { anna, jonas, annas, code } = talk();
    const mobile = register('Jonas', 'mobile');
    // The new leg takes the place of the old one in the same call and proposes its offer to Anna
    // at once. Her dialog stays the same.
    mobile.dial(`*898*${code}`, sdpOf('m'));
    expect([jonas.told(), anna.heard.at(-1)?.sdp]).toEqual([['Referred'], sdpOf('m')]);
    anna.say(annas, { signalType: 'Ok', sdp: sdpOf('a2') });
    expect(mobile.told()).toEqual(['Ok']);
  });

  it('can be left to two others', () => {
    const { engine, register, talk } = setUp();
    const { anna, jonas, annas } = talk();
    const lena = register('Lena');
    jonas.dial('120');
    lena.say(lena.heard[0]!.dialogId, { signalType: 'Ok', sdp: sdpOf('l') });
    // Legs come in the order they were added: first the one with Anna, then the one with Lena.
    const [one, two] = engine.legsOf(idOf('Jonas'));
    for (const phone of [anna, jonas, lena]) phone.told();

    engine.connect(one!, two!);
    vi.advanceTimersByTime(1);
    // Anna called and Lena was called, so Anna goes first and is asked for a new transport. Lena
    // hears nothing until Anna's proposal arrives.
    expect([jonas.told(), anna.told()]).toEqual([['Referred', 'Referred'], ['ChangeEndPoint']]);
    anna.say(annas, { signalType: 'Invite', sdp: sdpOf('a2') });
    expect(lena.heard[0]).toMatchObject({
      signalType: 'Invite',
      remote: { preferredDisplayName: 'Anna Berg' },
    });
  });
});

it('a call that rings elsewhere can be picked up', () => {
  const { register } = setUp();
  const [anna, jonas, nele] = [register('Anna'), register('Jonas'), register('Nele')];
  const { callId } = anna.dial('141');
  // Works only once the caller's offer is ready, which dial has waited for. Nele's phone then
  // rings as one more leg of the same call, and her Ok ends Jonas's.
  nele.dial(`*80*${callId?.split('_')[0]}`);
  nele.say(nele.heard[0]!.dialogId, { signalType: 'Ok', sdp: sdpOf('n') });
  expect([anna.told(), jonas.told()]).toEqual([
    ['Ringing', 'Ok'],
    ['Invite', 'AnsweredElsewhere'],
  ]);
});
