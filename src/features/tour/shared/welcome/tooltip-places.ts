import type { DestroyRef } from '@angular/core';

/** Marks for a moment everything that explains itself when it is pointed at. */
export class TooltipPlaces {
  private marks: readonly Animation[] = [];

  constructor(ends: DestroyRef) {
    ends.onDestroy(() => this.clear());
  }

  show(): void {
    this.clear();
    const places = [...document.querySelectorAll<HTMLElement>('[data-tooltip]')];
    // Inside, as what lies around may cut it off.
    const ring = { outline: '3px solid var(--accent)', outlineOffset: '-3px' };
    this.marks = places.map((place) =>
      place.animate([ring, { ...ring, offset: 0.8 }, { outlineColor: 'transparent' }], 2500),
    );
  }

  private clear(): void {
    for (const mark of this.marks) mark.cancel();
  }
}
