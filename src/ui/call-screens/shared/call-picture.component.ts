import { Component, computed, inject, input } from '@angular/core';
import { dataEventToSignal } from '../../shell/contract/signals';
import { CallMediaService, type MediaTrackInfo } from '../../webrtc/contract/media';

/** What the far end shows, and in its corner what the user shows there. */
@Component({
  selector: 'call-picture',
  host: { class: 'tile' },
  template: `
    @if (remote() ?? own(); as stream) { <video autoplay playsinline muted [srcObject]="stream"></video> }
    @if (remote() && own(); as stream) {
      <div class="tile tile-own"><video autoplay playsinline muted [srcObject]="stream"></video></div>
    }
  `,
  styles: `
    :host { aspect-ratio: 16 / 10; }
    .tile-own { width: 30%; right: var(--space-2); }
    video { width: 100%; height: 100%; object-fit: cover; }
  `,
})
export class CallPictureComponent {
  readonly webrtcCallId = input<number>();

  private readonly media = dataEventToSignal(inject(CallMediaService).allCallMedia);
  private readonly shown = computed(() => this.media()?.callMedia.get(this.webrtcCallId() ?? -1));
  protected readonly remote = computed(() => {
    const streams = this.shown()?.remote?.media?.streams ?? [];
    const visible = streams.find(({ screenVisible, videoVisible }) => screenVisible || videoVisible);
    return streamOf(visible?.screenVisible ? visible.screen : visible?.video);
  });
  protected readonly own = computed(() => streamOf(this.shown()?.local?.stream?.video));
}

/** Of the picture alone: the sound is played elsewhere. */
const streamOf = (info: MediaTrackInfo | undefined) => info?.track && new MediaStream([info.track]);
