import { Component, DestroyRef, inject, input, signal } from '@angular/core';
import { TranslatePipe } from '#ui/widgets/translate';

/** Records what is heard, to listen to it or to pass it on. */
@Component({
  selector: 'webrtc-test-recording',
  imports: [TranslatePipe],
  template: `
    @if (stream()) {
      <button class="btn" type="button" (click)="toggle()">
        <i class="icon icon-record" aria-hidden="true"></i>
        {{ (recorder() ? 'deviceTest.recording.stop' : 'deviceTest.recording.start') | translate }}
      </button>
    }
    @if (recording(); as recording) {
      <audio controls controlslist="nodownload noplaybackrate" [src]="recording"></audio>
      <a class="btn btn-icon btn-quiet" [href]="recording" download="test.webm"
        [attr.aria-label]="'generic.download' | translate">
        <i class="icon icon-download" aria-hidden="true"></i>
      </a>
    }
  `,
  host: { class: 'line' },
  styles: 'audio { height: var(--control); max-width: 14rem; }',
})
export class RecordingComponent {
  /** What was recorded stays when the test ends. */
  readonly stream = input<MediaStream>();

  protected readonly recorder = signal<MediaRecorder | undefined>(undefined);
  protected readonly recording = signal<string | undefined>(undefined);

  constructor() {
    inject(DestroyRef).onDestroy(() => {
      const recorder = this.recorder();
      if (recorder) recorder.onstop = null;
      this.forget();
    });
  }

  protected toggle(): void {
    const recorder = this.recorder();
    if (recorder) recorder.stop();
    else this.startRecording();
  }

  private startRecording(): void {
    const stream = this.stream();
    if (!stream) return;
    this.forget();
    const chunks: Blob[] = [];
    const recorder = new MediaRecorder(stream);
    recorder.ondataavailable = ({ data }) => {
      if (data.size) chunks.push(data);
    };
    // Also when the test ends, and the microphone with it.
    recorder.onstop = () => {
      this.recorder.set(undefined);
      this.recording.set(URL.createObjectURL(new Blob(chunks, { type: 'audio/webm' })));
    };
    recorder.start();
    this.recorder.set(recorder);
  }

  private forget(): void {
    const recording = this.recording();
    if (recording) URL.revokeObjectURL(recording);
    this.recording.set(undefined);
  }
}
