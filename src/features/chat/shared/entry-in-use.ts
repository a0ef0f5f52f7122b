import { DialogRef } from '@angular/cdk/dialog';
import { computed, DestroyRef, Directive, ElementRef, inject, signal, untracked } from '@angular/core';

/** Entries that pass below a resting pointer while somebody scrolls are none that the user points at. */
const restMsecs = 60;

/**
 * Knows whether somebody is at an entry with the mouse or the keyboard: only then its actions are built, which keeps
 * scrolling light. Fingers have a sheet for them.
 */
@Directive()
export class EntryInUseDirective {
  /** A menu lies outside of its entry, but whoever chooses there still needs it. */
  readonly menuOpen = signal(false);
  private readonly reached = signal(false);
  readonly active = computed(() => this.reached() || this.menuOpen());
  private timer?: ReturnType<typeof setTimeout>;

  constructor() {
    // On a sheet of its own, the actions stand below the entry.
    if (inject(DialogRef, { optional: true })) return;
    const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    // Not as listeners of the host, each of which would have the page checked.
    element.addEventListener('pointerenter', ({ pointerType }) => {
      if (pointerType !== 'touch') this.timer = setTimeout(() => this.reached.set(true), restMsecs);
    });
    element.addEventListener('pointerleave', () => this.leave());
    element.addEventListener('focusin', ({ target }) => {
      if ((target as Element).matches(':focus-visible')) this.reached.set(true);
    });
    element.addEventListener('click', (event) => {
      if ((event as PointerEvent).pointerType !== 'touch') this.reached.set(true);
    });
    element.addEventListener('focusout', ({ relatedTarget }) => {
      // A button that goes once it was pressed takes the keyboard away, but not the pointer.
      if (!element.contains(relatedTarget as Node | null) && !element.matches(':hover')) this.leave();
    });
    inject(DestroyRef).onDestroy(() => clearTimeout(this.timer));
  }

  private leave(): void {
    clearTimeout(this.timer);
    // A box that a template switches off loses the keyboard in that very moment.
    untracked(() => this.reached.set(false));
  }
}
