import {
  Component,
  DestroyRef,
  type ElementRef,
  effect,
  inject,
  input,
  untracked,
  viewChild,
} from '@angular/core';
import type { BarElement, Chart, ChartConfiguration } from 'chart.js';
import { getLogger } from '#foundation/contract/logging';
import { DarkModeHelper } from '#ui/frame/contract/dark-mode';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { fitsInto, hasValueLabel } from './value-labels';

export interface ChartSeries {
  readonly label: string;
  /** A colour of the style sheet, as in `--data-accepted`. */
  readonly colour: string;
  readonly values: readonly (number | undefined)[];
}

/** The library compares all its kinds of charts with each other where these are not named. */
type Kind = 'bar' | 'line';

const redrawMs = 500;
const log = getLogger('ChartComponent');

/** Bars on top of each other, or one line of steps with the area below it, in the colours of the page. */
@Component({
  selector: 'cc-chart',
  template: '<canvas #canvas role="img" [attr.aria-label]="label()"></canvas>',
  styles: ':host { display: block; position: relative; height: 15rem; }',
})
export class ChartComponent {
  readonly kind = input.required<Kind>();
  readonly horizontal = input(false);
  /** What the chart says, for those who don't see it. */
  readonly label = input.required<string>();
  readonly labels = input.required<readonly string[]>();
  readonly series = input.required<readonly ChartSeries[]>();
  readonly unit = input('');

  private readonly canvas = viewChild.required<ElementRef<HTMLCanvasElement>>('canvas');
  private readonly dark = dataEventToSignal(DarkModeHelper.darkModeBool);
  private chart?: Chart<Kind>;
  private drawnType?: Kind;
  private pending?: ReturnType<typeof setTimeout>;
  private destroyed = false;

  constructor() {
    effect(() => {
      this.labels();
      this.series();
      this.dark();
      // Whatever changes meanwhile is drawn together with it.
      this.pending ??= setTimeout(() => this.draw(), this.chart ? redrawMs : 0);
    });
    inject(DestroyRef).onDestroy(() => {
      this.destroyed = true;
      clearTimeout(this.pending);
      this.chart?.destroy();
    });
  }

  private async draw(): Promise<void> {
    try {
      const library = await import('./chart-library');
      this.pending = undefined;
      if (this.destroyed) return;
      const { type, data, options } = untracked(() => this.configuration());
      // Bars can't become a line.
      if (this.drawnType !== type) {
        this.chart?.destroy();
        this.chart = new library.Chart(this.canvas().nativeElement, { type, data, options });
        this.drawnType = type;
      } else if (this.chart) {
        this.chart.data = data;
        this.chart.options = options ?? {};
        this.chart.update('none');
      }
    } catch (error) {
      this.pending = undefined;
      log.reason('Draw a chart', error)();
    }
  }

  private configuration(): ChartConfiguration<Kind> {
    const style = getComputedStyle(this.canvas().nativeElement);
    const colour = (name: string) => style.getPropertyValue(name).trim();
    const [text, grid] = [
      resolve(this.canvas().nativeElement, '--text-muted'),
      resolve(this.canvas().nativeElement, '--border'),
    ];
    const font = { family: style.fontFamily || colour('--font'), size: 11 };
    const ticks = { color: text, font, maxRotation: 0, autoSkipPadding: 16 };
    const isBar = this.kind() === 'bar';
    const counts = { beginAtZero: true, stacked: isBar, grid: { color: grid }, border: { display: false } };
    const categories = { stacked: isBar, ticks, grid: { display: false }, border: { display: false } };
    const unit = this.unit();
    const values = {
      ...counts,
      ticks: { ...ticks, precision: 0, maxTicksLimit: 5 },
      max: unit.includes('%') ? 100 : undefined,
    };
    return {
      type: this.kind(),
      data: { labels: [...this.labels()], datasets: this.series().map((series) => this.dataset(series)) },
      options: {
        animation: false,
        maintainAspectRatio: false,
        indexAxis: this.horizontal() ? 'y' : 'x',
        interaction: { mode: 'index', intersect: false },
        scales: this.horizontal() ? { x: values, y: categories } : { x: categories, y: values },
        plugins: {
          datalabels: {
            color: text,
            font,
            borderRadius: 3,
            padding: { left: 3, right: 3, top: 1, bottom: 1 },
            backgroundColor: resolve(this.canvas().nativeElement, '--surface'),
            ...(isBar ? { align: 'center', anchor: 'center' } : { align: 'top', offset: 7 }),
            clamp: true,
            // Whatever would cover another one is left out.
            display: ({ chart, dataset, datasetIndex, dataIndex }) => {
              const values = dataset.data as readonly (number | null)[];
              const part = chart.getDatasetMeta(datasetIndex).data[dataIndex] as BarElement | undefined;
              const fits =
                !isBar || (part && fitsInto(part.getProps(['width', 'height']), values[dataIndex]!));
              return !!fits && hasValueLabel(values, dataIndex, isBar) && 'auto';
            },
          },
          tooltip: {
            titleFont: font,
            bodyFont: font,
            callbacks: {
              label: ({ dataset, formattedValue }) => ` ${dataset.label}: ${formattedValue}${unit}`,
            },
          },
        },
      },
    } as ChartConfiguration<Kind>;
  }

  private dataset({ label, colour: name, values }: ChartSeries) {
    const colour = resolve(this.canvas().nativeElement, name);
    const data = values.map((value) => value ?? null);
    const last = data.findLastIndex((value) => value !== null);
    const area = colour.replace(/^color\((.*?)(?: \/ .*)?\)$/, 'color($1 / 0.4)');
    if (this.kind() === 'bar') {
      const look = {
        backgroundColor: area,
        borderColor: colour,
        borderWidth: 1,
        borderRadius: 3,
        hoverBackgroundColor: colour,
        hoverBorderColor: colour,
      };
      return { label, data, ...look, borderSkipped: false, categoryPercentage: 0.8, barPercentage: 0.9 };
    }
    return {
      label,
      data,
      borderColor: colour,
      backgroundColor: area.replace('0.4)', '0.1)'),
      borderWidth: 2,
      stepped: true,
      fill: true,
      pointRadius: data.map((_, at) => (at === last ? 4 : 0)),
      pointBackgroundColor: colour,
    };
  }
}

/** The library paints on its own and knows no variables; mixing makes the browser answer with plain numbers. */
function resolve(element: HTMLElement, name: string): string {
  const probe = document.createElement('i');
  probe.style.color = `color-mix(in srgb, var(${name}) 100%, transparent 0%)`;
  element.parentElement?.append(probe);
  const { color } = getComputedStyle(probe);
  probe.remove();
  return color;
}
