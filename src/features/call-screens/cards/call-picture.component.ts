import { Component, computed, inject, input } from '@angular/core';
import { CallMediaService } from '#features/webrtc/contract/media';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { WebRtcVideoComponent } from '../view/web-rtc-video.component';

/** What the far end shows, and in its corner what the user shows there. */
@Component({
  selector: 'call-picture',
  imports: [WebRtcVideoComponent],
  host: { class: 'tile' },
  template: `
    @if (remote() ?? own(); as stream) { <web-rtc-video [stream]="stream" /> }
    @if (remote() && own(); as stream) {
      <div class="tile tile-own"><web-rtc-video [stream]="stream" /></div>
    }
  `,
  styles: `
    :host { aspect-ratio: 16 / 10; }
    .tile-own { width: 30%; right: var(--space-2); }
  `,
})
export class CallPictureComponent {
  readonly webrtcCallId = input<number>();

  private readonly media = dataEventToSignal(inject(CallMediaService).allCallMedia);
  private readonly shown = computed(() => this.media()?.callMedia.get(this.webrtcCallId() ?? -1));
  protected readonly remote = computed(() => {
    const streams = this.shown()?.remote?.media?.streams ?? [];
    const visible = streams.find(({ screenVisible, videoVisible }) => screenVisible || videoVisible);
    return visible?.screenVisible ? visible.screen : visible?.video;
  });
  protected readonly own = computed(() => this.shown()?.local?.stream?.video);
}
