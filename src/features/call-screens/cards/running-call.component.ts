import { Component, DestroyRef, effect, inject } from '@angular/core';
import { WindowManagementService } from '#host/contract/windows';
import { AppRef } from '#ui/frame/contract/layout';
import { CallPlaces } from '../places/call-places';
import { CallPillComponent } from './call-pill.component';

/** The place of the running call in the top bar, while its card is away; otherwise it takes no room. */
@Component({
  selector: 'running-call',
  imports: [CallPillComponent],
  host: { class: 'ink line' },
  template: `@if (places.inLine(); as call) { <call-pill class="grow" [call]="call" /> }`,
  styles: ':host { padding-inline: var(--space-2); }',
})
export class RunningCallComponent {
  protected readonly places = inject(CallPlaces);

  constructor() {
    const app = inject(AppRef);
    const screen = inject(WindowManagementService, { optional: true })?.callWindowVisibilityChanged;
    const remove = screen?.on((visible) => this.places.inCallWindow.set(visible));
    inject(DestroyRef).onDestroy(() => remove?.());
    effect(() => {
      app.setLayoutingPreferences({
        sizes: [{ width: 260 }],
        layoutOn: this.places.inLine() ? ['Large', 'Medium'] : [],
      });
    });
  }
}
