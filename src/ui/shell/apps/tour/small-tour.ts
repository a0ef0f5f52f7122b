import { Dialog } from '@angular/cdk/dialog';
import type { Injector } from '@angular/core';

/** Shows people around in a small window. Give it an injector from behind the login. */
export async function startSmallTour(injector: Injector): Promise<void> {
  const { SmallTourComponent } = await import('./small-tour.component');
  injector.get(Dialog).open(SmallTourComponent, {
    injector,
    ariaLabelledBy: 'small-tour-title',
    autoFocus: '.btn-solid',
    backdropClass: 'cdk-overlay-transparent-backdrop',
    // A tap beside it, or on what it points at, must not end it.
    disableClose: true,
  });
}
