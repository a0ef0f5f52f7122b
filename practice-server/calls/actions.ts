/*
 * Steers calls on behalf of a logged-in user: each request gets its own Actions object, which
 * picks a branch by the request's class, works on the call engine or dials with a quiet phone, and
 * returns the matching response. The user's part in a call is looked up by person and call id, and
 * leg refuses when there is none. Helpers throw Refused to stop a request at whatever depth, and
 * act turns that into an error response. A response only says that the action has begun; answers
 * and time limits are dealt with later, in callbacks.
 */
import {
  CallActionConferenceCallResponse,
  CallActionConnectCallsResponse,
  CallActionErrorResponse,
  CallActionForwardCallResponse,
  CallActionHangupResponse,
  CallActionInitiateCallResponse,
  CallActionLiveTranscribeResponse,
  CallActionMuteResponse,
  CallActionPickupCallResponse,
  CallActionRecordResponse,
} from '#api/messages/call-action-responses';
import {
  CallActionConferenceCallRequest,
  CallActionConnectCallsRequest,
  CallActionForwardCallRequest,
  CallActionHangupRequest,
  CallActionInitiateCallRequest,
  CallActionLiveTranscribeRequest,
  CallActionMuteRequest,
  CallActionPickupCallRequest,
  CallActionRecordRequest,
  type DialoutSettings,
} from '#api/messages/call-actions';
import { CallParty } from '#api/messages/call-signals';
import type { Content } from '#api/messages/envelope';
import { phoneId } from '../company/ids';
import { wordsIn } from '../entities/words';
import { type Handler, requireLogin } from '../queries/exchange';
import type { Server } from '../server';
import { type Call, type Leg, ringingLegs, shortId, takenAs } from './call';
import { voiceMail, voiceMailNumber } from './directory';
import type { QuietPhone } from './quiet-phone';
import { partyOf } from './signals';

/** What the user is told when an action is refused. */
class Refused extends Error {}

interface Where {
  readonly targetNumber?: string;
  readonly targetPersonId?: number;
  readonly targetRouteId?: number;
}

/** Calls are steered from here when the client itself is not the phone. */
export const act =
  (server: Server): Handler =>
  (content, { asker }) => {
    // This stands outside the try, so a missing login leaves the handler as its own error and not
    // as a refused action.
    const { role, user } = requireLogin(asker).account;
    try {
      const say = wordsIn(asker.language);
      return new Actions(server, user.userPersonId ?? 0, role === 'admin', say).take(content);
    } catch (error) {
      if (error instanceof Refused) return CallActionErrorResponse.of({ errorMessage: error.message });
      throw error;
    }
  };

class Actions {
  constructor(
    private readonly server: Server,
    private readonly personId: number,
    private readonly isAdmin: boolean,
    private readonly say: ReturnType<typeof wordsIn>,
  ) {}

  take(request: Content | undefined): Content {
    const initiated = { initiated: true };
    if (request instanceof CallActionInitiateCallRequest) {
      this.initiate(request);
      return CallActionInitiateCallResponse.of(initiated);
    }
    if (request instanceof CallActionHangupRequest) {
      this.hangUp(request);
      return CallActionHangupResponse.of(initiated);
    }
    if (request instanceof CallActionPickupCallRequest) {
      // The call still rings for somebody else, so it is not looked up among the user's own legs.
      // The dial code takes the id up to the first underscore: 17_2 is dialled as *80*17.
      this.ownPhone(request.dialoutSettings).dial(`*80*${shortId(request.callId)}`);
      return CallActionPickupCallResponse.of(initiated);
    }
    if (request instanceof CallActionForwardCallRequest) {
      this.forward(request);
      return CallActionForwardCallResponse.of({ ...initiated, targetNumber: request.targetNumber });
    }
    if (request instanceof CallActionConnectCallsRequest) {
      this.server.calls.connect(this.leg(request.callId1), this.leg(request.callId2));
      return CallActionConnectCallsResponse.of(initiated);
    }
    if (request instanceof CallActionMuteRequest) {
      this.mute(request);
      return CallActionMuteResponse.of(initiated);
    }
    if (request instanceof CallActionRecordRequest) {
      this.server.calls.update(this.leg(request.callId).call, { recording: request.enable });
      return CallActionRecordResponse.of(initiated);
    }
    if (request instanceof CallActionLiveTranscribeRequest) {
      this.server.calls.update(this.leg(request.callId).call, { transcribing: request.enable });
      return CallActionLiveTranscribeResponse.of(initiated);
    }
    if (request instanceof CallActionConferenceCallRequest) {
      this.confer(request);
      return CallActionConferenceCallResponse.of(initiated);
    }
    throw new Refused('The practice server cannot do this');
  }

