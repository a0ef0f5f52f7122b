import { Component, computed, inject } from '@angular/core';
import { ActiveCallControlsService } from '#features/call-screens/contract/active-call-controls';
import {
  CallControlSettingsService,
  type CallDeviceSettings,
  type CallMode,
  type PersistedCallControlSettings,
} from '#features/calls/contract/call-control-settings';
import { environment } from '#foundation/contract/client';
import { DesktopShellFlags } from '#foundation/platform/shell';
import { AppSettingsService } from '#ui/frame/contract/app-settings';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { UiModeService } from '#ui/frame/contract/ui-mode';
import { osIntegrationSettings } from '../contract/os-integration-settings';
import { SettingDurationComponent } from '../setting-duration.component';
import { SettingMoreComponent } from '../setting-more.component';
import { bindRequest, bindSetting, bindStored, type SettingBinding } from '../shared/binding';
import { followExternalConfig } from '../shared/external-config';
import { SettingChoiceComponent, SettingSwitchComponent } from '../shared/setting-controls.component';
import { CallDeveloperSwitchesComponent } from './call-developer-switches.component';

const modes: readonly CallMode[] = ['VideoScreen', 'All', 'None', 'WebRtc', 'Auto'];

/** When running calls come forward by themselves. */
@Component({
  selector: 'call-screen-settings',
  imports: [
    CallDeveloperSwitchesComponent,
    SettingChoiceComponent,
    SettingDurationComponent,
    SettingMoreComponent,
    SettingSwitchComponent,
  ],
  template: `
    @if (!isSimple()) {
      <setting-choice
        label="settings.openActiveCalls"
        [options]="modes"
        [binding]="mode"
        [disabled]="background()"
      />
      <setting-switch
        label="settings.openActiveCalls.ringing"
        [binding]="ringing"
        [disabled]="background() || mode.value() === 'All'"
      />
    }
    <setting-switch label="settings.autoAnswer" [binding]="autoAnswer" [disabled]="answerIsForced()" />
    <setting-more>
      @if (!isSimple()) {
        <setting-choice
          label="settings.openActiveCalls.small"
          hint="settings.openActiveCalls.small.hint"
          [options]="modes"
          [binding]="modeOnSmall"
        />
        <setting-switch
          label="settings.openActiveCalls.small.ringing"
          [binding]="ringingOnSmall"
          [disabled]="modeOnSmall.value() === 'All'"
        />
      }
      @if (desktop) {
        <setting-switch
          label="settings.preferActiveCallsAsTab"
          hint="settings.preferActiveCallsAsTab.hint"
          [binding]="asTab"
          [disabled]="background()"
        />
        <setting-switch label="settings.activeCallWindowAlwaysOnTop" [binding]="onTop" />
        <setting-switch label="settings.automaticClose" hint="settings.automaticClose.hint" [binding]="closes" />
        @if (closes.value()) {
          <setting-duration label="settings.automaticClose.after" [binding]="closesAfter" />
        }
      }
      <setting-switch label="settings.dialWithOs" hint="settings.dialWithOs.hint" [binding]="dialWithOs" />
      @if (development) { <call-developer-switches /> }
    </setting-more>
  `,
})
export class CallScreenSettingsComponent {
  protected readonly development = !environment.production;
  protected readonly desktop = DesktopShellFlags.desktopHost;
  protected readonly modes = modes.map((value) => ({ value, labelKey: `CallMode.${value}` }));

  /** The simple interface decides it alone. */
  protected readonly isSimple = dataEventToSignal(inject(UiModeService).simpleUi);

  private readonly calls = inject(CallControlSettingsService);
  private readonly chosen = dataEventToSignal(this.calls.callDeviceSettings);
  private readonly config = followExternalConfig();
  /** Administrators want no window to open by itself. */
  protected readonly background = computed(() => !!this.config()?.stayInBackground);
  protected readonly answerIsForced = computed(() => this.config()?.autoAnswerAllowed !== undefined);

  protected readonly mode = this.bind('openActiveCallsForCalls');
  protected readonly ringing = this.bind('openActiveCallsRinging');
  protected readonly modeOnSmall = this.bind('openActiveCallsForCallsOnSmall');
  protected readonly ringingOnSmall = this.bind('openActiveCallsRingingOnSmall');
  protected readonly autoAnswer = this.bind('autoAnswerAllowed');

  protected readonly asTab = bindSetting(inject(AppSettingsService).preferActiveCallsAsTab);
  protected readonly closes = bindSetting(inject(ActiveCallControlsService).automaticClose);
  protected readonly closesAfter = bindStored(osIntegrationSettings.activeCallsWindowDurationMs);
  protected readonly dialWithOs = bindSetting(inject(AppSettingsService).dialWithOs);
  protected readonly onTop = bindStored(osIntegrationSettings.activeCallWindowAlwaysOnTop);

  private bind<K extends keyof CallDeviceSettings & keyof PersistedCallControlSettings>(
    name: K,
  ): SettingBinding<NonNullable<CallDeviceSettings[K]>> {
    const value = computed(() => this.chosen()?.[name] ?? undefined);
    return bindRequest(value, (wanted) => this.calls.updateSettings({ [name]: wanted }));
  }
}
