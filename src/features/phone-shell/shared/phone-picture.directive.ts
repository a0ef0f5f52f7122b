import { DestroyRef, Directive, ElementRef, effect, inject, input, output } from '@angular/core';
import type { MediaTrackInfo } from '#features/webrtc/contract/media';
import { getLogger } from '#foundation/contract/logging';
import { NativeVideoRenderer } from '../webrtc/video-renderer';

const log = getLogger('PhonePicture');

/** Has the phone lay the picture of a track over its element, as pages in phones can't show it themselves. */
@Directive({ selector: '[phonePicture]' })
export class PhonePictureDirective {
  readonly phonePicture = input<MediaTrackInfo>();
  readonly whole = input(false);
  readonly playing = output<boolean>();

  constructor() {
    const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const renderer = new NativeVideoRenderer({
      element,
      debugName: element.localName,
      onPlaying: (playing) => this.playing.emit(playing),
    });
    effect(() => {
      const info = this.phonePicture();
      renderer.changeTrack(info?.track, !!info?.local).catch((error) => log.reason('Picture', error)());
    });
    effect(() => {
      // The user's own picture stands in a corner of the others.
      const zIndex = this.phonePicture()?.local ? 1 : 0;
      renderer.setLook({ objectFit: this.whole() ? 'contain' : 'cover', zIndex });
    });
    inject(DestroyRef).onDestroy(() => void renderer.destroy());
  }
}
