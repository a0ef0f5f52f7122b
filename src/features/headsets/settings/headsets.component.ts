import { Component, computed, inject } from '@angular/core';
import { AudioDeviceConfigService } from '#features/calls/contract/audio-device-config';
import { CallControlSettingsService } from '#features/calls/contract/call-control-settings';
import { CallControlService } from '#features/calls/contract/calls';
import { bindRequest, bindStored, type SettingBinding } from '#features/settings/shared/binding';
import { SettingComponent } from '#features/settings/shared/setting.component';
import { SettingSwitchComponent } from '#features/settings/shared/setting-controls.component';
import { environment } from '#foundation/contract/client';
import { TranslateService } from '#foundation/contract/texts';
import { WindowHelper } from '#foundation/contract/windows';
import { type DriverName, type HeadsetInfo, HeadsetIntegrationService } from '#host/contract/headsets';
import type { NotificationText } from '#ui/frame/contract/notification';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { TranslatePipe } from '#ui/widgets/translate';
import { browserDrivers } from '../browser-drivers';
import { allowedHeadsetDrivers } from '../contract/allowed-drivers';
import { HeadsetProbeComponent } from './headset-probe.component';
import { JabraRuleComponent } from './jabra-rule.component';

/** Which headsets are there, and whether their buttons answer calls. */
@Component({
  selector: 'headsets-settings',
  imports: [
    HeadsetProbeComponent,
    JabraRuleComponent,
    SettingComponent,
    SettingSwitchComponent,
    TranslatePipe,
  ],
  template: `
    @for (headset of headsets(); track headset.headsetId) {
      <ui-setting
        [text]="headset.label"
        [note]="(headset.headsetId === inUse() ? 'settings.headset.inUse' : 'settings.headset.connected') | translate"
        [problem]="headset.problem"
      >
        @if (headset.headsetId !== inUse()) {
          <button class="btn" type="button" (click)="use(headset.headsetId)">
            {{ 'settings.headset.use' | translate }}
          </button>
        }
      </ui-setting>
    } @empty {
      <ui-setting [text]="'settings.headset.none' | translate" hint="settings.headset.none.hint" />
    }
    @for (warning of warnings(); track warning.deviceId) {
      <p class="setting warning" role="status">{{ warning.msgKey | translate: warning.msgArgs }}</p>
    }
    @if (headsets().length) {
      <setting-switch
        label="settings.headset.buttons"
        [hint]="isCalling() ? 'settings.headset.buttons.inCall' : 'settings.headset.buttons.hint'"
        [binding]="buttons"
        [disabled]="isCalling()"
      />
    }
    @for (driver of drivers; track driver.name) {
      <setting-switch
        [label]="'settings.headset.driver.' + driver.name"
        [hint]="'settings.headset.driver.' + driver.name + '.hint'"
        [binding]="driver.binding"
      />
    }
    @if (!hasJabra()) { <jabra-rule /> }
    @if (isDeveloper) { <headset-probe /> }
  `,
  styles: '.warning { color: var(--warning); }',
})
export class HeadsetsComponent {
  private readonly service = inject(HeadsetIntegrationService);
  private readonly texts = inject(TranslateService);
  private readonly configs = inject(AudioDeviceConfigService);
  private readonly settings = inject(CallControlSettingsService);
  private readonly list = dataEventToSignal(this.service.headsetList);
  private readonly selected = dataEventToSignal(this.configs.selectedConfig);
  private readonly chosen = dataEventToSignal(this.settings.callDeviceSettings);
  private readonly calls = dataEventToSignal(inject(CallControlService).ownActiveCalls);

  protected readonly headsets = computed(() =>
    (this.list()?.headsets ?? []).map((headset) => ({ ...headset, problem: this.problemOf(headset) })),
  );
  protected readonly hasJabra = computed(() =>
    this.headsets().some(({ driverType }) => driverType === 'JABRA'),
  );
  protected readonly inUse = computed(() => this.selected()?.headsetId);
  protected readonly warnings = dataEventToSignal(this.configs.headsetWarningsWithoutConfig, {
    initialValue: [],
  });
  /** In the middle of a call, the headset would no longer know what it shows. */
  protected readonly isCalling = computed(() => !!this.calls()?.calls.length);
  protected readonly buttons = bindRequest<boolean>(
    computed(() => !this.chosen()?.headsetButtonsDisabled),
    (on) => this.settings.updateSettings({ headsetButtonsDisabled: !on }),
  );

  private readonly allowed = bindStored(allowedHeadsetDrivers);
  protected readonly drivers = (WindowHelper.windowType === 'Browser' ? browserDrivers() : []).map(
    (name) => ({ name, binding: this.bindDriver(name) }),
  );

  protected readonly isDeveloper = !environment.production;

  private problemOf({ warnings }: HeadsetInfo): NotificationText | undefined {
    const texts = warnings.map((key) => this.texts.getTranslation(key));
    return texts.length ? { msg: texts.join(' ') } : undefined;
  }

  protected use(headsetId: string): void {
    void this.configs.selectAudioConfigFromHeadsetId(headsetId);
  }

  private bindDriver(name: DriverName): SettingBinding<boolean> {
    const { value, set, ...common } = this.allowed;
    return {
      ...common,
      value: computed(() => !!value()?.includes(name)),
      set: async (on) => {
        const others = (value() ?? []).filter((other) => other !== name);
        await set(on ? [...others, name] : others);
        // The browser lets the user choose a device only right after a click.
        if (on) await this.service.allowHeadsetConnection(name);
      },
    };
  }
}
