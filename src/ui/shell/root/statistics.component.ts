import { Component, DestroyRef, inject, signal } from '@angular/core';
import { ApiClientService } from '../../../api/contract/api-client';
import { AppRef } from '../contract/layout';

/** What the connection to the server has done so far. */
@Component({
  selector: 'ui-performance-tracker',
  template: '<pre>{{ text() }}</pre>',
  styles: 'pre { margin: 0; padding: var(--space-3); font-size: 11px; }',
})
export class StatisticsComponent {
  private readonly metrics = inject(ApiClientService).metrics;
  protected readonly text = signal(this.metrics.toString());

  constructor() {
    inject(AppRef).setTitle('app.statistics', undefined, 'icon-gauge');
    const timer = setInterval(() => this.text.set(this.metrics.toString()), 1000);
    inject(DestroyRef).onDestroy(() => clearInterval(timer));
  }
}
