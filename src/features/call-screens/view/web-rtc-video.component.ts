import {
  Component,
  DestroyRef,
  type ElementRef,
  effect,
  inject,
  input,
  signal,
  untracked,
  viewChildren,
} from '@angular/core';
import { streamsOfPhone } from '#features/phone-shell/contract/streams';
import { PhonePictureDirective } from '#features/phone-shell/shared/phone-picture.directive';
import type { MediaTrackInfo } from '#features/webrtc/contract/media';
import { setMediaStreamToVideoElement } from './play-stream';

/** One picture of a call. A new one takes the place of the old one only when it moves, so nobody sees black. */
@Component({
  selector: 'web-rtc-video',
  imports: [PhonePictureDirective],
  template: `
    @if (inPhone) { <div [phonePicture]="stream()" [whole]="whole()"></div> }
    @for (place of inPhone ? [] : [0, 1]; track place) {
      <video
        #video
        playsinline
        muted
        [class.mirror]="mirror()"
        [class.whole]="whole()"
        [hidden]="playing() !== place"
        (playing)="onPlaying(place)"
      ></video>
    }
  `,
  styles: `
    :host { position: absolute; inset: 0; }
    div { height: 100%; }
    video { position: absolute; width: 100%; height: 100%; object-fit: cover; background: var(--surface-sunken); }
    video[hidden] { display: block; visibility: hidden; }
    .whole { object-fit: contain; }
    .mirror { scale: -1 1; }
  `,
})
export class WebRtcVideoComponent {
  readonly stream = input<MediaTrackInfo>();
  /** People know themselves from the mirror. */
  readonly mirror = input(false);
  /** Of a shared screen, the edges matter. */
  readonly whole = input(false);

  protected readonly inPhone = streamsOfPhone;
  protected readonly playing = signal<number | undefined>(undefined);
  private updating: number | undefined;
  private readonly videos = viewChildren<ElementRef<HTMLVideoElement>>('video');

  constructor() {
    effect(() => {
      const stream = this.stream();
      if (this.videos().length) untracked(() => this.show(stream));
    });
    inject(DestroyRef).onDestroy(() => this.clear());
  }

  protected onPlaying(place: number): void {
    if (place !== this.updating) return;
    this.updating = undefined;
    this.playing.set(place);
    this.set(1 - place, undefined);
  }

  private show(stream: MediaTrackInfo | undefined): void {
    if (!stream?.track) {
      this.clear();
      return;
    }
    this.updating ??= this.playing() === 0 ? 1 : 0;
    this.set(this.updating, stream);
  }

  private clear(): void {
    this.updating = undefined;
    this.playing.set(undefined);
    this.set(0, undefined);
    this.set(1, undefined);
  }

  private set(place: number, stream: MediaTrackInfo | undefined): void {
    const element = this.videos()[place]?.nativeElement;
    if (element) void setMediaStreamToVideoElement(stream, element);
  }
}
