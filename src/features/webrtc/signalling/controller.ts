import type { Observable } from 'rxjs';
import { EMPTY } from 'rxjs';
import type { DataChannelMessage } from '#api/channel/messages';
import type { WebRtcClientService } from '#api/clients/functions';
import type { Data, Fields, SipPhone } from '#api/contract/messages';
import { CallParty, CallSendResponse, type CallSignal } from '#api/messages/call-signals';
import type { Clock } from '#foundation/clock';
import { RejectionReason } from '#foundation/contract/errors';
import {
  EventDispatcher,
  type IDataEvent,
  type ISettableDataEvent,
  type Remover,
} from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import type { RemoteControlService } from '#host/contract/remote-control';
import {
  type CallMediaService,
  hasCamera,
  hasScreen,
  type MediaStreamType,
  mediaStreamType,
  type ScreenOptions,
  type UserMediaDevices,
  type UserMediaService,
} from '../contract/media';
import {
  type CallRegistration,
  type CallRejectReason,
  type CallStatsSample,
  type Keeping,
  type OutgoingCall,
  type ParticipantStatusUpdate,
  type PointerAction,
  type RemoteControlGrant,
  type RttMessageEntry,
  unnamedGuest,
  WebRtcCallControllerService,
  type WebRtcCallInfo,
} from '../contract/webrtc';
import { textKeyOf } from '../media/media-errors';
import { CallMonitor } from '../status/monitor';
import { AutomaticCalls } from './automatic-calls';
import { BorrowedPointer, pointerMessage } from './borrowed-pointer';
import { Calls } from './calls';
import { refusalOf } from './close-reasons';
import { openMissing, openWhatWorks } from './incomplete-media';
import { createInvitation } from './invitation';
import { callMemory, type LastKnownCall } from './last-known-calls';
import { Registration } from './registration';
import { ScreenControl } from './screen-control';
import { ServerLine } from './server-line';
import { SignalDispatch } from './signal-dispatch';
import { startLocalRecord } from './test-recording';
import type { WebRtcCallRecord } from './web-rtc-call-record';

export interface ControllerOptions {
  readonly client: WebRtcClientService;
  readonly clock: Clock;
  readonly userMedia: UserMediaService;
  readonly callMedia: CallMediaService;
  readonly userMediaDevices: IDataEvent<UserMediaDevices>;
  /** The user's pointer, which others may be allowed to handle; absent in browsers. */
  readonly pointer?: RemoteControlService;
  /** Some hosts bring a phone of their own, and want none from us. */
  readonly phoneAllowed?: boolean;
  readonly iceServers?: RTCIceServer[];
  /** Asks the networks on the way to let the packets of calls go first. */
  readonly urgent?: boolean;
  /** Offers developers a file with what was sent in each answered call. */
  readonly recordAndDownloadTestFileEnabled?: boolean;
  /** For phones, which have to know of a call before it is answered. */
  readonly beforeOpenCall?: (call: WebRtcCallInfo, video: boolean) => Promise<void>;
  readonly publishError: (titleKey: string, titleArgs: readonly string[]) => void;
  /** Somebody in the call wishes it; the user decides. */
  readonly askToStopCamera?: (stop: () => void) => void;
  /** Kept for error reports. */
  readonly lastKnownCalls?: ISettableDataEvent<readonly LastKnownCall[]>;
}

/** So long the end of a call may be on its way to who has just tried to answer it. */
const byeIsNear = 500;

const log = getLogger('WebRtcCallController');

export class WebRtcCallControllerServiceImpl extends WebRtcCallControllerService {
  private readonly registration: Registration;
  private readonly line: ServerLine;
  private readonly list: Calls;
  private readonly signals: SignalDispatch;
  private readonly automatic: AutomaticCalls;
  private readonly monitor: CallMonitor;
  private readonly screenControl: ScreenControl;
  private readonly borrowed = new BorrowedPointer();
  private readonly samples = new EventDispatcher<CallStatsSample>();
  readonly onCallStats = this.samples.expose();
  private readonly updateLastKnownCallId: ReturnType<typeof callMemory>;
  private readonly stopListening: Remover;

