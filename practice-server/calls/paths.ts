/*
 * Maps the paths for calls to their handlers and contains two of them: one registers a client as a
 * phone, the other takes its signals. Subscribing comes first, as it yields the loginId that each
 * later signal has to carry. Signals from the server travel back over the subscription, through
 * the line that is handed to the phones. Faults set on the server change what a client is told it
 * can do, or make its signals fail.
 */
import {
  CallSendQueryContent,
  CallSendResponse,
  type CallSignal,
  CallSubscribeQueryContent,
  CallSubscribeResponse,
  GuestInvite,
  Invite,
} from '#api/messages/call-signals';
import { SipPhone } from '#api/messages/devices';
import type { PersonPhoneStatusUpdate } from '#api/messages/phone-status';
import type { Login } from '../company/logins';
import { setPhoneState } from '../company/phone-states';
import { type Handler, Refusal, requireLogin } from '../queries/exchange';
import type { Server } from '../server';
import { act } from './actions';
import { guestPhone } from './guests';
import { saveJournal } from './journal';
import { list } from './list';

/**
 * Zero stands for a login without a person, and guests are registered under it too.
 */
const personOf = (login: Login) => login.account.user.userPersonId ?? 0;

/** How clients phone, and how they see and steer their calls. */
export function callPaths(server: Server): [string, Handler][] {
  return [
    ['/call/subscribe', subscribe(server)],
    ['/guest/call/subscribe', guestPhone(server)],
    ['/call/send', send(server)],
    ['/call/list', list(server)],
    ['/call/action', act(server)],
    ['/call/journal', saveJournal(server)],
  ];
}

const subscribe =
  (server: Server): Handler =>
  (content, exchange) => {
    const { calls, clients, clock, company, faults, logins } = server;
    if (!(content instanceof CallSubscribeQueryContent)) throw new Refusal('INVALID_QUERY', 'Which phones?');
    const login = requireLogin(exchange.asker);
    const personId = personOf(login);
    const devices = company
      .all('Device')
      .filter(
        (device) => device instanceof SipPhone && device.appDevice && device.personId === personId,
      ) as SipPhone[];
    if (!devices.length) {
      exchange.refuse('No sipphones');
      return undefined;
    }

    const own = devices.map(({ id }) => id);
    // Only the user's own phones are registered: asked for 4 and 9 while owning 4 and 5, the
    // client gets 4.
    const registeredDeviceIds = (content.registerForDeviceIds ?? []).filter(
      (id) => id !== undefined && own.includes(id),
    );
    // The installation stays the same when a client subscribes anew, so it finds its former phone
    // with the calls on it; without one, the login has to do.
    const loginId = `login-${login.account.user.userName}-${exchange.asker.installation ?? login.id}`;
    // Without a subscription there is no line to push to, so the client only learns about its
    // devices. With one but no registered device, it is a phone that can call but doesn't ring.
    if (exchange.subscribe) {
      const party = calls.directory.partyOf(personId);
      const deviceIds = registeredDeviceIds as number[];
      const session = exchange.asker.uuid;
      const line = {
        session,
        push: (signal: CallSignal) => exchange.answer(signal),
        isOpen: () => clients.find(session)?.session.connected ?? false,
        // Asked when the line ends: after a logout, the phone goes at once instead of being kept
        // for a minute.
        isOver: () => !logins.find(login.key),
      };
      const phones = company.get('PersonPhoneStatus', personId) as PersonPhoneStatusUpdate | undefined;
      // Calls reach everybody who has a phone in the browser, whatever is on the desk.
      if (deviceIds.length && !phones?.online)
        setPhoneState(company, { id: personId }, { online: true }, clock.now());
      // Registering happens at once; what it returns runs at the end of the subscription and does
      // nothing if a newer line has taken over.
      exchange.onEnd(calls.phones.register({ loginId, personId, party, deviceIds, direct: true }, line));
    }
    return CallSubscribeResponse.of({
      loginId,
      supported: faults.phones.supported,
      registeredDeviceIds,
      appDeviceIds: own,
      devices,
      videoAllowed: faults.phones.video,
      videoAndScreenAllowed: faults.phones.video && faults.phones.screen,
      dataAllowed: true,
    });
  };

const send =
  ({ calls, faults, invitations }: Server): Handler =>
  (given, { asker }) => {
    const targetNumber = invitations.numberOf(asker.invitation);
    const isGuest = !asker.login && targetNumber;
    // The number of the invitation comes last and so replaces any that the guest has sent along.
    const content = given instanceof GuestInvite ? Invite.of({ ...given, targetNumber }) : given;
    if (!(content instanceof Invite || content instanceof CallSendQueryContent)) {
      throw new Refusal('INVALID_QUERY', 'This is no signal.');
    }
    // The phone must belong to whoever asks: guests are looked up under person 0, everybody else
    // under their login, without which the request is refused.
    const phone = calls.phones.find(content.loginId, isGuest ? 0 : personOf(requireLogin(asker)));
    // Candidates go through: a client is only told that what it wants is not possible.
    const isSignal = content instanceof Invite || content.callSignal;
    // Counts down with each signal: set to 2, the next two are refused and the third goes through.
    if (isSignal && faults.signalsToRefuse > 0) {
      faults.signalsToRefuse--;
      return CallSendResponse.of({ errorMessage: 'Refused for a test' });
    }
    // Told in a regular response, not as a refusal of the request, like the failure for a test
    // above.
    if (!phone) return CallSendResponse.of({ errorMessage: 'This phone is not registered' });
    return content instanceof Invite ? calls.invite(phone, content) : calls.send(phone, content);
  };