  private initiate({ dialoutSettings, ...where }: CallActionInitiateCallRequest): void {
    // An announcement is played to the number that would otherwise be the user's own phone.
    const announces = where.targetNumber?.startsWith('MediaFile');
    const number = announces ? dialoutSettings?.dialoutNumber : this.numberOf(where);
    // Both ways can end without a number: dialoutNumber may be missing, and numberOf gives an
    // empty string when it finds nothing.
    if (!number) throw new Refused('There is no number to call');
    const phone = announces
      ? this.server.deskPhones.elsewhere(this.personId)
      : this.ownPhone(dialoutSettings);
    phone.dial(number);
  }

  private hangUp({ callId, onlyReject, terminateAllRelatedCalls }: CallActionHangupRequest): void {
    const { call } = this.leg(callId);
    // The user may have several legs in one call, and all of them end. With onlyReject just the
    // ringing ones do, so a call that is already open stays as it is.
    const own = this.ownLegs(callId).filter(({ state }) => !onlyReject || state === 'ringing');
    const { calls } = this.server;
    // Without the check for a conference id, two calls that are in no conference would count as
    // related, since undefined equals undefined, and endAll would end them too.
    const isRelated = (other: Call) =>
      other === call || (!!call.conferenceId && other.conferenceId === call.conferenceId);
    if (terminateAllRelatedCalls) calls.endAll(calls.all().filter(isRelated));
    else for (const leg of own) calls.terminate(leg, onlyReject ? 'Declined' : 'Ended');
  }

  private mute({ callId, endPointIds = [], muteAction }: CallActionMuteRequest): void {
    // Two flags are read from one action: DisableSendAudio gives silent and speaks, so cannotSpeak
    // becomes true; EnableReceiveAudio gives neither, so cannotHear becomes false.
    const silent = muteAction === 'DisableSendAudio' || muteAction === 'DisableReceiveAudio';
    const speaks = muteAction === 'DisableSendAudio' || muteAction === 'EnableSendAudio';
    const { calls } = this.server;
    // The search covers all calls, because an administrator may silence members of a conference
    // without being in it. An unknown id leaves no members, and leg then refuses it.
    const { conferenceId } = calls.all().find(({ id }) => id === callId) ?? {};
    const members = conferenceId ? calls.membersOf(conferenceId) : [];
    // Whoever has begun a conference may silence the others in it.
    const leads = this.isAdmin || members.some(({ call }) => call.conferenceOwnerId === this.personId);
    // This is false for somebody who doesn't lead and undefined when no end point matches; in both
    // cases the user's own leg is muted instead.
    const member = leads && members.find(({ endPointId }) => endPointIds.includes(endPointId));
    const leg = member || this.leg(callId);
    // Somebody who has merged calls may go on in another of them.
    for (const one of calls.together(leg)) {
      Object.assign(one, { [speaks ? 'cannotSpeak' : 'cannotHear']: silent });
      calls.update(one.call);
    }
  }

