import { computed, signal, untracked } from '@angular/core';
import type { LayoutState } from './state/layout-state';

const used = 'button, a, input, select, textarea, [role=button], .floatingElement, .autoHideFloatingElement';

/** Bars that lie over a full-screen app, such as a video call: a tap on the app hides them and brings them back. */
export class FloatingElements {
  private readonly wanted = signal(true);
  readonly visible = computed(() => this.wanted() || !this.state.results.viewPortInfo().haveFloatingAreas);

  constructor(private readonly state: LayoutState) {}

  tapped(target: EventTarget | null): void {
    if (!(target instanceof Element) || target.closest(used)) return;
    const { haveFloatingAreas } = untracked(this.state.results.viewPortInfo);
    this.wanted.update((wanted) => !haveFloatingAreas || !wanted);
  }
}
