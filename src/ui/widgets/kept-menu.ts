import { afterRenderEffect, ChangeDetectorRef, inject } from '@angular/core';

/**
 * For a menu that is made each time it opens: an entry that came or went meanwhile would take the click meant for another.
 * Until the server has told what belongs there, it still grows.
 */
export function keepAsOpened(isComplete: () => boolean = () => true): void {
  const changes = inject(ChangeDetectorRef);
  afterRenderEffect(() => {
    if (isComplete()) changes.detach();
  });
}
