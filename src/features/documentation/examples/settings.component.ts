import { Component, computed, inject, signal } from '@angular/core';
import { ApiClientService } from '#api/contract/api-client';
import { CallControlSettingsService, type CallMode } from '#features/calls/contract/call-control-settings';
import { NotificationSettingsService } from '#features/notifications/contract/notification-settings';
import type { SectionId } from '#features/settings/contract/sections';
import { UnifiedSettingsService } from '#features/settings/contract/settings-app';
import { AutostartSettingComponent } from '#features/settings/shared/autostart-setting.component';
import { bindRequest } from '#features/settings/shared/binding';
import { followExternalConfig } from '#features/settings/shared/external-config';
import {
  SettingChoiceComponent,
  SettingSwitchComponent,
} from '#features/settings/shared/setting-controls.component';
import { DesktopShellFlags } from '#foundation/platform/shell';
import { OsNotificationService } from '#host/contract/os-notifications';
import { AppRef, LayoutManager } from '#ui/frame/contract/layout';
import { NotificationService } from '#ui/frame/contract/notifications';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { TypeRegistryService } from '#ui/frame/contract/type-registry';
import { downloadInstaller } from '#ui/frame/shared/installer';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { ExampleComponent } from './example';

// These are the reader's own settings, changed right where they are explained.

const modes: readonly CallMode[] = ['Auto', 'All', 'WebRtc', 'VideoScreen', 'None'];

@Component({
  selector: 'call-window-setting',
  imports: [SettingChoiceComponent, SettingSwitchComponent],
  template: `
    <setting-choice label="settings.openActiveCalls" [options]="modes" [binding]="mode" [disabled]="background()" />
    <setting-switch
      label="settings.openActiveCalls.ringing"
      [binding]="ringing"
      [disabled]="background() || mode.value() === 'All'"
    />
  `,
})
export class CallWindowSettingComponent extends ExampleComponent {
  protected readonly modes = modes.map((value) => ({ value, labelKey: `CallMode.${value}` }));
  private readonly calls = inject(CallControlSettingsService);
  private readonly config = followExternalConfig();
  /** Administrators want no window to open by itself. */
  protected readonly background = computed(() => !!this.config()?.stayInBackground);
  private readonly chosen = dataEventToSignal(this.calls.callDeviceSettings);
  protected readonly mode = bindRequest(
    computed(() => this.chosen()?.openActiveCallsForCalls),
    (openActiveCallsForCalls: CallMode) => this.calls.updateSettings({ openActiveCallsForCalls }),
  );
  protected readonly ringing = bindRequest(
    computed(() => this.chosen()?.openActiveCallsRinging),
    (openActiveCallsRinging: boolean) => this.calls.updateSettings({ openActiveCallsRinging }),
  );
}

@Component({
  selector: 'autostart-example',
  imports: [AutostartSettingComponent],
  template: '<autostart-setting />',
})
export class AutostartExampleComponent extends ExampleComponent {}

@Component({
  selector: 'notification-setting',
  imports: [SettingSwitchComponent],
  template: `
    <setting-switch label="notificationSettings.external.on" [binding]="external" [disabled]="!!forced()" />
  `,
})
export class NotificationSettingComponent extends ExampleComponent {
  private readonly settings = inject(NotificationSettingsService);
  private readonly system = inject(OsNotificationService);
  protected readonly forced = dataEventToSignal(this.settings.forcedCallNotifications);
  private readonly stored = dataEventToSignal(this.settings.externalNotifications);
  protected readonly external = bindRequest(
    computed(() => (this.forced() ? this.forced() !== 'None' : this.stored())),
    async (on: boolean) => {
      // A browser asks only when somebody has just clicked.
      if (on && !DesktopShellFlags.desktopHost) await this.system.requestPermission();
      await this.settings.externalNotifications.set(on);
    },
  );
}

/** Leads to what the active profile keeps: its settings, or one section of them. */
@Component({
  selector: 'open-profile',
  imports: [TranslatePipe],
  template: `
    <button [class]="parameters()['plainText'] ? 'link' : 'btn'" type="button" (click)="openProfileApp($event)">
      {{ 'settings.section.' + (section() ?? 'profile') | translate }}
    </button>
  `,
})
export class OpenProfileComponent extends ExampleComponent {
  private readonly app = inject(AppRef);
  private readonly settings = inject(UnifiedSettingsService, { optional: true });
  protected readonly section = computed(() => this.parameters().section as SectionId | undefined);

  protected openProfileApp(event: Event): void {
    event.stopPropagation();
    void this.settings?.openProfileOnly(this.section(), this.app);
  }
}

/** The button of the menu, for those who look for it. */
@Component({
  selector: 'open-navigation',
  imports: [TooltipDirective, TranslatePipe],
  template: `
    <button
      class="btn btn-icon btn-s"
      type="button"
      [text-tooltip]="'app.navigation' | translate"
      (click)="openNavigation($event)"
    >
      <i class="icon icon-menu" aria-hidden="true"></i>
    </button>
  `,
})
export class OpenNavigationComponent extends ExampleComponent {
  private readonly layout = inject(LayoutManager);
  private readonly menu = inject(TypeRegistryService).getAppType('NavigationComponent');

  protected openNavigation(event: Event): void {
    event.stopPropagation();
    if (this.menu) void this.layout.openApp('Navigation', 'navigation', this.menu);
  }
}

/** For Macs that only run the older program; it is offered once somebody has asked for it. */
@Component({
  selector: 'older-mac',
  imports: [TranslatePipe],
  template: `
    <button class="link" type="button" (click)="confirm($event)">
      {{ 'app.documentation.download.macx64.old' | translate }}
    </button>
    @if (confirmShowIntelMacDownload()) {
      <p>
        <button class="btn" type="button" (click)="download()">
          <i class="icon icon-download" aria-hidden="true"></i>{{ 'settings.installer.mac' | translate }}
        </button>
      </p>
    }
  `,
  styles: 'p { margin-top: var(--space-3); }',
})
export class OlderMacComponent extends ExampleComponent {
  protected readonly confirmShowIntelMacDownload = signal(false);
  private readonly api = inject(ApiClientService);
  private readonly notifications = inject(NotificationService);

  protected confirm(event: Event): void {
    event.stopPropagation();
    this.confirmShowIntelMacDownload.set(true);
  }

  protected download(): Promise<void> {
    return downloadInstaller(this.api.baseUrl, 'mac', this.notifications);
  }
}
