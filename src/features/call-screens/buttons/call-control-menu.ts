import { afterNextRender, Injectable, Injector, inject, signal } from '@angular/core';
import { EMPTY, firstValueFrom, mergeMap, timeout } from 'rxjs';
import {
  type Call,
  callHasCallId,
  canDissolveConference,
  canEndConference,
  otherParty,
} from '#features/calls/contract/call-model';
import { CallControlService } from '#features/calls/contract/calls';
import { OpenActiveCallsService } from '#features/calls/contract/open-active-calls';
import { dialCardApp } from '#features/people/contract/dial-card';
import { TimelineOpenService } from '#features/timeline/contract/open';
import type { MediaStreamType } from '#features/webrtc/contract/media';
import { OsIntegrationService } from '#host/contract/os-integration';
import { WindowKeyboard } from '#ui/frame/contract/keyboard';
import { LayoutManager } from '#ui/frame/contract/layout';
import type { NotificationText } from '#ui/frame/contract/notification';
import { NotificationService } from '#ui/frame/contract/notifications';
import { RightsService } from '#ui/frame/contract/rights';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { Failures } from '#ui/frame/shared/request';
import { ConferenceChat } from '../conference/conference-chat';
import { Conferences } from '../conference/conferences';
import { ActiveCallControlsService } from '../contract/active-call-controls';
import { OpenPanels } from '../panels/open-panels';
import { CallPlaces } from '../places/call-places';
import { CallConsultations } from '../places/consultations';
import { CallTransfers } from '../places/transfers';
import { contactOf } from '../shared/call-state';
import {
  buttons,
  type CallButton,
  type CallButtonType,
  type CallEnding,
  type CallPanel,
  callEndings,
  reason,
} from './call-buttons';
import { canBecomeOne, partnersOf } from './partners';

/** By then, a call that was answered or declined is no longer ringing, unless it does so elsewhere. */
const settledMsecs = { Accept: 3000, Reject: 500 };

/** What the buttons of a call do, wherever they stand. */
@Injectable({ providedIn: 'root' })
export class CallControlMenu {
  readonly control = inject(CallControlService);
  private readonly notifications = inject(NotificationService);
  private readonly failures = new Failures(this.notifications);
  private readonly timelines = inject(TimelineOpenService);
  private readonly conferenceChat = inject(ConferenceChat);
  private readonly places = inject(CallPlaces);
  private readonly panels = inject(OpenPanels);
  private readonly conferences = inject(Conferences);
  private readonly transfers = inject(CallTransfers);
  private readonly consultations = inject(CallConsultations);
  private readonly screens = inject(OpenActiveCallsService);
  /** How the user wants to see calls. */
  readonly view = inject(ActiveCallControlsService);
  private readonly rights = inject(RightsService);
  private readonly mayShowVideo = this.rights.hasRight('VideoCalls');
  private readonly administrator = this.rights.hasRight('Administrator');
  private readonly cameras = inject(OsIntegrationService, { optional: true })?.mediaAccessVideo;
  private readonly cameraAccess = this.cameras && dataEventToSignal(this.cameras);

  private readonly keyboard = inject(WindowKeyboard, { optional: true });
  private readonly injector = inject(Injector);

  private readonly underWay = new Set<string>();

  /** Opens something, when the button alone can't say it all. */
  press(type: CallButtonType, pressed: Call): void {
    const { failure, handsOver, keeps, press }: CallButton = buttons[type];
    const call = (keeps && this.conferences.keptOf(pressed, keeps)) || pressed;
    const asks = (type === 'Connect' || type === 'Conference') && !this.onlyPartnerOf(call, type);
    if (typeof press === 'string' || asks) {
      this.panels.toggle(call, typeof press === 'string' ? press : (type as CallPanel));
      this.opensField();
      return;
    }
    const text = `call.${failure?.(call.callActionInfo) ?? type}.failed`;
    const action = [() => press(call, this), text] as const;
    void (handsOver ? this.once(`${type} ${call.callId}`, ...action) : this.run(...action));
  }

  /** What one types before it is drawn belongs to it as well. */
  opensField(): void {
    const drawn = new Promise<void>((read) => afterNextRender({ read }, { injector: this.injector }));
    this.keyboard?.waitFor(drawn);
  }

  async connect(a: Call, b: Call): Promise<boolean> {
    const begins = await this.control.connectCalls(a, b);
    if (begins) this.transfers.connected(a, b);
    return begins;
  }

  /** With one of its people, or with all; beside the call, where the user looks. */
  async chat(call: Call, personId?: number): Promise<unknown> {
    const area = this.places.onScreen()?.includes(call.callId) ? 'RightBar' : undefined;
    // There is nothing beside it in full screen.
    if (area) this.injector.get(LayoutManager).centerAppRef()?.fullScreen.set(false);
    if (call.conferenceId && personId === undefined) return this.conferenceChat.open(call, area);
    if (personId === undefined && otherParty(call)?.me) return this.timelines.openMyTimeline();
    const id = personId ?? otherParty(call)?.displayPersonId ?? 0;
    const opened = await this.timelines.openForPersonId(id, area);
    // Nothing takes the keyboard by itself beside the center.
    opened?.focus();
    return opened;
  }

