import { Component, computed, inject } from '@angular/core';
import type { LiveCallStats } from '#api/messages/call-statistics';
import { TranslateService } from '#foundation/contract/texts';
import { FormStateDirective } from '#ui/forms/fields/form-state.directive';
import { TranslatePipe } from '#ui/widgets/translate';
import { ChartComponent, type Unit } from '../charts/chart.component';
import { ended, quality, sharesOf } from './shares';

/** One moment as two pictures: how calls ended, and how they sounded. */
@Component({
  selector: 'live-call-charts',
  // Nothing else on the page takes the keyboard, which is needed to scroll it.
  host: { tabindex: '0', role: 'group', '[attr.aria-label]': 'name()' },
  imports: [ChartComponent, TranslatePipe],
  template: `
    @for (chart of charts(); track chart.key) {
      <figure>
        <figcaption class="muted">{{ chart.key | translate }}</figcaption>
        <cc-chart kind="bar" [horizontal]="true" [unit]="chart.unit" [label]="chart.key | translate" [labels]="chart.labels" [series]="chart.series" />
      </figure>
    }
  `,
  styles: `
    :host { display: flex; flex-wrap: wrap; gap: var(--space-4); }
    figure { flex: 1 1 18rem; margin: 0; min-width: 0; }
  `,
})
export class LiveCallChartsComponent {
  private readonly form = inject(FormStateDirective).state;
  private readonly texts = inject(TranslateService);

  protected readonly name = computed(() =>
    this.charts()
      .map(({ key }) => this.texts.getTranslation(key))
      .join(', '),
  );
  protected readonly charts = computed(() => {
    const record = this.form().current() as LiveCallStats | undefined;
    const shares = record ? sharesOf(record, quality) : [];
    return [
      {
        key: 'liveCallStats.ended',
        unit: '' as Unit,
        counts: ended,
        values: ended.map((name) => record?.[name]),
      },
      { key: 'liveCallStats.quality', unit: '%' as Unit, counts: quality, values: shares },
    ].map(({ counts, values, ...chart }) => ({
      ...chart,
      labels: counts.map((name) => this.texts.getTranslation(`liveCallStats.${name}`)),
      series: [{ label: '', colour: '--accent', values }],
    }));
  });
}
