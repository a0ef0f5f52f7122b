import { Component, computed, inject } from '@angular/core';
import { bindRequest, bindSetting, type SettingBinding } from '#features/settings/shared/binding';
import { MediaAccessComponent } from '#features/settings/shared/media-access.component';
import { SettingComponent } from '#features/settings/shared/setting.component';
import {
  SettingChoiceComponent,
  type SettingOption,
} from '#features/settings/shared/setting-controls.component';
import { SettingTextComponent } from '#features/settings/shared/setting-text.component';
import { MediaDeviceTestPopupComponent } from '#features/webrtc/shared/device-test';
import { TranslateService } from '#foundation/contract/texts';
import { DesktopShellFlags } from '#foundation/platform/shell';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { type AudioDeviceConfig, AudioDeviceConfigService } from '../contract/audio-device-config';
import { CallControlSettingsService } from '../contract/call-control-settings';
import { AudioInputProcessingComponent } from './audio-input-processing.component';
import { deviceOptions } from './device-options';
import { VolumeComponent } from './volume.component';

/** With what the user hears and speaks in calls on this computer. */
@Component({
  selector: 'manage-call-audio-device',
  imports: [
    MediaAccessComponent,
    MediaDeviceTestPopupComponent,
    AudioInputProcessingComponent,
    SettingChoiceComponent,
    SettingComponent,
    SettingTextComponent,
    TooltipDirective,
    TranslatePipe,
    VolumeComponent,
  ],
  template: `
    <media-access kind="Audio" />
    @if (!devices()?.audioInputs?.length && !desktop) {
      <p class="setting" role="status">{{ (canCapture ? 'settings.audio.noMicrophone' : 'error.media.notSupported.instruction') | translate }}</p>
    }
    @for (one of isGuest() ? [] : configs(); track one.configId) {
      @let isCurrent = one.configId === current()?.configId;
      @let place = placeOf(one);
      <div class="setting">
        <button class="line choose" type="button" [attr.aria-pressed]="isCurrent" (click)="select(one)">
          <i [class]="'icon icon-' + (one.headsetId ? 'headset' : 'speaker')" aria-hidden="true"></i>
          <span class="stack">
            <span class="row-name">{{ nameOf(one) }}</span>
            @if (one.extendedLabel) { <small>{{ one.extendedLabel }}</small> }
            <small>{{ devicesOf(one) }}</small>
            @for (warning of warnings()?.get(one.configId); track warning.key) {
              <small class="warning" role="status">{{ warning.deviceLabel }} {{ warning.key | translate }}</small>
            }
          </span>
          @if (isCurrent) { <i class="icon icon-check" aria-hidden="true"></i> }
        </button>
        @if (place >= 0) {
          <span class="line">
            @if (place > 0) {
              <button
                class="btn btn-icon btn-quiet"
                type="button"
                [text-tooltip]="'settings.audio.config.up' | translate"
                (click)="moveConfig(place, -1)"
              >
                <i class="icon icon-up" aria-hidden="true"></i>
              </button>
            }
            @if (place < custom().length - 1) {
              <button
                class="btn btn-icon btn-quiet"
                type="button"
                [text-tooltip]="'settings.audio.config.down' | translate"
                (click)="moveConfig(place, 1)"
              >
                <i class="icon icon-down" aria-hidden="true"></i>
              </button>
            }
            @if (custom().length > 1) {
              <button
                class="btn btn-icon btn-quiet"
                type="button"
                [text-tooltip]="'generic.delete' | translate"
                (click)="deleteAudioDeviceConfig(one)"
              >
                <i class="icon icon-delete" aria-hidden="true"></i>
              </button>
            }
          </span>
        }
      </div>
    }
    @if (!current()?.headsetId) {
      @if (!isGuest() && !isCustomDefault(current())) {
        <setting-text label="settings.audio.config.name" [maxLength]="100" [binding]="name" />
      }
      <setting-choice asList label="settings.audio.microphone" missing="settings.device.unplugged" [options]="microphones()" [binding]="microphone" />
      <setting-choice asList label="settings.audio.speaker" missing="settings.device.unplugged" [options]="speakers()" [binding]="speaker" />
    }
    @if (!isGuest()) {
      <ui-setting label="settings.audio.config.own" hint="settings.audio.config.own.hint" [problem]="list.problem?.()">
        <button class="btn" type="button" (click)="addConfig()">
          <i class="icon icon-plus" aria-hidden="true"></i>{{ 'generic.add' | translate }}
        </button>
      </ui-setting>
    }
    <volume-setting label="settings.audio.volume" [binding]="volume" />
    <media-device-test-popup [showLabels]="false" />
    <audio-input-processing />
  `,
  styles: `
    media-device-test-popup { display: block; padding-block: var(--space-3); }
    .choose { cursor: pointer; text-align: start; }
    .choose .stack { --gap: 0; }
    .choose[aria-pressed=true] { color: var(--accent); }
    .setting .warning { color: var(--warning); }
  `,
})
export class ManageAudioDevicesComponent {
  private readonly settings = inject(CallControlSettingsService);
  private readonly service = inject(AudioDeviceConfigService);
  private readonly texts = inject(TranslateService);
  protected readonly desktop = DesktopShellFlags.desktopHost;
  /** Browsers let pages without https use no microphone. */
  protected readonly canCapture = !!navigator.mediaDevices;
  protected readonly devices = dataEventToSignal(this.settings.availableAudioDevices);
  private readonly inForce = dataEventToSignal(this.settings.callDeviceSettings);