  showContact(call: Call): unknown {
    const other = otherParty(call);
    const layout = this.injector.get(LayoutManager);
    return other && layout.openPopup(undefined, `card-${call.callId}`, dialCardApp, contactOf(other));
  }

  /** Large, with all that belongs to the call. */
  openScreen({ callId }: Call): void {
    this.view.pick(callId);
    this.screens.openActiveCalls('NotificationAppSelectCall');
  }

  /** Not while the system keeps the camera from this application. */
  canAcceptWithVideo({ callActionInfo: { canAccept, canAcceptWithVideo } }: Call): boolean {
    return canAccept && canAcceptWithVideo && this.mayShowVideo && this.cameraAccess?.() !== 'Denied';
  }

  private readonly answered = signal<ReadonlySet<string>>(new Set());

  /** Its line takes a moment, or waits for the microphone; who clicks twice is not to meet another button. */
  isAnswering({ callActionInfo, callId, personalCallDirection, state }: Call): boolean {
    const isIncoming = state === 'Ringing' && personalCallDirection === 'Target';
    return isIncoming && (callActionInfo.currentWebRtcCall || this.answered().has(callId));
  }

  async acceptCall(call: Call, type: MediaStreamType = 'Audio'): Promise<boolean> {
    const { callId } = call;
    this.answered.update((ids) => new Set([...ids, callId]));
    const forget = () => this.answered.update((ids) => new Set([...ids].filter((id) => id !== callId)));
    const done = await this.once(
      `Accept ${callId}`,
      () => this.control.accept(call, reason, type),
      'call.accept.failed',
    );
    if (done) setTimeout(forget, settledMsecs.Accept);
    else forget();
    return done;
  }

  /** From another phone of the user, by no longer asking anybody else. */
  takeBack(call: Call): void {
    const target = call.callActionInfo.canUnhold ? undefined : this.transfers.ringsFor(call);
    if (target) void this.end(target);
    else this.press('ToggleHold', call);
  }

  /** With more than one, the user is asked; a call on its way to somebody else is first taken back. */
  endingsOf(call: Call): readonly CallEnding[] {
    if (!call.conferenceId && this.transfers.canTakeBack(call)) return [];
    const [record] = call.calls;
    const runs = !!record && call.status !== 'Closed';
    return callEndings(call, {
      endsAll: runs && canEndConference(record, [call.caller, call.callee], this.administrator),
      dissolves: canDissolveConference(call.conferenceId, this.places.calls()),
    });
  }

  /** Without a choice of the user, in the way that leaves the others alone. */
  end(call: Call, way?: CallEnding): Promise<boolean> {
    const failure = call.callActionInfo.canReject ? 'call.reject.failed' : 'call.hangup.failed';
    return this.run(() => {
      if (way === 'EndConference') return this.control.terminateConference(call.conferenceId ?? '');
      if (way === 'DissolveConference') return this.control.dissolveConference(call.conferenceId ?? '');
      return call.callActionInfo.canReject ? this.decline(call) : this.control.hangup(call, reason);
    }, failure);
  }

  /** First here, and then on the user's other devices, where it would go on ringing; the server tells of them later. */
  private async decline(call: Call): Promise<boolean> {
    const reject = (one: Call) => this.control.reject(one, 'UserDecline', reason);
    const done = await reject(call);
    if (!done || !call.onThisDevice) return done;
    const ringsElsewhere = (one: Call) =>
      callHasCallId(one, call.callId) && one.status === 'Connecting' && !one.onThisDevice;
    const ringing = this.control.ownActiveCalls.observe().pipe(
      mergeMap(({ calls }) => calls.filter(ringsElsewhere)),
      timeout({ first: settledMsecs.Reject, with: () => EMPTY }),
    );
    const other = await firstValueFrom(ringing, { defaultValue: undefined });
    return !other || reject(other);
  }

  /** A double click does the same once: the second time it would fail, or call again. */
  async once(what: string, ...rest: Parameters<typeof this.run>): Promise<boolean> {
    if (this.underWay.has(what)) return false;
    this.underWay.add(what);
    try {
      return await this.run(...rest);
    } finally {
      this.underWay.delete(what);
    }
  }

  /** A refusal is said, too: nothing a user presses may just do nothing. */
  async run(action: () => unknown, failure?: NotificationText | string): Promise<boolean> {
    try {
      if ((await action()) !== false) {
        // What has no text of its own may have been about something else.
        if (failure) this.failures.takeBack(failure);
        return true;
      }
      this.notifications.publishWarn([{ key: 'callCard.refused' }]);
    } catch (error) {
      this.failures.tell(error, failure ?? 'callCard.failed');
    }
    return false;
  }

  /** With at least one of the user's other calls. */
  canConnect(call: Call, calls = this.places.calls()): boolean {
    return this.control.canConnect(call, partnersOf(call, 'Connect', calls));
  }

  /** With several, the user is asked, unless they have asked somebody about the call. */
  onlyPartnerOf(call: Call, way: 'Connect' | 'Conference'): Call | undefined {
    const asked = way === 'Connect' ? this.consultations.otherOf(call) : undefined;
    if (asked && canBecomeOne(call, asked)) return asked;
    const [partner, another] = partnersOf(call, way, this.control.ownActiveCalls.value?.calls);
    return another ? undefined : partner;
  }
}
