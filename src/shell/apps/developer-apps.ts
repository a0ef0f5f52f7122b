import { activeCallsApp } from '#features/call-screens/contract/apps';
import { inboxApp } from '#features/people/contract/apps';
import type { AppType } from '#ui/frame/contract/layout';

/** For us alone: shows one part of the application by itself. English, and in no user's menu. */
export interface DeveloperApp {
  readonly id: string;
  readonly name: string;
  readonly type: AppType;
  readonly group: 'dev' | 'experimental';
  /** Opens it alone, with `?devpage=` and this word. */
  readonly page?: string;
  /** Each opening begins anew. */
  readonly several?: boolean;
}

const app = (name: string, load: AppType['load'], createSettings?: () => unknown): AppType => ({
  name,
  load,
  createSettings,
});

export const analyserApp = app('ParseErrorReportAppComponent', () =>
  import('#features/diagnostics/analyser/parse-error-report-app.component').then(
    (file) => file.ParseErrorReportAppComponent,
  ),
);

export const developerApps: readonly DeveloperApp[] = [
  {
    id: 'app.miscTest',
    name: 'This and that',
    page: 'misc',
    group: 'dev',
    type: app('MiscTestAppComponent', () =>
      import('#features/diagnostics/developer/misc-test.component').then((file) => file.MiscTestAppComponent),
    ),
  },
  {
    id: 'app.test.forms',
    name: 'Forms',
    group: 'dev',
    several: true,
    type: app('FormsTestAppComponent', () =>
      import('#ui/forms/samples/samples.component').then((file) => file.FormsTestAppComponent),
    ),
  },
  { id: 'app.inbox', name: 'Inbox', group: 'dev', type: inboxApp },
  {
    id: 'app.test.icons',
    name: 'Icons',
    page: 'icons',
    group: 'dev',
    type: app('IconTestAppComponent', () =>
      import('#features/diagnostics/developer/icon-test.component').then((file) => file.IconTestAppComponent),
    ),
  },
  {
    id: 'app.test.buttons',
    name: 'Buttons',
    page: 'buttons',
    group: 'dev',
    type: app('ButtonTestAppComponent', () =>
      import('#features/diagnostics/developer/button-test.component').then(
        (file) => file.ButtonTestAppComponent,
      ),
    ),
  },
  {
    id: 'app.test1',
    name: 'Sizes',
    group: 'experimental',
    type: app('TestAppComponent', () =>
      import('#features/diagnostics/developer/test-app.component').then((file) => file.TestAppComponent),
    ),
  },
  {
    id: 'app.screensharing',
    name: 'Screen sources',
    group: 'experimental',
    type: app('ScreenSharingTestComponent', () =>
      import('#features/diagnostics/developer/screen-sharing-test.component').then(
        (file) => file.ScreenSharingTestComponent,
      ),
    ),
  },
  {
    id: 'app.remoteControl',
    name: 'Remote control',
    group: 'experimental',
    type: app('RemoteControlTestComponent', () =>
      import('#features/diagnostics/developer/remote-control-test.component').then(
        (file) => file.RemoteControlTestComponent,
      ),
    ),
  },
  {
    id: 'app.callLayoutTest',
    name: 'Call layouts',
    page: 'call-layouts',
    group: 'experimental',
    type: app(
      'CallLayoutTestComponent',
      () =>
        import('#features/diagnostics/developer/call-layout-test.component').then(
          (file) => file.CallLayoutTestComponent,
        ),
      () => ({ method: 'Grid', participants: ['1', '2', '3', '4'], percentage: 75 }),
    ),
  },
  {
    id: 'app.cameraTestAppComponent',
    name: 'Camera and sound',
    group: 'experimental',
    type: app('CameraTestAppComponent', () =>
      import('#features/webrtc/device-test/camera-test-app.component').then(
        (file) => file.CameraTestAppComponent,
      ),
    ),
  },
  {
    id: 'app.keyboardLegendAppComponent',
    name: 'Keys',
    page: 'keys',
    group: 'experimental',
    type: app('KeyboardLegendAppComponent', () =>
      import('#features/diagnostics/developer/keyboard-legend.component').then(
        (file) => file.KeyboardLegendAppComponent,
      ),
    ),
  },
  {
    id: 'app.NotificationTestApp',
    name: 'Notifications',
    page: 'notifications',
    group: 'experimental',
    type: app('NotificationTestAppComponent', () =>
      import('#features/notifications/samples/notification-samples.component').then(
        (file) => file.NotificationTestAppComponent,
      ),
    ),
  },
  {
    id: 'app.cssQueryTestAppComponent',
    name: 'Pointer',
    page: 'pointer',
    group: 'experimental',
    type: app('CssQueryTestAppComponent', () =>
      import('#features/diagnostics/developer/css-query-test-app.component').then(
        (file) => file.CssQueryTestAppComponent,
      ),
    ),
  },
  {
    id: 'app.ActiveCallsListAppComponent',
    name: 'Active calls',
    group: 'experimental',
    type: activeCallsApp,
  },
  {
    id: 'app.statisticsMonitor',
    name: 'Monitor',
    group: 'experimental',
    type: app(
      'StatisticsMonitorTestAppComponent',
      () =>
        import('#features/diagnostics/developer/statistics-monitor-test-app.component').then(
          (file) => file.StatisticsMonitorTestAppComponent,
        ),
      () => ({ widgets: {} }),
    ),
  },
];