  constructor(private readonly options: ControllerOptions) {
    super();
    const { client, clock, phoneAllowed = true, iceServers, urgent } = options;
    this.updateLastKnownCallId = callMemory(options.lastKnownCalls, clock);
    this.screenControl = new ScreenControl(options.pointer);
    const onSignal = (signal: CallSignal) => this.signals.take(signal);
    this.registration = new Registration({ ...options, phoneAllowed, onSignal });
    this.line = new ServerLine(client, clock, () => this.loginId.value, onSignal);
    // Servers that answer every section on lines of its own are understood, too.
    const configuration = { iceServers, bundlePolicy: 'balanced', urgent } as const;
    const { line } = this;
    this.list = new Calls({
      ...options,
      line,
      configuration,
      onBegin: () => this.monitor.start(),
      lendsPointer: () => this.screenControl.possible,
      onEnd: (call) => {
        this.screenControl.withdraw(call.webrtcCallId);
        this.borrowed.giveBack(call.webrtcCallId);
        this.updateLastKnownCallId(call);
      },
      onMessage: ({ webrtcCallId, lastMediaStreamType: type }, message, sender) => {
        this.screenControl.take(webrtcCallId, message, sender);
        this.borrowed.take(webrtcCallId, message, sender);
        if (message.type !== 'RequestVideoStop' || !hasCamera(type)) return;
        this.options.askToStopCamera?.(() => void this.stopCamera(webrtcCallId));
      },
      // Nobody is to handle what is no longer to be seen.
      onOwnMedia: ({ webrtcCallId, lastMediaStreamType }) => {
        const grant = this.remoteControlGrant.value;
        if (grant?.webrtcCallId === webrtcCallId && !hasScreen(lastMediaStreamType)) {
          this.revokeRemoteControl(webrtcCallId, grant.participant, 0);
        }
      },
    });
    this.automatic = new AutomaticCalls(
      clock,
      (id) => this.answerCall(id, 'Audio'),
      () => this.registration.autoAnswerAllowed,
    );
    const shared = { ...options, line, calls: this.list };
    this.signals = new SignalDispatch({ ...shared, onRinging: (call) => this.automatic.take(call) });
    // After a silent line, also what answers an invitation that nobody waits for any more.
    this.stopListening = client.api.onQueryContentFromServer.on(({ content }) => {
      if (content instanceof CallSendResponse && content.signal?.signalType === 'Trying')
        this.signals.take(content.signal);
    });
    this.monitor = new CallMonitor({ ...shared, onSample: (sample) => this.samples.trigger(sample) });
  }

  get calls() {
    return this.list.list.expose();
  }
  get loginId() {
    return this.registration.loginId.expose();
  }
  get registeredDeviceIds() {
    return this.registration.registeredDeviceIds.expose();
  }
  get webRtcSettings() {
    return this.registration.settings.expose();
  }
  get remoteControlGrant() {
    return this.screenControl.grant;
  }
  get borrowedPointer() {
    return this.borrowed.owner;
  }
  get serverStatus() {
    return this.registration.serverStatus.expose();
  }

  checkServerSettings(): void {
    void this.registration.checkServer();
  }

  async registerIncomingCalls(registration: CallRegistration): Promise<boolean> {
    return this.registration.register(registration);
  }

  async unregisterIncomingCalls(): Promise<void> {
    this.registration.register({ deviceIds: [] });
  }

  registerGuestDevice(displayName = unnamedGuest): void {
    if (this.registration.registerGuest(displayName)) void this.options.userMedia.ensureMediaAccess();
  }

