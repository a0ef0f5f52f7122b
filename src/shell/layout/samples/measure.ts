import { ApplicationRef, Component, inject, signal } from '@angular/core';
import { PromiseHelper } from '#foundation/contract/promises';
import { LayoutManagerImpl } from '../layout-manager';
import { roomApp } from './apps';

const rooms = 20;
const passes = 100;

/** Lays out a window with many open apps again and again, and tells how long that takes. */
@Component({
  selector: 'sample-measure',
  styles: ':host { position: fixed; inset-block-end: 0; z-index: 30 }',
  template: `
    <button class="btn btn-quiet" type="button" (click)="measure()">Messen</button>
    <output aria-label="Dauer in Millisekunden">{{ result() }}</output>
  `,
})
export class MeasureComponent {
  private readonly layout = inject(LayoutManagerImpl);
  private readonly application = inject(ApplicationRef);
  protected readonly result = signal<string>('');

  protected async measure(): Promise<void> {
    for (let i = 1; i <= rooms; i++) {
      await this.layout.openApp('Center', `measured-${i}`, roomApp, { name: `Raum ${i}` });
    }
    // The best one is the one that other work on the machine has disturbed least.
    let best = Number.POSITIVE_INFINITY;
    for (let run = 0; run < passes; run++) {
      await PromiseHelper.delay(0);
      const start = performance.now();
      // Moves all that is seen, as when the window changes its size.
      const sidebarMinWidth = 300 + (run % 2) * 20;
      this.layout.state.parameters.update((parameters) => ({ ...parameters, sidebarMinWidth }));
      this.application.tick();
      document.body.getBoundingClientRect();
      best = Math.min(best, performance.now() - start);
    }
    this.result.set(best.toFixed(2));
  }
}