  /** Those of headsets, the user's own, and the usual one. */
  protected readonly configs = dataEventToSignal(this.service.configs, { initialValue: [] });
  protected readonly current = dataEventToSignal(this.service.selectedConfig);
  /** Who has one configuration, and only chooses what belongs to it. */
  protected readonly isGuest = computed(
    () => this.current()?.configId === AudioDeviceConfigService.guestConfigId,
  );
  protected readonly warnings = dataEventToSignal(this.service.configWarnings);
  protected readonly list = bindSetting<readonly AudioDeviceConfig[]>(this.service.configsCustom);
  protected readonly custom = computed(() => this.list.value() ?? []);

  protected readonly microphones = computed(() => deviceOptions(this.devices()?.audioInputs));
  protected readonly speakers = computed(() => deviceOptions(this.devices()?.audioOutputs));
  protected readonly name = this.bindPart('label');
  protected readonly microphone = this.bindPart('inputDeviceId');
  protected readonly speaker = this.bindPart('outputDeviceId');
  protected readonly volume = bindRequest(
    computed(() => this.inForce()?.audioOutputVolumePercent),
    (audioOutputVolumePercent) => this.settings.updateSettings({ audioOutputVolumePercent }),
  );

  protected isCustomDefault(config: AudioDeviceConfig | undefined): boolean {
    return config?.configId === AudioDeviceConfigService.defaultConfigPrefix;
  }

  protected nameOf(config: AudioDeviceConfig): string {
    return this.isCustomDefault(config)
      ? this.texts.getTranslation('settings.audio.noHeadset')
      : config.label;
  }

  protected devicesOf({ inputDeviceId, outputDeviceId }: AudioDeviceConfig): string {
    const nameIn = (options: readonly SettingOption<string>[], id: string) => {
      const { label, labelKey = 'settings.device.unplugged' } =
        options.find(({ value }) => value === id) ?? {};
      return label ?? this.texts.getTranslation(labelKey);
    };
    const names = [nameIn(this.microphones(), inputDeviceId), nameIn(this.speakers(), outputDeviceId)];
    return [...new Set(names)].join(' · ');
  }

  /** Among the user's own; the usual one stays where it is. */
  protected placeOf(config: AudioDeviceConfig): number {
    return this.isCustomDefault(config)
      ? -1
      : this.custom().findIndex(({ configId }) => configId === config.configId);
  }

  protected select({ configId }: AudioDeviceConfig): void {
    void this.service.selectAudioConfig(configId);
  }

  protected async addConfig(): Promise<void> {
    const { customConfigPrefix: prefix } = AudioDeviceConfigService;
    const numbers = this.custom().map(({ configId }) => Number(configId.slice(prefix.length)) || 0);
    const number = Math.max(0, ...numbers) + 1;
    const { inputDeviceId = '', outputDeviceId = '' } = this.current() ?? {};
    const label = this.texts.getTranslation('settings.audio.config.new', [number]);
    const config = { configId: prefix + number, label, custom: true, inputDeviceId, outputDeviceId };
    // One always stays, which is the usual one.
    const usual = this.configs().filter((one) => this.isCustomDefault(one));
    const known = this.custom().length ? this.custom() : usual;
    await this.list.set([...known, config]);
    this.select(config);
  }

  /** Whoever deletes what is in use phones with the next one. */
  protected async deleteAudioDeviceConfig({ configId }: AudioDeviceConfig): Promise<void> {
    const next = this.configs().find((one) => one.configId !== configId);
    if (configId === this.current()?.configId && next) await this.service.selectAudioConfig(next.configId);
    await this.list.set(this.custom().filter((one) => one.configId !== configId));
  }

  protected moveConfig(place: number, step: -1 | 1): void {
    const all = this.custom();
    const one = all[place];
    if (one && all[place + step]) void this.list.set(all.toSpliced(place, 1).toSpliced(place + step, 0, one));
  }

  private bindPart(part: 'label' | 'inputDeviceId' | 'outputDeviceId'): SettingBinding<string> {
    const value = computed(() => this.current()?.[part]);
    return bindRequest(value, (chosen) => this.change({ [part]: chosen }));
  }

  private async change(change: Partial<AudioDeviceConfig>): Promise<void> {
    const before = this.current();
    if (!before) return;
    const isBefore = ({ configId }: AudioDeviceConfig) => configId === before.configId;
    const changed = { ...before, ...change, custom: true };
    const { configsCustom } = this.service;
    const known = configsCustom.value ?? [];
    await configsCustom.set(
      known.some(isBefore) ? known.map((one) => (isBefore(one) ? changed : one)) : [...known, changed],
    );
  }
}
