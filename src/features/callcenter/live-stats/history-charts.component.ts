import { Component, computed, inject, linkedSignal } from '@angular/core';
import type { LiveCallStats } from '#api/messages/call-statistics';
import { DateHelper } from '#foundation/contract/dates';
import { TranslateService } from '#foundation/contract/texts';
import { ListController } from '#ui/forms/data/list-controller';
import { TranslatePipe } from '#ui/widgets/translate';
import { ChartComponent, type Unit } from '../charts/chart.component';
import { type Count, ended, quality, sharesOf } from './shares';

const colours: Readonly<Record<Count, string>> = {
  accepted: '--data-accepted',
  hungUp: '--data-cancelled',
  rejected: '--data-ended',
  answeringMachine: '--data-machine',
  failed: '--warning',
  other: '--data-other',
  excellent: '--data-excellent',
  good: '--data-good',
  poor: '--data-poor',
  noAudio: '--data-silent',
  noStats: '--data-other',
};

/** The moments of a list side by side: how calls ended, and how they sounded. */
@Component({
  selector: 'live-call-history-charts',
  host: { '(wheel)': 'turn($event)' },
  imports: [ChartComponent, TranslatePipe],
  template: `
    @for (chart of charts(); track chart.key) {
      <figure>
        <figcaption class="muted">{{ chart.key | translate }}</figcaption>
        <cc-chart kind="bar" [unit]="chart.unit" [label]="chart.key | translate" [labels]="labels()" [series]="chart.series" />
        <div class="legend">
          @for (part of chart.series; track part.label) {
            <span [style.--c]="'var(' + part.colour + ')'"><i></i>{{ part.label }}</span>
          }
        </div>
      </figure>
    }
  `,
  styles: `
    :host { display: flex; flex-wrap: wrap; gap: var(--space-4); container-type: inline-size; }
    figure { flex: 1 1 16rem; margin: 0; min-width: 0; }
    cc-chart { height: 10rem; }
    /* One below the other, they would hide the list from whoever has a mouse, whose wheel turns pages here. */
    @media (hover) { @container (width < 33rem) { figure + figure { display: none; } } }
  `,
})
export class LiveCallHistoryChartsComponent {
  private readonly list = inject<ListController<LiveCallStats>>(ListController);
  private readonly texts = inject(TranslateService);

  /** From left to right. In a list that is sorted by something else, moments don't follow each other, so these stay. */
  private readonly moments = linkedSignal<readonly LiveCallStats[], readonly LiveCallStats[]>({
    source: () => this.list.rows(),
    computation: (rows, before) =>
      before && !this.isOverTime()
        ? before.value
        : rows.toSorted((a, b) => Number(a.timestamp) - Number(b.timestamp)),
  });
  protected readonly labels = computed(() =>
    this.moments().map(({ timestamp }) => DateHelper.formatTime(timestamp)),
  );
  protected readonly charts = computed(() => [
    {
      key: 'liveCallStats.ended',
      unit: '' as Unit,
      series: this.seriesOf(ended, (moment) => ended.map((name) => moment[name])),
    },
    {
      key: 'liveCallStats.quality',
      unit: '%' as Unit,
      series: this.seriesOf(quality, (moment) => sharesOf(moment, quality)),
    },
  ]);

  /** The list begins with the latest moments, and the chart has them on its right. */
  protected turn(event: WheelEvent): void {
    if (!this.isOverTime()) return;
    event.preventDefault();
    event.stopPropagation();
    if (this.list.queryPending()) return;
    this.list.setCurrentPage(this.list.settings().currentPage + (event.deltaY > 0 ? -1 : 1));
  }

  private isOverTime(): boolean {
    return (this.list.result()?.orderField ?? 'timestamp') === 'timestamp';
  }

  private seriesOf(names: readonly Count[], read: (moment: LiveCallStats) => readonly number[]) {
    const values = this.moments().map(read);
    return names.map((name, at) => ({
      label: this.texts.getTranslation(`liveCallStats.${name}`),
      colour: colours[name],
      values: values.map((counts) => counts[at]),
    }));
  }
}