  private forward(request: CallActionForwardCallRequest): void {
    const { calls, deskPhones, clock } = this.server;
    const leg = this.leg(request.callId);
    if (request.targetPersonId === this.personId && leg.state === 'open') {
      this.ownPhone(request.dialoutSettings).dial(`*898*${shortId(request.callId)}`);
      return;
    }
    const number = request.targetAnsweringMachine ? voiceMailNumber : this.numberOf(request);
    // The voice mail number is found here too, so an open call can be sent there by dialling it
    // like other numbers.
    const target = calls.directory.find(number);
    const { forwardBackOnIdleMsec: backAfter = 0, ignoreDnd: ignoresDnd } = request.callForwardSettings ?? {};
    // Zero or no time means that the call doesn't come back; 20000 brings it back after twenty
    // seconds.
    const comeBack = (bring: () => void) => backAfter > 0 && clock.after(backAfter, bring);
    if (leg.state === 'ringing' && request.targetAnsweringMachine) {
      // The voice box answers after 0 ms, not after the usual 4000 of an outside phone.
      calls.redirect(leg, voiceMail, [deskPhones.outside(voiceMail, 0).phone]);
    } else if (!target) {
      throw new Refused('There is nobody with this number');
    } else if (leg.state === 'ringing') {
      // The call is kept for the timer, not the leg, as other phones ring after the redirect.
      const { call } = leg;
      calls.redirect(leg, target.party, calls.phonesOf(target, ignoresDnd));
      comeBack(() => {
        // The timer runs even if the call was answered or sent on meanwhile. So a leg must still
        // be ringing, and the target must be the very object that this forward has set.
        const [ringing] = ringingLegs(call);
        if (ringing && call.target === target.party)
          calls.redirect(
            ringing,
            calls.directory.partyOf(this.personId),
            calls.phones.of(this.personId),
            'Canceled',
          );
      });
    } else {
      // The user stays in the call until somebody answers.
      const passedOn = !leg.call.conferenceId && leg.other ? partyOf(leg.other) : undefined;
      // In a conference, or with nobody at the other end, passedOn is undefined; the scout then
      // calls as the user, and there is no sender to name.
      const sentBy = passedOn && takenAs(leg);
      const scout = deskPhones.elsewhere(this.personId, passedOn, { sentBy, ignoresDnd });
      // If the user's leg ends before anybody answers, there is nothing left to pass on, and the
      // scout hangs up.
      const stop = calls.onChange.on(() => {
        if (leg.state !== 'ended') return;
        stop();
        scout.hangUp();
      });
      const callId = scout.dial(number, () => {
        // The watcher has to go first: what follows can end the user's leg, and the watcher would
        // then hang up the scout that has just been answered.
        stop();
        const second = this.ownLegs(callId).find(({ phone }) => phone === scout.phone);
        // Read only now, since the call may have joined or left a conference while the other phone
        // rang.
        const { conferenceId, conferenceOwnerId } = leg.call;
        if (second && conferenceId) {
          // They take the user's place among the others.
          calls.joinConference(second.call, conferenceId, conferenceOwnerId);
          for (const one of calls.together(leg)) calls.terminate(one, 'Referred');
        } else if (second) calls.connect(leg, second);
      });
      // Nothing has to be brought back here, as the user never left the call; it is enough to give
      // up an attempt that is still dialling.
      comeBack(() => this.ownLegs(callId).some(({ state }) => state === 'dialling') && scout.hangUp());
    }
  }

