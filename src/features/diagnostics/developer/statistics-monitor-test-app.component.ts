import { Component, computed } from '@angular/core';
import { activeCallsApp } from '#features/call-screens/contract/apps';
import { callCenterDashboardApp } from '#features/callcenter/contract/apps';
import { presenceApp } from '#features/people/contract/apps';
import { InlineAppComponent } from '#ui/forms/shared/inline-app.component';
import type { AppType } from '#ui/frame/contract/layout';
import { nameTestApp } from './name-test-app';

const widgetTypes: Readonly<Record<string, AppType>> = {
  Presence: presenceApp,
  'Call list': activeCallsApp,
  Agents: callCenterDashboardApp,
  Queue: callCenterDashboardApp,
};

interface MonitorSettings {
  readonly widgets: Readonly<Record<string, string>>;
}

/** Apps within an app, as many as one likes. */
@Component({
  selector: 'statistics-monitor-test-app',
  imports: [InlineAppComponent],
  template: `
    <h2 class="title">Statistics Monitor Test App</h2>
    <div class="line">
      @for (name of names; track name) {
        <button class="btn" type="button" (click)="add(name)">Add {{ name }}</button>
      }
      <button class="btn" type="button" (click)="settings.set({ widgets: {} })">Clear all</button>
    </div>
    <div class="widgets">
      @for (widget of widgets(); track widget.key) {
        <section class="card">
          <div class="line">
            <span class="caption grow">{{ widget.key }}</span>
            <button class="btn btn-s" type="button" (click)="remove(widget.key)">Remove</button>
          </div>
          <inline-app [appType]="widget.type" />
        </section>
      }
    </div>
  `,
  styles: `
    :host { display: grid; align-content: start; gap: var(--space-3); padding: var(--space-4); }
    .widgets { display: grid; grid-template-columns: repeat(auto-fill, minmax(20rem, 1fr)); gap: var(--space-4); }
  `,
})
export class StatisticsMonitorTestAppComponent {
  protected readonly settings = nameTestApp<MonitorSettings>('Monitor').appSettings;
  protected readonly names = Object.keys(widgetTypes);
  protected readonly widgets = computed(() =>
    Object.entries(this.settings().widgets).flatMap(([key, name]) => {
      const type = widgetTypes[name];
      return type ? [{ key, type }] : [];
    }),
  );

  protected add(name: string): void {
    this.settings.update(({ widgets }) => ({ widgets: { ...widgets, [`widget-${Date.now()}`]: name } }));
  }

  protected remove(key: string): void {
    this.settings.update(({ widgets: { [key]: _, ...widgets } }) => ({ widgets }));
  }
}
