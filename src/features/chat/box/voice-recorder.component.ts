import {
  Component,
  computed,
  DestroyRef,
  type ElementRef,
  effect,
  inject,
  output,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { isTalking } from '#features/calls/contract/call-model';
import { CallControlService } from '#features/calls/contract/calls';
import { recordableMicrophone } from '#features/phone-shell/contract/streams';
import { getLogger } from '#foundation/contract/logging';
import { TranslateService } from '#foundation/contract/texts';
import { AppRef } from '#ui/frame/contract/layout';
import { NotificationService } from '#ui/frame/contract/notifications';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { drawLevels, maxBars } from './level-graph';
import { formatRecordedTime, levelOf, VoiceRecording } from './voice-recording';

const log = getLogger('VoiceRecorder');

interface VoiceMessage {
  readonly blob: Blob;
  readonly name: string;
}

/** Records a voice message; while it runs, its controls stand above the text. */
@Component({
  selector: 'voice-recorder',
  imports: [TooltipDirective, TranslatePipe],
  host: { '[class.recording]': '!!recordingAudio()' },
  template: `
    @if (recordingAudio()) {
      <div class="panel" role="group" [attr.aria-label]="'voice-recorder.panel' | translate">
        <button
          type="button"
          class="btn btn-icon btn-quiet"
          [text-tooltip]="'voice-recorder.cancel-button' | translate"
          (click)="cancelRecording()"
        >
          <i class="icon icon-delete" aria-hidden="true"></i>
        </button>
        <i class="icon icon-record" [class.live]="!recordingPaused()" aria-hidden="true"></i>
        <span class="num" role="timer">{{ recordedMsString() }}</span>
        <canvas #audioGraph width="150" height="40"></canvas>
        <button
          type="button"
          class="btn btn-icon btn-quiet push"
          [text-tooltip]="(recordingPaused() ? 'voice-recorder.resume-button' : 'voice-recorder.pause-button') | translate"
          (click)="togglePause()"
        >
          <i class="icon" [class]="recordingPaused() ? 'icon-mic' : 'icon-hold'" aria-hidden="true"></i>
        </button>
        <button
          type="button"
          class="btn btn-icon btn-solid"
          [text-tooltip]="'voice-recorder.record-button.end' | translate"
          (click)="stopRecording()"
        >
          <i class="icon icon-check" aria-hidden="true"></i>
        </button>
      </div>
    } @else if (openMicrophone) {
      <button
        type="button"
        class="btn btn-icon btn-quiet"
        [text-tooltip]="'voice-recorder.record-button.record' | translate"
        (click)="startRecording()"
      >
        <i class="icon icon-mic" aria-hidden="true"></i>
      </button>
    }
  `,
  styles: `
    :host(.recording) {
      flex: 1 0 100%;
      order: -1;
      min-width: 0;
    }
    .panel {
      display: flex;
      align-items: center;
      gap: var(--space-2);
      padding: var(--space-1);
    }
    .live {
      color: var(--danger);
    }
    /* Gives way to the buttons. */
    canvas {
      min-width: 0;
    }
  `,
})
export class VoiceRecorderComponent {
  readonly onVoiceMessage = output<VoiceMessage>();
  /** What there is of it while it is paused, in case the page doesn't last; nothing once it has ended. */
  readonly onPaused = output<VoiceMessage | undefined>();

  private readonly texts = inject(TranslateService);
  protected readonly openMicrophone = recordableMicrophone();
  private readonly notifications = inject(NotificationService);
  private readonly audioGraph = viewChild<ElementRef<HTMLCanvasElement>>('audioGraph');
  readonly recordingAudio = signal<VoiceRecording | undefined>(undefined);
  protected readonly recordingPaused = signal(false);
  private readonly recordedMs = signal(0);
  protected readonly recordedMsString = computed(() => formatRecordedTime(this.recordedMs()));
  private audioSamples: readonly number[] = [];
  private lastSampleMs = 0;

  private readonly life = inject(DestroyRef);
  /** The browser may ask for the microphone, and people take their time to answer. */
  private starting = false;

  constructor() {
    this.life.onDestroy(() => void this.recordingAudio()?.stop());
    const { layoutInfo } = inject(AppRef);
    const calls = inject(CallControlService, { optional: true })?.ownActiveCalls;
    const ownCalls = calls && dataEventToSignal(calls);
    const inCall = computed(() => !!ownCalls?.()?.calls.some(isTalking));
    // Nobody is recorded without seeing it, nor in a call that begins meanwhile.
    effect(() => {
      if (this.recordingAudio() && !layoutInfo().visible) untracked(() => void this.pause());
    });
    effect(() => {
      if (inCall()) untracked(() => void this.pause());
    });
    effect((onCleanup) => {
      const canvas = this.audioGraph()?.nativeElement;
      if (!canvas) return;
      let frame = 0;
      const draw = () => {
        drawLevels(canvas, this.audioSamples, performance.now() - this.lastSampleMs);
        frame = requestAnimationFrame(draw);
      };
      draw();
      onCleanup(() => cancelAnimationFrame(frame));
    });
  }

  protected async startRecording(): Promise<void> {
    if (this.starting || !this.openMicrophone) return;
    this.starting = true;
    this.audioSamples = [];
    this.recordedMs.set(0);
    this.recordingPaused.set(false);
    try {
      const recording = await VoiceRecording.start(this.openMicrophone, (bytes) => {
        this.recordedMs.update((msecs) => msecs + VoiceRecording.sampleMsecs);
        this.audioSamples = [...this.audioSamples, levelOf(bytes)].slice(-maxBars);
        this.lastSampleMs = performance.now();
      });
      if (this.life.destroyed) void recording.stop();
      else this.recordingAudio.set(recording);
    } catch (error) {
      log.w('Error on get user media for audio: ', error)();
      this.notifications.publishWarn([{ key: 'voice-recorder.noMicrophone' }]);
    } finally {
      this.starting = false;
    }
  }

  protected togglePause(): void {
    if (this.recordingPaused()) this.resume();
    else void this.pause();
  }

  private resume(): void {
    this.recordingPaused.set(false);
    this.recordingAudio()?.resume();
  }

  private async pause(): Promise<void> {
    this.recordingPaused.set(true);
    const recording = this.recordingAudio();
    recording?.pause();
    const blob = await recording?.soFar();
    if (blob?.size && this.recordingAudio() === recording && !this.life.destroyed)
      this.onPaused.emit({ blob, name: this.fileName });
  }

  protected cancelRecording(): void {
    void this.end()?.stop();
  }

  /** Everybody reads it, also where nothing can be played. */
  private get fileName(): string {
    return `${this.texts.getTranslation('voice-recorder.panel')}.ogg`;
  }

  private end(): VoiceRecording | undefined {
    const recording = this.recordingAudio();
    this.recordingAudio.set(undefined);
    this.onPaused.emit(undefined);
    return recording;
  }

  protected async stopRecording(): Promise<void> {
    const blob = await this.end()?.stop();
    if (blob?.size) this.onVoiceMessage.emit({ blob, name: this.fileName });
  }
}
