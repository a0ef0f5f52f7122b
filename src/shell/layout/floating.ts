import { computed, linkedSignal } from '@angular/core';
import { PlatformInfo } from '#foundation/contract/client';
import type { LayoutState } from './state/layout-state';

const used = 'button, a, input, select, textarea, [role=button], .floatingElement, .autoHideFloatingElement';

/** What lies over or beside a full-screen app, such as a video call: a tap on the app hides it and brings it back. */
export class FloatingElements {
  private readonly canHide = computed(
    () => this.state.results.viewPortInfo().fullScreen && PlatformInfo.isTouch(),
  );
  /** All of it is there again when full screen ends. */
  readonly visible = linkedSignal({ source: this.canHide, computation: () => true });

  constructor(private readonly state: LayoutState) {}

  tapped(target: EventTarget | null): void {
    if (!(target instanceof Element) || target.closest(used)) return;
    this.visible.update((visible) => !this.canHide() || !visible);
  }
}
