import { computed, Directive, signal } from '@angular/core';

/** Knows whether somebody is at an entry: only then its actions are built, which keeps scrolling light. */
@Directive({
  host: {
    '(pointerenter)': 'reached.set(true)',
    '(pointerleave)': 'reached.set(false)',
    '(focusin)': 'reached.set(true)',
    '(focusout)': 'leave($event)',
    '(click)': 'reached.set(true)',
  },
})
export class EntryInUseDirective {
  /** A menu lies outside of its entry, but whoever chooses there still needs it. */
  readonly menuOpen = signal(false);
  protected readonly reached = signal(false);
  readonly active = computed(() => this.reached() || this.menuOpen());

  protected leave({ relatedTarget, currentTarget }: FocusEvent): void {
    if (!(currentTarget as HTMLElement).contains(relatedTarget as Node | null)) this.reached.set(false);
  }
}
