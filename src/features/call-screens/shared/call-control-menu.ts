import { Injectable, inject, signal } from '@angular/core';
import { type Call, type CallActionInfo, otherParty } from '#features/calls/contract/call-model';
import { CallControlService } from '#features/calls/contract/calls';
import { TimelineOpenService } from '#features/timeline/contract/open';
import { type MediaStreamType, mediaStreamType } from '#features/webrtc/contract/media';
import { OsIntegrationService } from '#host/contract/os-integration';
import type { NotificationText } from '#ui/frame/contract/notification';
import { NotificationService } from '#ui/frame/contract/notifications';
import { RightsService } from '#ui/frame/contract/rights';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { type AreaType } from '#ui/frame/contract/view-port';
import type { CallButtonType, CallEnding, CallPanel } from './call-buttons';
import { ConferenceChat } from './conference-chat';
import { partnersOf } from './partners';

const reason = 'button of a call';

type Press = (call: Call) => unknown;

/** After these the call is elsewhere; the others can be taken back at once. */
const handsOver: readonly CallButtonType[] = ['AnsweringMachine', 'Conference', 'Connect', 'MoveDevice'];

/** What the buttons of a call do, wherever they stand. */
@Injectable({ providedIn: 'root' })
export class CallControlMenu {
  readonly control = inject(CallControlService);
  private readonly notifications = inject(NotificationService);
  private readonly timelines = inject(TimelineOpenService);
  private readonly conferenceChat = inject(ConferenceChat);
  private readonly mayShowVideo = inject(RightsService).hasRight('VideoCalls');
  private readonly cameras = inject(OsIntegrationService, { optional: true })?.mediaAccessVideo;
  private readonly cameraAccess = this.cameras && dataEventToSignal(this.cameras);

  /** The running calls are in the top bar only, so that their cards cover nothing. */
  readonly minimized = signal(false);

  /** The ids of those that stand large in this window, and need no card there. */
  readonly onScreen = signal<readonly string[]>([]);

  private readonly underWay = new Set<string>();

  private readonly presses: { readonly [T in CallButtonType]: Press | CallPanel } = {
    SilenceRinging: (call) => this.control.silence(call),
    MuteLocal: (call) =>
      call.callActionInfo.muteLocal
        ? this.control.unmuteLocal(call, reason)
        : this.control.muteLocal(call, reason),
    ToggleHold: (call) =>
      call.callActionInfo.canUnhold ? this.control.unhold(call) : this.control.hold(call),
    Camera: (call) =>
      call.sendingVideo
        ? this.control.unhold(call, mediaStreamType(false, call.sharingScreen))
        : this.control.enableCamera(call),
    Screen: (call) =>
      call.sharingScreen
        ? this.control.unhold(call, mediaStreamType(call.sendingVideo, false))
        : this.control.enableScreenSharing(call),
    Keypad: 'Keypad',
    Sound: 'Sound',
    Forward: 'Forward',
    Journal: 'Journal',
    RttChat: 'RttChat',
    Devices: 'Devices',
    SwitchScreen: (call) => this.control.switchScreenSharing(call),
    Chat: (call) =>
      call.conferenceId
        ? this.conferenceChat.open(call, this.areaBeside(call))
        : this.chat(call, otherParty(call)?.displayPersonId),
    AnsweringMachine: (call) => this.control.forwardToAnsweringMachine(call),
    Attention: (call) => this.control.requestAttention(call, !call.callActionInfo.requestingAttention),
    Connect: (call) => this.control.connectCalls(call, this.onlyPartnerOf(call)!),
    Conference: (call) => this.control.joinAdhocConference([call, this.onlyPartnerOf(call)!]),
    Record: (call) =>
      call.callActionInfo.recording ? this.control.recordStop(call) : this.control.recordStart(call),
    Transcribe: (call) =>
      call.callActionInfo.transcribing
        ? this.control.transcribeStop(call)
        : this.control.transcribeStart(call),
    MoveDevice: (call) => this.control.moveToDevice(call),
  };

  /** Answers what is to be opened, when the button alone can't say it all. */
  press(type: CallButtonType, call: Call): CallPanel | undefined {
    const press = this.presses[type];
    if (typeof press === 'string') return press;
    if ((type === 'Connect' || type === 'Conference') && !this.onlyPartnerOf(call)) return type;
    const action = [() => press(call), failureOf(type, call.callActionInfo)] as const;
    void (handsOver.includes(type) ? this.once(`${type} ${call.callId}`, ...action) : this.run(...action));
    return undefined;
  }

  /** Beside the call, where the user looks. */
  chat(call: Call, personId = 0): Promise<unknown> {
    return this.timelines.openForPersonId(personId, this.areaBeside(call));
  }

  private areaBeside({ callId }: Call): AreaType | undefined {
    return this.onScreen().includes(callId) ? 'RightBar' : undefined;
  }

  /** Not while the system keeps the camera from this application. */
  canAcceptWithVideo({ callActionInfo: { canAccept, canAcceptWithVideo } }: Call): boolean {
    return canAccept && canAcceptWithVideo && this.mayShowVideo && this.cameraAccess?.() !== 'Denied';
  }

  acceptCall(call: Call, type: MediaStreamType = 'Audio'): Promise<boolean> {
    return this.once(`Accept ${call.callId}`, () => this.control.accept(call, reason, type));
  }

  /** The members whom the user has silenced for everybody, as the server tells that to them alone. */
  readonly silenced = signal<ReadonlySet<string>>(new Set());

  silenceMember(call: Call, callerSide: boolean): Promise<boolean> {
    const key = memberKey(call, callerSide);
    const on = !this.silenced().has(key);
    return this.run(async () => {
      if (!(await this.control.muteMember(call, callerSide, on))) return false;
      this.silenced.update((keys) => new Set([...keys].filter((one) => one !== key).concat(on ? key : [])));
      return true;
    });
  }

  /** Without a choice of the user, in the way that leaves the others alone. */
  end(call: Call, way?: CallEnding): Promise<boolean> {
    return this.run(() => {
      if (way === 'EndConference') return this.control.terminateConference(call.conferenceId ?? '');
      return call.callActionInfo.canReject
        ? this.control.reject(call, 'UserDecline', reason)
        : this.control.hangup(call, reason);
    });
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
  async run(action: () => unknown, failure: NotificationText | string = 'callCard.failed'): Promise<boolean> {
    try {
      if ((await action()) !== false) return true;
      this.notifications.publishWarn([{ key: 'callCard.refused' }]);
    } catch (error) {
      this.notifications.publishError(error, typeof failure === 'string' ? { key: failure } : failure);
    }
    return false;
  }

  private onlyPartnerOf(call: Call): Call | undefined {
    const [partner, another] = partnersOf(call, this.control.ownActiveCalls.value?.calls);
    return another ? undefined : partner;
  }
}

/** The key of the text that says what did not happen. */
function failureOf(type: CallButtonType, info: CallActionInfo): string {
  const switches: Partial<Record<CallButtonType, string>> = {
    MuteLocal: info.muteLocal ? 'unmuteLocal' : 'muteLocal',
    Attention: 'requestAttention',
    Record: info.recording ? 'recordStop' : 'recordStart',
    Transcribe: info.transcribing ? 'transcribeStop' : 'transcribeStart',
  };
  return `call.${switches[type] ?? type}.failed`;
}

export const memberKey = ({ callId }: Call, callerSide: boolean) => `${callId} ${callerSide}`;