  async makeCall(from: Data<SipPhone>, outgoing: OutgoingCall): Promise<void> {
    const { targetNumber, dialledNumber = targetNumber, displayName, type } = outgoing;
    if (!this.isPossible(type)) {
      const shown = { titleKey: 'error.media.notPossible', hideReason: true };
      throw RejectionReason.from(`No calls with ${type}`, shown);
    }
    const call = this.list.create(true);
    call.callScreenCallId = outgoing.callScreenCallId;
    if (outgoing.muted) this.options.userMedia.setLocalMute(call.webrtcCallId, true);
    call.remote = CallParty.of({ preferredNumber: dialledNumber, preferredDisplayName: displayName });
    this.list.publish();
    try {
      // Ways to reach this client are found while the microphone is being opened.
      const [offer, open] = await Promise.all([
        call.negotiation.offer(type),
        call.media.openOrChangeUserMedia(type),
      ]);
      if (call.terminated) return;
      if (!open) throw RejectionReason.internal('Another call has the microphone');
      call.inviting = true;
      const invitation = createInvitation(from, outgoing, offer, this.registration.guestDeviceId);
      const { signal } = await this.line.invite(invitation);
      call.localOpen = this.options.clock.now();
      if (signal) this.signals.begin(call, signal);
      // Hung up while the server was being asked.
      if (call.terminated) await this.line.sendSignal(call, 'Bye');
    } catch (error) {
      // Who has hung up in the meantime needs no explanation.
      if (call.terminated) return;
      this.list.removeCall(call, 'MakeCallFailed');
      throw error;
    } finally {
      call.inviting = false;
      this.signals.release();
    }
  }

  canAnswer(webrtcCallId: number, type: MediaStreamType): boolean {
    return this.isPossible(type) && !!this.list.get(webrtcCallId)?.canAnswer(type);
  }

  async answerCall(webrtcCallId: number, type: MediaStreamType, shareScreenAudio = true): Promise<boolean> {
    const call = this.list.get(webrtcCallId);
    if (!call || !this.canAnswer(webrtcCallId, type) || this.isBeingAnswered(call)) return false;
    call.answering = true;
    const talk = this.list.all().find(({ media }) => media.currentStreams);
    try {
      await this.options.beforeOpenCall?.(call.info(), type !== 'Audio');
      if (!call.canAnswer(type)) return false;
      const complete = await this.openWhatWorks(call, type, { shareScreenAudio });
      if (!call.canAnswer(type)) return false;
      if (!complete) call.cleanUps.push(this.options.userMediaDevices.on(() => openMissing(call)));
      const refusal = await call.negotiation.takeOffer(call.invitation!);
      if (refusal) {
        call.media.close();
        // When another device was quicker, or the caller gave up, the server says so itself.
        await new Promise<void>((resolve) => this.options.clock.after(byeIsNear, resolve));
        if (call.terminated) return false;
        throw refusal;
      }
      this.open(call);
      this.list.publish();
      return true;
    } finally {
      call.answering = false;
      this.list.publish();
      if (talk && call.localOpen === undefined) await this.goOnWith(talk);
    }
  }

  /** It was only to wait for a call that has not come about. */
  private async goOnWith(talk: WebRtcCallRecord): Promise<void> {
    const isElsewhere = this.list.all().some(({ media }) => media.currentStreams);
    if (!talk.localHold || isElsewhere) return;
    const type = hasCamera(talk.lastMediaStreamType) ? 'Video' : 'Audio';
    await this.resume(talk.webrtcCallId, type).catch((error) => log.reason('Going back to a call', error)());
  }

  async reject(webrtcCallId: number, why: CallRejectReason | undefined, reason: string): Promise<boolean> {
    const call = this.list.get(webrtcCallId);
    if (!call?.rings || call.sendingHangupOrReject) return false;
    return this.sayGoodbye(call, { closedReason: refusalOf(why), closedReasonMessage: reason });
  }

  async hangup(webrtcCallId: number, reason: string): Promise<boolean> {
    const call = this.list.get(webrtcCallId);
    if (!call || call.terminated || call.sendingHangupOrReject) return false;
    return this.sayGoodbye(call, { closedReasonMessage: reason });
  }

  async hold(webrtcCallId: number): Promise<boolean> {
    const call = this.list.get(webrtcCallId);
    if (!call?.info().canHold) return false;
    call.media.close();
    call.negotiation.hold();
    return true;
  }