  private confer(request: CallActionConferenceCallRequest): void {
    const { action, existingConferenceId, endPoints = [], terminateEndPoints = [] } = request;
    const { calls } = this.server;
    const callIds = new Set(endPoints.map((endPoint) => endPoint?.callId));
    const concerned = calls
      .all()
      .filter(({ id, conferenceId }) =>
        action === 'TerminateConference' ? conferenceId === existingConferenceId : callIds.has(id),
      );
    // A new conference is named after the first of its calls in the engine's order: a call with
    // the id 17_2 gives adhoc-17_2.
    const conferenceId = existingConferenceId ?? `adhoc-${concerned[0]?.id}`;
    // A conference that exists keeps its owner, whoever adds calls to it; a new one belongs to the
    // user.
    const known = calls.all().find((call) => call.conferenceId === conferenceId);
    const conferenceOwnerId = known?.conferenceOwnerId ?? this.personId;
    if (action === 'TerminateConference') calls.endAll(concerned);
    const named = new Set(endPoints.map((endPoint) => endPoint?.endPointId));
    for (const call of concerned) {
      const leaving = call.legs.filter(({ endPointId }) => named.has(endPointId));
      if (action === 'Join') calls.joinConference(call, conferenceId, conferenceOwnerId);
      // The user's own calls go on without the conference; others are sent away.
      else if (leaving.some(({ phone }) => phone.personId === this.personId)) calls.joinConference(call);
      else for (const leg of leaving) calls.terminate(leg, 'Ended');
    }
    if (action !== 'Join') return;
    // One person takes part with one phone; that holds all but one of its calls, so that they can be parted again.
    const own = calls.legsOf(this.personId).filter(({ call }) => call.conferenceId === conferenceId);
    // If none of the user's own end points is named, this is undefined and the loop below ends
    // nothing.
    const staying = own.find(({ endPointId }) => named.has(endPointId));
    const ended = new Set(terminateEndPoints.map((endPoint) => endPoint?.endPointId));
    for (const leg of own)
      if (staying && leg.phone !== staying.phone && ended.has(leg.endPointId))
        calls.terminate(leg, 'Referred');
  }

  /** The device that the user has chosen to call from, or the phone on the desk. */
  private ownPhone(settings: DialoutSettings | undefined): QuietPhone {
    const { deskPhones, calls } = this.server;
    if (settings?.dialoutNumberActive && settings.dialoutNumber) {
      const own = calls.directory.partyOf(this.personId);
      // Name and line stay those of the user; only the number is replaced.
      const party = CallParty.of({ ...own, preferredNumber: settings.dialoutNumber });
      return deskPhones.elsewhere(this.personId, party);
    }
    const { dialoutDeviceId: chosen } = settings ?? {};
    const deviceId = chosen || phoneId({ id: this.personId });
    const device = this.server.company.get('Device', deviceId) as { readonly personId?: number } | undefined;
    // An unknown device is refused like that of a colleague. The check must come before
    // deskPhones.of, which creates a phone for whatever device id it is given.
    if (device?.personId !== this.personId) {
      const missing = this.say(
        'Ihnen ist noch kein Telefon zugeordnet. Das kann Ihre Administration tun.',
        'You have no phone yet. Your administrators can set one up.',
      );
      throw new Refused(chosen ? 'This is not one of your phones' : missing);
    }
    return deskPhones.of(this.personId, deviceId);
  }

  /**
   * A given number wins over person and route. The result is empty, never undefined, when nothing
   * is found, and callers have to deal with that.
   */
  private numberOf({ targetNumber, targetPersonId, targetRouteId }: Where): string {
    const { directory } = this.server.calls;
    return targetNumber || directory.numberOf({ personId: targetPersonId, routeId: targetRouteId }) || '';
  }

  private leg(callId: string | undefined): Leg {
    const [leg] = this.ownLegs(callId);
    if (!leg) throw new Refused('There is no such call');
    return leg;
  }

  private ownLegs(callId: string | undefined): Leg[] {
    const legs = this.server.calls.legsOf(this.personId).filter(({ call }) => call.id === callId);
    // Open legs come first, so that leg picks the phone on which the user talks over one that
    // merely rings. The filter has made a new array, so sorting leaves the engine's order alone.
    return legs.sort((a, b) => Number(b.state === 'open') - Number(a.state === 'open'));
  }
}
