import { Component, computed, effect, inject, input, signal, untracked } from '@angular/core';
import { PresenceService } from '#features/people/contract/presence';
import { DateHelper } from '#foundation/contract/dates';
import { TranslateService } from '#foundation/contract/texts';
import { OsIntegrationService } from '#host/contract/os-integration';
import { NotificationService } from '#ui/frame/contract/notifications';
import { TranslatePipe } from '#ui/widgets/translate';
import { DashboardState } from '../dashboard/dashboard-state';
import type { CcAlarmConfigItem } from '../model/items';
import { type AlarmLogEntry, alarmRules, checkAlarms, clearAlarms } from '../statistics/alarms';
import { percentText } from '../statistics/figures';
import type { RouteStats } from '../statistics/route-stats';
import { PeriodComponent } from './period.component';
import { RouteNameComponent } from './route-name.component';
import { ServerSeconds } from './seconds';

const pageSize = 8;
/** The list keeps it, and it lies on the buttons of the dashboard. */
const shownMsecs = 4000;

/** Says when a line gets worse than agreed, and keeps a list of it while the dashboard is open. */
@Component({
  selector: 'cc-alarm',
  imports: [PeriodComponent, RouteNameComponent, TranslatePipe],
  host: { class: 'card', style: '--span: 4' },
  template: `
    <div class="card-head">
      <h3 class="title">{{ 'app.callcenter.config.item.Alarm' | translate }}</h3>
      <cc-period class="grow" [figures]="counted()" />
      @if (visible().length) {
        <button type="button" class="btn btn-quiet btn-s" (click)="resetLog()">{{ 'app.callcenter.config.alarm.reset-log' | translate }}</button>
      }
    </div>
    @for (name of switches; track name) {
      <label class="choice">
        <input type="checkbox" class="check" [checked]="configUserAlarm()[name]" [disabled]="name === 'notificationsOnDnd' && !configUserAlarm().notifications"
          (change)="toggle(name)" />
        {{ 'app.callcenter.config.alarm.' + name | translate }}
      </label>
    }
    @for (entry of shown(); track entry) {
      <div class="row">
        <i [class]="'icon icon-' + (entry.resolved ? 'success muted' : 'warning')" [style.color]="entry.resolved ? null : 'var(--warning)'" aria-hidden="true"></i>
        <div class="row-main">
          <span class="row-name">{{ describe(entry) }}</span>
          <small><cc-route-name [routeId]="entry.routeId" /></small>
        </div>
        <span class="row-end">{{ dateTime(entry.timestamp) }}</span>
      </div>
    } @empty { <p class="muted">{{ (isWrong() ? 'app.callcenter.config.alarm.cleared' : 'app.callcenter.config.alarm.none') | translate }}</p> }
    @if (pages().length > 1) {
      <div class="segments">
        @for (number of pages(); track number) {
          <button type="button" [attr.aria-pressed]="number === page()" (click)="wantedPage.set(number)">{{ number }}</button>
        }
      </div>
    }
  `,
  styles:
    ':host { display: grid; align-content: start; gap: var(--space-2); } .card-head { margin: 0; } .row-name { white-space: normal; }',
})
export class CcAlarmComponent {
  readonly configAlarm = input.required<CcAlarmConfigItem>();
  readonly stats = input<readonly RouteStats[]>([]);

  protected readonly state = inject(DashboardState);
  private readonly notifications = inject(NotificationService);
  private readonly presence = inject(PresenceService);
  private readonly host = inject(OsIntegrationService, { optional: true });
  private readonly texts = inject(TranslateService);
  private readonly server = inject(ServerSeconds).follow();

  protected readonly switches = ['notifications', 'notificationsOnDnd'] as const;
  protected readonly dateTime = (time: number) => DateHelper.formatDateTime(time);
  protected readonly configUserAlarm = computed(() => this.state.viewOf('Alarm', this.configAlarm().id));

  private readonly log = signal<readonly AlarmLogEntry[]>([]);
  protected readonly isWrong = computed(() => this.log().some(({ resolved }) => !resolved));
  protected readonly counted = computed(() => this.stats().map(({ figures }) => figures));
  protected readonly visible = computed(() => this.log().filter(({ cleared }) => !cleared));
  protected readonly pages = computed(() =>
    Array.from({ length: Math.ceil(this.visible().length / pageSize) }, (_, at) => at + 1),
  );
  protected readonly wantedPage = signal(1);
  protected readonly page = computed(() => Math.max(1, Math.min(this.wantedPage(), this.pages().length)));
  protected readonly shown = computed(() =>
    this.visible().slice((this.page() - 1) * pageSize, this.page() * pageSize),
  );

  constructor() {
    effect(() => {
      const [routes, item, now] = [this.stats(), this.configAlarm(), this.server.now()];
      untracked(() => {
        const before = this.log();
        const log = checkAlarms(before, routes, item, now);
        if (log === before) return;
        this.log.set(log);
        for (const entry of log) if (!entry.resolved && !before.includes(entry)) this.notify(entry);
      });
    });
  }

  protected toggle(name: 'notifications' | 'notificationsOnDnd'): void {
    this.state.updateUserConfig(this.configAlarm(), { [name]: !this.configUserAlarm()[name] });
  }

  protected resetLog(): void {
    this.log.update(clearAlarms);
  }

  protected describe({ rule, value, threshold }: AlarmLogEntry): string {
    const { unit, better } = alarmRules[rule];
    const name = this.texts.getTranslation(`app.callcenter.config.field.${rule}`);
    const text = (amount: number) => (unit === '%' ? percentText(amount) : `${amount}\u00a0${unit}`);
    return `${name} ${text(value)} (${better === 'higher' ? '<' : '>'}\u00a0${text(threshold)})`;
  }

  private notify(entry: AlarmLogEntry): void {
    const { notifications, notificationsOnDnd } = this.configUserAlarm();
    const own = this.presence.onOwnGlobalPersonPresence.value;
    const isDnd =
      own?.simplePhoneStatus === 'Dnd' || own?.chatStatus === 'Dnd' || !!this.host?.osDoNotDisturbMode.value;
    if (!notifications || (isDnd && !notificationsOnDnd)) return;
    const line = this.stats().find(({ routeId }) => routeId === entry.routeId)?.state.displayName;
    this.notifications.publishNotification({
      type: 'Warn',
      iconCssClass: 'icon-warning tone-warning',
      lines: [{ msg: this.describe(entry) }, line ? { msg: line } : undefined],
      expiresAfterDisplayedMs: shownMsecs,
    });
  }
}
