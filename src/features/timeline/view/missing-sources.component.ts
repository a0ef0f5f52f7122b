import { afterRenderEffect, Component, effect, inject, output, signal } from '@angular/core';
import { systemClock } from '#foundation/clock';
import { TranslatePipe } from '#ui/widgets/translate';
import { TimelineModel } from './timeline-model';

/** Most sources answer before anybody misses them. */
const patienceMsecs = 2000;

/** Says what a timeline still lacks, where the others show what they know. */
@Component({
  selector: 'missing-sources',
  imports: [TranslatePipe],
  host: { role: 'status' },
  template: `
    @for (source of model.failed(); track source) {
      <p class="muted">
        {{ 'timeline.source.failed.' + source | translate }}
        <button type="button" class="link" (click)="model.retry()">{{ 'timeline.source.retry' | translate }}</button>
      </p>
    }
    @for (source of late(); track source) {
      <p class="muted">{{ 'timeline.source.late.' + source | translate }}</p>
    }
  `,
  styles: 'p { padding: var(--space-2) 0; text-align: center; }',
})
export class MissingSourcesComponent {
  protected readonly model = inject(TimelineModel);
  protected readonly late = signal<readonly string[]>([]);
  /** Takes another room on the page. */
  readonly resized = output();

  constructor() {
    afterRenderEffect(() => {
      this.model.failed();
      this.late();
      this.resized.emit();
    });
    effect((onCleanup) => {
      const late = this.model.late();
      this.late.set([]);
      if (late.length) onCleanup(systemClock.after(patienceMsecs, () => this.late.set(late)));
    });
  }
}
