import { ActiveCallsListRequest, ActiveCallsListResponse } from '../../src/api/messages/active-calls';
import {
  CallActionConnectCallsResponse,
  CallActionErrorResponse,
  CallActionHangupResponse,
} from '../../src/api/messages/call-action-responses';
import { CallActionConnectCallsRequest, CallActionHangupRequest } from '../../src/api/messages/call-actions';
import {
  CallSendQueryContent,
  CallSendResponse,
  CallSubscribeQueryContent,
  CallSubscribeResponse,
  Invite,
} from '../../src/api/messages/call-signals';
import { SipPhone } from '../../src/api/messages/devices';
import type { Login } from '../company/logins';
import { type Handler, Refusal, requireLogin } from '../queries/exchange';
import type { Server } from '../server';
import type { Call } from './call';
import { describeCall } from './records';

const personOf = (login: Login) => login.account.user.userPersonId ?? 0;

/** How clients phone, and how they see and steer their calls. */
export function callPaths(server: Server): [string, Handler][] {
  return [
    ['/call/subscribe', subscribe(server)],
    ['/call/send', send(server)],
    ['/call/list', list(server)],
    ['/call/action', act(server)],
  ];
}

const subscribe =
  ({ calls, company }: Server): Handler =>
  (content, exchange) => {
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
    const registeredDeviceIds = (content.registerForDeviceIds ?? []).filter(
      (id) => id !== undefined && own.includes(id),
    );
    const loginId = `login-${login.account.user.userName}-${exchange.asker.installation ?? login.id}`;
    if (exchange.subscribe) {
      const party = calls.directory.partyOf(personId);
      const deviceIds = registeredDeviceIds as number[];
      exchange.onEnd(
        calls.phones.register({ loginId, personId, party, deviceIds }, (signal) => exchange.answer(signal)),
      );
    }
    return CallSubscribeResponse.of({
      loginId,
      supported: true,
      registeredDeviceIds,
      appDeviceIds: own,
      devices,
      videoAllowed: true,
      videoAndScreenAllowed: true,
      dataAllowed: true,
    });
  };

const send =
  ({ calls }: Server): Handler =>
  (content, { asker }) => {
    if (!(content instanceof Invite || content instanceof CallSendQueryContent)) {
      throw new Refusal('INVALID_QUERY', 'This is no signal.');
    }
    const phone = calls.phones.find(content.loginId, personOf(requireLogin(asker)));
    if (!phone) return CallSendResponse.of({ errorMessage: 'This phone is not registered' });
    return content instanceof Invite ? calls.invite(phone, content) : calls.send(phone, content);
  };

const list =
  ({ calls, clock }: Server): Handler =>
  (content, exchange) => {
    const { mine, personIds } =
      content instanceof ActiveCallsListRequest ? content : new ActiveCallsListRequest();
    const viewerId = personOf(requireLogin(exchange.asker));
    const wanted = new Set(mine || !personIds?.length ? [viewerId] : personIds);
    const concerns = ({ legs }: Call) => legs.some(({ phone }) => wanted.has(phone.personId));
    const respond = (fields: Partial<ActiveCallsListResponse>) =>
      ActiveCallsListResponse.of({ serverTime: clock.now(), ...fields });

    if (exchange.subscribe) {
      const stop = calls.onChange.on((call) => {
        if (!concerns(call)) return;
        exchange.answer(respond({ updated: [describeCall(call, viewerId)] }));
        if (call.endTime) clock.after(1000, () => exchange.answer(respond({ removedCallIds: [call.id] })));
      });
      exchange.onEnd(stop);
    }
    return respond({
      full: calls
        .all()
        .filter(concerns)
        .map((call) => describeCall(call, viewerId)),
    });
  };

const act =
  ({ calls }: Server): Handler =>
  (content, { asker }) => {
    const personId = personOf(requireLogin(asker));
    const ownLeg = (callId: string | undefined) =>
      calls.legsOf(personId).find((leg) => leg.call.id === callId);
    if (content instanceof CallActionHangupRequest) {
      const leg = ownLeg(content.callId);
      if (leg) calls.terminate(leg, content.onlyReject ? 'Declined' : 'Ended');
      return leg ? CallActionHangupResponse.of({ initiated: true }) : noSuchCall;
    }
    if (content instanceof CallActionConnectCallsRequest) {
      const [one, two] = [ownLeg(content.callId1), ownLeg(content.callId2)];
      if (!one?.other || !two?.other) return noSuchCall;
      calls.connect(one, two);
      return CallActionConnectCallsResponse.of({ initiated: true });
    }
    return CallActionErrorResponse.of({ errorMessage: 'The practice server cannot do this yet' });
  };

const noSuchCall = CallActionErrorResponse.of({ errorMessage: 'There is no such call' });
