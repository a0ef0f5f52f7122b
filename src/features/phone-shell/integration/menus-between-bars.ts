import { FlexibleConnectedPositionStrategy } from '@angular/cdk/overlay';
import type { Insets } from '#ui/frame/contract/view-port';

const { attach } = FlexibleConnectedPositionStrategy.prototype;

/** Menus are placed by a library that knows the edges of the window only, and not the phone's own bars over them. */
export function keepMenusBetweenBars({ top, bottom, left, right }: Insets): void {
  FlexibleConnectedPositionStrategy.prototype.attach = function (overlay) {
    this.withViewportMargin({ top, bottom, start: left, end: right });
    attach.call(this, overlay);
  };
}
