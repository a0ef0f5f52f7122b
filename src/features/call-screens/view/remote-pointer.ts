import { Directive, ElementRef, inject, input } from '@angular/core';
import { WebRtcCallControllerService } from '#features/webrtc/contract/webrtc';

type Box = Pick<DOMRect, 'left' | 'top' | 'width' | 'height'>;

/** Where something lies on a picture that is shown whole, in the middle of its box; nothing beside the picture. */
export function pointOnPicture(
  box: Box,
  picture: { readonly width: number; readonly height: number },
  at: { readonly clientX: number; readonly clientY: number },
) {
  const scale = Math.min(box.width / picture.width, box.height / picture.height);
  const x = 0.5 + (at.clientX - box.left - box.width / 2) / (picture.width * scale);
  const y = 0.5 + (at.clientY - box.top - box.height / 2) / (picture.height * scale);
  return x >= 0 && x <= 1 && y >= 0 && y <= 1 ? { x, y } : undefined;
}

/** The pointer over somebody's shared screen moves the one there, while its owner has allowed it. */
@Directive({
  selector: '[remotePointer]',
  host: {
    '[style.cursor]': `remotePointer() ? 'crosshair' : null`,
    '(pointermove)': 'move($event)',
    '(pointerdown)': 'press($event)',
    '(pointerup)': 'release()',
    '(pointerleave)': 'release()',
  },
})
export class RemotePointerDirective {
  readonly remotePointer = input(false);

  private readonly controller = inject(WebRtcCallControllerService, { optional: true });
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private pressed = false;

  protected move(event: PointerEvent): boolean {
    const video = this.element.querySelector<HTMLVideoElement>('video:not([hidden])');
    if (!this.remotePointer() || !video?.videoWidth) return false;
    const picture = { width: video.videoWidth, height: video.videoHeight };
    const point = pointOnPicture(video.getBoundingClientRect(), picture, event);
    return !!point && !!this.controller?.sendPointer(point);
  }

  protected press(event: PointerEvent): void {
    if (!event.button && this.move(event)) this.pressed = !!this.controller?.sendPointer('down');
  }

  protected release(): void {
    if (this.pressed) this.controller?.sendPointer('up');
    this.pressed = false;
  }
}
