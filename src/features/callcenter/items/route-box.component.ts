import { Component, computed, inject, input } from '@angular/core';
import { DateHelper } from '#foundation/contract/dates';
import { TranslateService } from '#foundation/contract/texts';
import { AppRef } from '#ui/frame/contract/layout';
import { openDropdown } from '#ui/frame/shared/dropdown';
import { TranslatePipe } from '#ui/widgets/translate';
import { ChartComponent, type ChartSeries } from '../charts/chart.component';
import { calcDataLabels, type Point, withEnd } from '../charts/points';
import { DashboardState } from '../dashboard/dashboard-state';
import type { BoxContent, CcRouteConfigItem } from '../model/items';
import { historyTimeframes } from '../model/user-config';
import { type AgentStats, byName, statusOnRoute } from '../statistics/agent-stats';
import { acceptedSlices, type Figures, isDuration, noFigures, slicesOf } from '../statistics/figures';
import { CcAgentDetailsComponent } from './agent.component';
import { CcAgentStatusFilterComponent } from './agent-status-filter.component';
import { ServerSeconds } from './seconds';

const ways = [
  { key: 'accepted', colour: '--data-accepted', slices: acceptedSlices },
  { key: 'cancelled', colour: '--data-cancelled', slices: (of: Figures) => of.cancelledCallsSlices },
  { key: 'ended', colour: '--data-ended', slices: (of: Figures) => of.rejectedCallsSlices },
  {
    key: 'answeringMachine',
    colour: '--data-machine',
    slices: (of: Figures) => of.answeringMachineCallsSlices,
  },
  { key: 'other', colour: '--data-other', slices: (of: Figures) => of.otherMissedCallsSlices },
] as const;

const sum = (values: readonly (number | undefined)[]) =>
  values.reduce<number>((total, value) => total + (value ?? 0), 0);

const timeOf = ({ start }: Point) => DateHelper.formatTime(start);
const fewBars = 10;
/** A bar stands for a span of time, which is named where there is room. */
const spansOf = (points: readonly Point[]) =>
  points.map((point) =>
    points.length > fewBars ? timeOf(point) : `${timeOf(point)} – ${DateHelper.formatTime(point.end)}`,
  );

/** One of the two places below a line, where users choose between a few charts and the people. */
@Component({
  selector: 'cc-route-box',
  imports: [CcAgentDetailsComponent, CcAgentStatusFilterComponent, ChartComponent, TranslatePipe],
  host: { class: 'card', '[style.--span]': 'span()' },
  templateUrl: './route-box.component.html',
  styles: '.card-head { flex-wrap: wrap; } .title { flex: none; max-width: 100%; }',
  styleUrl: './people.css',
})
export class CcRouteBoxComponent {
  readonly item = input.required<CcRouteConfigItem>();
  readonly number = input.required<1 | 2>();
  readonly span = input(12);
  readonly figures = input.required<Figures | undefined>();
  readonly agents = input<readonly AgentStats[]>([]);

  protected readonly state = inject(DashboardState);
  private readonly texts = inject(TranslateService);
  private readonly app = inject(AppRef);
  private readonly server = inject(ServerSeconds).follow();
  private readonly configUserRoute = computed(() => this.state.viewOf('Route', this.item().id));

  protected readonly contents = computed(() => this.item()[`box${this.number()}`]);
  protected readonly content = computed(() => {
    const chosen = this.configUserRoute()[`box${this.number()}Selected`];
    return this.contents().find((content) => content === chosen) ?? this.contents()[0];
  });
  protected readonly timeframe = computed(
    () => this.configUserRoute()[`timeframeByTypeBox${this.number()}`][this.content()!] ?? 'Values',
  );

  protected readonly statuses = computed(() => this.agents().map(statusOnRoute));
  protected readonly agentStatus = computed(() => this.configUserRoute()[`agentStatusBox${this.number()}`]);
  protected readonly shownAgents = computed(() => {
    const wanted = this.agentStatus();
    return this.agents()
      .filter((agent) => !wanted.length || wanted.includes(statusOnRoute(agent)))
      .sort(byName);
  });

  protected readonly chart = computed(() => {
    const [content, figures, timeframe] = [this.content(), this.figures() ?? noFigures, this.timeframe()];
    if (!content || content === 'Agents') return undefined;
    // Time moves on also where nobody calls.
    this.server.minuteEnd();
    const now = figures.version ? Math.max(Date.now(), figures.fromStartDateTime) : Date.now();
    const title = this.texts.getTranslation(`app.callcenter.config.route.box.${content}`);
    const lay = (slices: readonly number[]) => calcDataLabels(figures, slices, timeframe, now);
    if (content === 'CallStatus') {
      const labels = spansOf(lay(figures.countSlices ?? []));
      const series = ways.map(({ key, colour, slices }) => {
        const values = lay(slices(figures) ?? []).map(({ value }) => value);
        const label = this.texts.getTranslation(`app.callcenter.callStatus.${key}`);
        return { label, colour, total: sum(values), values };
      });
      return { kind: 'bar', title, labels, series: series.filter(({ total }) => total), unit: '' } as const;
    }
    const divisor = isDuration(content) ? 1000 : 1;
    const calls = lay(figures.countSlices ?? []);
    // Nobody has waited for zero seconds where nobody called.
    const isKnown = (at: number) => !content.startsWith('Avg') || !!calls[at]?.value;
    const slices = lay(slicesOf(figures, content)).map((point, at) =>
      isKnown(at) ? point : { ...point, value: undefined },
    );
    const points = withEnd(slices);
    const values = points.map(({ value }) => (value === undefined ? undefined : Math.round(value / divisor)));
    const series: ChartSeries[] = [{ label: title, colour: '--accent', values }];
    const unit = isDuration(content) ? 's' : '';
    return { kind: 'line', title, labels: points.map(timeOf), series, unit } as const;
  });

  protected readonly hasValues = computed(() =>
    this.chart()?.series.some(({ values }) => values.some((value) => value !== undefined)),
  );
  protected readonly legend = computed(() => {
    const chart = this.chart();
    return chart?.kind === 'bar' ? chart.series : [];
  });

  protected saveStatus(agentStatus: ReturnType<typeof this.agentStatus>): void {
    this.state.updateUserConfig(this.item(), { [`agentStatusBox${this.number()}`]: agentStatus });
  }

  protected async chooseContent(anchor: HTMLElement): Promise<void> {
    const chosen = await openDropdown<BoxContent>(this.app, anchor, {
      name: this.texts.getTranslation('app.callcenter.config.route.box'),
      options: this.contents().map((value) => ({
        value,
        labelKey: `app.callcenter.config.route.box.${value}`,
        hintKey: `app.callcenter.config.route.box.${value}.description`,
      })),
      selectedOption: this.content(),
    });
    if (chosen?.value)
      this.state.updateUserConfig(this.item(), { [`box${this.number()}Selected`]: chosen.value });
  }

  protected async chooseTimeframe(anchor: HTMLElement): Promise<void> {
    const chosen = await openDropdown(this.app, anchor, {
      name: this.texts.getTranslation('app.callcenter.history.timeframe'),
      options: historyTimeframes.map((value) => ({
        value,
        labelKey: `app.callcenter.history.timeframe.${value}`,
      })),
      selectedOption: this.timeframe(),
    });
    if (!chosen?.value) return;
    const list = `timeframeByTypeBox${this.number()}` as const;
    this.state.updateUserConfig(this.item(), {
      [list]: { ...this.configUserRoute()[list], [this.content()!]: chosen.value },
    });
  }
}