  canResume(webrtcCallId: number, type: MediaStreamType, forceScreenReselection = false): boolean {
    const call = this.list.get(webrtcCallId);
    const { availableMediaStreamTypes = [] } = this.webRtcSettings.value ?? {};
    if (!call?.open || call.sendingHangupOrReject || !availableMediaStreamTypes.includes(type)) return false;
    return call.localHold || call.lastMediaStreamType !== type || (forceScreenReselection && hasScreen(type));
  }

  async resume(webrtcCallId: number, type: MediaStreamType, options: ScreenOptions = {}): Promise<boolean> {
    const call = this.list.get(webrtcCallId);
    if (!call || !this.canResume(webrtcCallId, type, options.forceScreenReselection)) return false;
    const { lastMediaStreamType, localHold } = call;
    // The server can hold a call for the user, who then goes on sending the same.
    const sameMedia = localHold && !!call.media.currentStreams && lastMediaStreamType === type;
    // Whoever waits is to be heard, while a screen that could not be shared leaves the call on hold.
    if (localHold && !hasScreen(type)) await this.openWhatWorks(call, type, options);
    else await call.media.openOrChangeUserMedia(type, options);
    if (call.terminated) return false;
    if (sameMedia) call.negotiation.renew();
    this.updateLastKnownCallId(call);
    return true;
  }

  private async stopCamera(webrtcCallId: number): Promise<void> {
    const call = this.list.get(webrtcCallId);
    if (hasCamera(call?.lastMediaStreamType) && !call?.localHold)
      await this.resume(webrtcCallId, mediaStreamType(false, hasScreen(call?.lastMediaStreamType)));
  }

  sendDtmf(webrtcCallId: number, digits: string): void {
    this.list.get(webrtcCallId)?.negotiation.connection?.sendDtmf(digits);
  }

  async registerAutoAnswerCallId(callId: string, type: MediaStreamType): Promise<void> {
    this.automatic.expect(callId, this.list.all(), (id) => this.answerCall(id, type));
  }

  async registerAutoRejectCallId(callId: string, why: CallRejectReason, reason: string): Promise<void> {
    this.automatic.expect(callId, this.list.all(), (id) => this.reject(id, why, reason));
  }

  forgetAutoCallId(callId: string): void {
    this.automatic.forget(callId);
  }

  showKeeping(webrtcCallId: number, keeping: readonly Keeping[]): void {
    const call = this.list.get(webrtcCallId);
    if (call) this.list.showKeeping(call, keeping);
  }

  setRemoteMute(webrtcCallId: number, mute: boolean): boolean {
    const call = this.list.get(webrtcCallId);
    if (!call?.open) return false;
    call.remoteMute = mute;
    this.list.showMedia(call);
    return true;
  }

  observeParticipantStatus(webrtcCallId: number): Observable<ParticipantStatusUpdate> {
    return this.list.get(webrtcCallId)?.status.observe() ?? EMPTY;
  }

  requestAttention(webrtcCallId: number, raised: boolean): boolean {
    return this.tell(webrtcCallId, { type: raised ? 'RaiseHand' : 'LowerHand', participant: 0 });
  }

  sendEmotion(webrtcCallId: number, emotion: number): boolean {
    return this.tell(webrtcCallId, { type: 'EmotionDisplay', sender: 0, emotion });
  }

  sendVolumeOverride(webrtcCallId: number, participant: number, volume: number): boolean {
    return this.tell(webrtcCallId, { type: 'SetParticipantLocalVolume', participant, volume });
  }

  observeRttMessages(webrtcCallId: number): Observable<RttMessageEntry> {
    return this.list.get(webrtcCallId)?.status.observeTexts() ?? EMPTY;
  }

  sendRttMessage(webrtcCallId: number, openedAt: number, finished: boolean, text: string): boolean {
    const messageId = this.list.get(webrtcCallId)?.status.numberOfText(openedAt) ?? 0;
    return this.tell(webrtcCallId, {
      type: 'RttMessage',
      sender: 0,
      messageId,
      timestamp: openedAt,
      finished,
      text,
    });
  }

