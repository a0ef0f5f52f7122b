import { JsonPipe } from '@angular/common';
import { Component, computed, DestroyRef, inject, input, model, signal } from '@angular/core';
import { CallParticipant } from '#api/messages/active-calls';
import { RenegotiateAction } from '#api/messages/call-actions';
import { type Call, createParty } from '#features/calls/contract/call-model';
import { CallControlService } from '#features/calls/contract/calls';
import {
  type ActiveCallParticipant,
  type ActiveCallParticipants,
  callPartyDisplayToActiveCallParticipantData,
  type ParticipantStatuses,
} from '#features/webrtc/contract/active-call';
import { type AudioProcessing, fullProcessing } from '#features/webrtc/contract/media';
import { type CallStatsSample, WebRtcCallControllerService } from '#features/webrtc/contract/webrtc';
import { IdGenerator } from '#foundation/contract/formats';
import { getLogger } from '#foundation/contract/logging';
import { MediaOverviewComponent } from './media-overview.component';

const log = getLogger('CallDebugControls');

/** Reaches nobody. */
const fakeNumber = '99999999';

/** For developers, in a running call: more participants, other sound, and what the call is made of. */
@Component({
  selector: 'active-call-debug',
  imports: [JsonPipe, MediaOverviewComponent],
  templateUrl: './call-debug-controls.component.html',
  styles: `
    :host { display: grid; gap: var(--space-3); max-height: 40vh; overflow: auto; padding: var(--space-3); border-bottom: 1px solid var(--border); user-select: text; }
    .line { flex-wrap: wrap; }
    .input { width: 12rem; }
    td, th { padding: 0 var(--space-3) 0 0; text-align: start; }
  `,
})
export class CallDebugControlsComponent {
  readonly call = input.required<Call>();
  readonly participants = input.required<ActiveCallParticipants>();
  readonly participantStatusMap = input.required<ParticipantStatuses>();
  /** They stand beside the real ones until somebody removes them. */
  readonly testOtherWebRTCParticipants = model.required<readonly ActiveCallParticipant[]>();

  private readonly controller = inject(WebRtcCallControllerService, { optional: true });
  private readonly calls = inject(CallControlService);
  protected readonly renegotiateActions = (
    Object.keys(RenegotiateAction) as (RenegotiateAction | 'kind')[]
  ).filter((name) => name !== 'kind');
  protected readonly processing = signal<AudioProcessing>(fullProcessing);
  protected readonly processingFlags = ['echoCancellation', 'autoGainControl', 'noiseSuppression'] as const;
  protected readonly parameters = signal<Readonly<Record<string, string>>>({});
  protected readonly parameterList = computed(() => Object.entries(this.parameters()));
  private readonly sample = signal<CallStatsSample | undefined>(undefined);
  protected readonly stats = computed(() => {
    const sample = this.sample();
    return sample?.webrtcCallId === this.call().webrtcCallId ? sample : undefined;
  });
  protected readonly statuses = computed(() => [...this.participantStatusMap()]);

  protected readonly prints = [
    { name: 'Others', print: () => this.participants().others },
    { name: 'Own media', print: () => this.participants().me?.mediaTracks },
    { name: 'Remote media', print: () => this.participants().remoteMediaStreams },
    { name: 'Call', print: () => this.call() },
    { name: 'Constraints', print: () => this.controller?.getLocalAudioConstraints(this.webrtcCallId) },
  ];

  constructor() {
    const end = this.controller?.onCallStats.on((sample) => this.sample.set(sample));
    inject(DestroyRef).onDestroy(() => end?.());
  }

  protected addTestParticipant(withVideo = true): void {
    const id = String(IdGenerator.createId());
    const displayName = `test participant ${id}`;
    const { conferenceId } = this.call();
    const party = createParty({
      caller: true,
      status: 'Open',
      internalNumber: fakeNumber,
      displayName,
      pvxParticipant: CallParticipant.of({
        displayName,
        internalNumber: fakeNumber,
        conferenceId,
      }),
    });
    const participant = callPartyDisplayToActiveCallParticipantData(id, party, withVideo);
    this.testOtherWebRTCParticipants.update((others) => [...others, participant]);
  }

  protected async toggle(flag: keyof AudioProcessing): Promise<void> {
    this.processing.update((processing) => ({ ...processing, [flag]: !processing[flag] }));
    try {
      const constraints = await this.controller?.getLocalAudioConstraints(this.webrtcCallId);
      if (!constraints) return;
      await this.controller?.applyLocalAudioConstraints(this.webrtcCallId, {
        ...constraints,
        ...this.processing(),
      });
    } catch (error) {
      log.reason('applyMediaConstraints', error)();
    }
  }

  protected addParameter(key: string, value: string): void {
    if (key) this.parameters.update((parameters) => ({ ...parameters, [key]: value }));
  }

  protected removeParameter(key: string): void {
    this.parameters.update(({ [key]: _, ...others }) => others);
  }

  protected async renegotiate(action: RenegotiateAction): Promise<void> {
    await this.calls
      .renegotiateActionForCall(this.call().callId, action)
      .catch((error) => log.reason('renegotiate', error)());
  }

  /** For each encoding of all that the user sends. */
  protected async applyParameters(): Promise<void> {
    const { audio, video, screen } = this.participants().me?.mediaTracks ?? {};
    const wanted = Object.fromEntries(this.parameterList().map(([key, value]) => [key, parsedValue(value)]));
    for (const track of [audio, video, screen]) {
      const sender = track?.transceiver?.sender;
      const parameters = sender?.getParameters();
      if (!sender || !parameters) continue;
      parameters.encodings = parameters.encodings.map((encoding) => ({ ...encoding, ...wanted }));
      await sender.setParameters(parameters).catch((error) => log.reason('applyRTCRtpParameters', error)());
    }
  }

  protected async print(name: string, read: () => unknown): Promise<void> {
    log.i(name, await read())();
  }

  private get webrtcCallId(): number {
    return this.call().webrtcCallId ?? 0;
  }
}

/** "2000" and "true" are meant as they look. */
function parsedValue(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return text;
  }
}
