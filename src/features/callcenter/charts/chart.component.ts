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
import type { Chart, ChartConfiguration, ScriptableLineSegmentContext } from 'chart.js';
import type { Context } from 'chartjs-plugin-datalabels';
import { getLogger } from '#foundation/contract/logging';
import { DarkModeHelper } from '#ui/frame/contract/dark-mode';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { percentText } from '../statistics/figures';
import { fitsInto, hasValueLabel, sumOnTop } from './value-labels';

export interface ChartSeries {
  readonly label: string;
  /** A colour of the style sheet, as in `--data-accepted`. */
  readonly colour: string;
  readonly values: readonly (number | undefined)[];
}

export type Unit = '' | 's' | '%';

/** The library compares all its kinds of charts with each other where these are not named. */
type Kind = 'bar' | 'line';

const redrawMs = 500;
/** Of the room for a bar, and for all that stands at one place. */
const [barPercentage, categoryPercentage] = [0.9, 0.8];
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
  readonly unit = input<Unit>('');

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
    const write = (value: number | string) =>
      unit === '%' ? percentText(Number(value)) : unit ? `${value} ${unit}` : String(value);
    const values = {
      ...counts,
      ticks: { ...ticks, precision: 0, maxTicksLimit: 5, callback: write },
      grace: isBar ? '10%' : 0,
      max: unit === '%' ? 100 : undefined,
    };
    return {
      type: this.kind(),
      data: { labels: [...this.labels()], datasets: this.series().map((series) => this.dataset(series)) },
      options: {
        animation: false,
        maintainAspectRatio: false,
        indexAxis: this.horizontal() ? 'y' : 'x',
        // The last value stands above the end of its line.
        layout: { padding: { right: isBar ? 0 : 16 } },
        interaction: { mode: 'index', intersect: false },
        scales: this.horizontal() ? { x: values, y: categories } : { x: categories, y: values },
        plugins: {
          datalabels: {
            color: resolve(this.canvas().nativeElement, '--text'),
            font,
            clamp: true,
            ...(isBar ? this.barLabels() : { align: 'top', offset: 4, formatter: write }),
            // Whatever would cover another one is left out.
            display: ({ dataset, dataIndex }) =>
              hasValueLabel(dataset.data as readonly (number | null)[], dataIndex, isBar) && 'auto',
          },
          tooltip: {
            titleFont: font,
            bodyFont: font,
            callbacks: {
              label: ({ dataset, parsed }) =>
                ` ${dataset.label}: ${write(this.horizontal() ? parsed.x! : parsed.y!)}`,
            },
          },
        },
      },
    } as ChartConfiguration<Kind>;
  }

  /**
   * Each part of the bars has its number where all of them have room for theirs; otherwise each bar has its sum, which
   * says nothing of shares.
   */
  private barLabels() {
    const values = this.series().flatMap((series) => series.values.filter((value) => !!value)) as number[];
    const [least, most] = [Math.min(...values), Math.max(...values)];
    const [across, count, isShare] = [this.horizontal(), this.labels().length, this.unit() === '%'];
    const allFit = ({ scales: { x, y } }: Chart) => {
      if (!x || !y) return false;
      const [amounts, along] = across ? [x, y.height] : [y, x.width];
      const length = Math.abs(amounts.getPixelForValue(least) - amounts.getPixelForValue(0));
      const breadth = (along / count) * categoryPercentage * barPercentage;
      return fitsInto(across ? { width: length, height: breadth } : { width: breadth, height: length }, most);
    };
    const place =
      <T>(inside: T, outside: T) =>
      ({ chart }: Context) =>
        allFit(chart) ? inside : outside;
    return {
      anchor: place('center', 'end'),
      align: place('center', this.horizontal() ? 'right' : 'top'),
      offset: place(0, 2),
      formatter: (value: number, { chart, datasetIndex, dataIndex }: Context) =>
        allFit(chart)
          ? value
          : (!isShare &&
              sumOnTop(
                chart.data.datasets.map(({ data }) => data[dataIndex] as number | null),
                datasetIndex,
              )) ||
            null,
    };
  }

  private dataset({ label, colour: name, values }: ChartSeries) {
    // Whoever chooses all colours still has to tell the series apart.
    const colour = resolve(this.canvas().nativeElement, name, 'none');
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
      return { label, data, ...look, borderSkipped: false, categoryPercentage, barPercentage };
    }
    return {
      label,
      data,
      borderColor: colour,
      backgroundColor: area.replace('0.4)', '0.1)'),
      borderWidth: 2,
      stepped: true,
      // Over a time without any value, the line is only hinted at.
      spanGaps: true,
      segment: {
        borderDash: ({ p0DataIndex, p1DataIndex }: ScriptableLineSegmentContext) =>
          p1DataIndex > p0DataIndex + 1 ? [2, 4] : undefined,
      },
      fill: true,
      pointRadius: data.map((_, at) => (at === last ? 4 : 0)),
      pointBackgroundColor: colour,
    };
  }
}

/** The library paints on its own and knows no variables; mixing makes the browser answer with plain numbers. */
function resolve(element: HTMLElement, name: string, forcedColors: 'auto' | 'none' = 'auto'): string {
  const probe = document.createElement('i');
  probe.style.setProperty('forced-color-adjust', forcedColors);
  probe.style.color = `color-mix(in srgb, var(${name}) 100%, transparent 0%)`;
  element.parentElement?.append(probe);
  const { color } = getComputedStyle(probe);
  probe.remove();
  return color;
}