  async grantRemoteControl(grant: RemoteControlGrant): Promise<boolean> {
    const { webrtcCallId, participant } = grant;
    const call = this.list.get(webrtcCallId);
    if (!call?.open || !hasScreen(call.media.currentStreams?.type)) return false;
    if (!(await this.screenControl.allow(grant))) return false;
    call.status.updateParticipantStatus(participant, { requestingRemoteControl: false });
    return this.tell(webrtcCallId, { type: 'GrantControl', controller: participant, controllee: 0 });
  }

  revokeRemoteControl(webrtcCallId: number, controller: number, controllee: number): boolean {
    if (controllee) this.borrowed.giveBack(webrtcCallId, controllee);
    else {
      this.screenControl.withdraw(webrtcCallId, controller);
      this.list
        .get(webrtcCallId)
        ?.status.updateParticipantStatus(controller, { requestingRemoteControl: false });
    }
    return this.tell(webrtcCallId, { type: 'RevokeControl', controller, controllee });
  }

  requestRemoteControl(webrtcCallId: number, participant: number): boolean {
    this.borrowed.ask({ webrtcCallId, participant });
    return this.tell(webrtcCallId, { type: 'RequestControl', controller: 0, controllee: participant });
  }

  sendPointer(action: PointerAction): boolean {
    const owner = this.borrowed.owner.value;
    return !!owner && this.tell(owner.webrtcCallId, pointerMessage(action));
  }

  async getLocalAudioConstraints(webrtcCallId: number): Promise<MediaTrackConstraints | undefined> {
    return this.audioTrack(webrtcCallId)?.getConstraints();
  }

  async applyLocalAudioConstraints(webrtcCallId: number, wanted: MediaTrackConstraints): Promise<void> {
    await this.audioTrack(webrtcCallId)?.applyConstraints(wanted);
  }

  destroy(): void {
    this.stopListening();
    this.monitor.destroy();
    this.registration.destroy();
    for (const call of this.list.all()) this.list.removeCall(call, 'LocalHangup');
  }

  private open(call: WebRtcCallRecord): void {
    call.localOpen = this.options.clock.now();
    const track = this.audioTrack(call.webrtcCallId);
    if (track && this.options.recordAndDownloadTestFileEnabled) call.cleanUps.push(startLocalRecord(track));
  }

  /** Server and browser may allow no pictures; who has not heard of that yet may try. */
  private isPossible(type: MediaStreamType): boolean {
    const { serverSupport, availableMediaStreamTypes = [] } = this.webRtcSettings.value ?? {};
    return type === 'Audio' || !serverSupport || availableMediaStreamTypes.includes(type);
  }

  /** The user is told what doesn't. */
  private async openWhatWorks(
    call: WebRtcCallRecord,
    type: MediaStreamType,
    options: ScreenOptions,
  ): Promise<boolean> {
    const problem = await openWhatWorks(call, type, options);
    if (!problem || call.terminated) return !problem;
    log.reason(`${call.debugInfo} goes on with less than ${type}`, problem, { logErrorAsWarn: true })();
    this.options.publishError(textKeyOf(problem), []);
    return false;
  }

  /** A call can ring on several of the phones that this client is. */
  private isBeingAnswered({ callId }: WebRtcCallRecord): boolean {
    return this.list
      .all()
      .some((call) => call.callId === callId && !call.outbound && (call.answering || call.open));
  }

  /** The user is out of the call at once, whenever the server hears of it. */
  private async sayGoodbye(call: WebRtcCallRecord, why: Fields<CallSignal>): Promise<boolean> {
    call.sendingHangupOrReject = true;
    this.list.removeCall(call, 'LocalHangup');
    try {
      if (call.dialogId) await this.line.sendSignal(call, 'Bye', why);
    } finally {
      call.sendingHangupOrReject = false;
      this.list.publish();
    }
    return true;
  }

  private tell(webrtcCallId: number, message: DataChannelMessage): boolean {
    const call = this.list.get(webrtcCallId);
    return !!call && this.list.tell(call, message);
  }

  private audioTrack(webrtcCallId: number): MediaStreamTrack | undefined {
    return this.list.get(webrtcCallId)?.media.currentStreams?.audio.track;
  }
}
