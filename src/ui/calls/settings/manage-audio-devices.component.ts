/*
 * Lets the user select an audio configuration, change its microphone, speaker and name, and
 * create, delete or reorder configurations of their own. The selected configuration and the custom
 * list are the shared state; options, warnings and visible buttons are computed from them. Edits
 * to the selected configuration go through choose, which saves and then selects. Creating,
 * deleting and moving write the complete list through list, whose problem the template shows
 * beside the buttons. An id has to be stored before it is selected, and deselected before it is
 * deleted.
 */
import { Component, computed, inject } from '@angular/core';
import { TranslateService } from '../../../foundation/contract/texts';
import { DesktopShellFlags } from '../../../foundation/platform/shell';
import { bindRequest, bindSetting, type SettingBinding } from '../../settings/shared/binding';
import { MediaAccessComponent } from '../../settings/shared/media-access.component';
import { SettingComponent } from '../../settings/shared/setting.component';
import { SettingChoiceComponent } from '../../settings/shared/setting-controls.component';
import { SettingTextComponent } from '../../settings/shared/setting-text.component';
import { dataEventToSignal } from '../../shell/contract/signals';
import { MediaDeviceTestPopupComponent } from '../../webrtc/shared/device-test';
import { TranslatePipe } from '../../widgets/translate';
import { type AudioDeviceConfig, AudioDeviceConfigService } from '../contract/audio-device-config';
import { CallControlSettingsService } from '../contract/call-control-settings';
import { AudioInputProcessingComponent } from './audio-input-processing.component';
import { deviceOptions } from './device-options';
import { VolumeComponent } from './volume.component';

/**
 * Serves as the key both for reading the selected configuration and for building the change to it.
 */
type Part = 'inputDeviceId' | 'outputDeviceId';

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
    TranslatePipe,
    VolumeComponent,
  ],
  template: `
    <media-access kind="Audio" />
    @if (!devices()?.audioInputs?.length && !desktop) {
      <p class="setting" role="status">{{ 'settings.audio.noMicrophone' | translate }}</p>
    }
    @if (offered().length > 1) {
      <setting-choice [asList]="true" label="settings.audio.config" hint="settings.audio.config.hint" [options]="offered()" [binding]="config" />
    }
    @for (part of unplugged(); track part.key) {
      <p class="setting warning" role="status">{{ part.deviceLabel }} {{ part.key | translate }}</p>
    }
    @if (isOwn()) {
      <setting-text label="settings.audio.config.name" [maxLength]="100" [binding]="name" />
    }
    <setting-choice [asList]="true" label="settings.audio.microphone" missing="settings.device.unplugged" [options]="microphones()" [binding]="microphone" />
    <setting-choice [asList]="true" label="settings.audio.speaker" missing="settings.device.unplugged" [options]="speakers()" [binding]="speaker" />
    <volume-setting label="settings.audio.volume" [binding]="volume" />
    <ui-setting label="settings.audio.config.own" hint="settings.audio.config.own.hint" [problem]="list.problem?.()">
      <div class="line">
        @if (isOwn()) {
          @if (place() > 0) {
            <button class="btn" type="button" (click)="move(-1)">{{ 'settings.audio.config.up' | translate }}</button>
          }
          @if (place() < (own()?.length ?? 0) - 1) {
            <button class="btn" type="button" (click)="move(1)">{{ 'settings.audio.config.down' | translate }}</button>
          }
          <button class="btn tone-danger" type="button" (click)="remove()">{{ 'generic.delete' | translate }}</button>
        }
        <button class="btn" type="button" (click)="create()">{{ 'settings.audio.config.add' | translate }}</button>
      </div>
    </ui-setting>
    <media-device-test-popup [showLabels]="false" />
    <manage-audio-optimization />
  `,
  styles: `
    media-device-test-popup { display: block; padding-block: var(--space-3); }
    .line { flex-wrap: wrap; }
    .warning { color: var(--warning); }
  `,
})
export class ManageAudioDevicesComponent {
  private readonly settings = inject(CallControlSettingsService);
  private readonly configs = inject(AudioDeviceConfigService);
  private readonly texts = inject(TranslateService);
  /**
   * In the desktop host the notice about a missing microphone isn't shown.
   */
  protected readonly desktop = DesktopShellFlags.desktopHost;
  protected readonly devices = dataEventToSignal(this.settings.availableAudioDevices);
  private readonly inForce = dataEventToSignal(this.settings.callDeviceSettings);
  private readonly selected = dataEventToSignal(this.configs.selectedConfig);
  private readonly all = dataEventToSignal(this.configs.configs);

  protected readonly microphones = computed(() => deviceOptions(this.devices()?.audioInputs));
  protected readonly speakers = computed(() => deviceOptions(this.devices()?.audioOutputs));
  protected readonly microphone = this.bindPart('inputDeviceId');
  protected readonly speaker = this.bindPart('outputDeviceId');
  protected readonly volume = bindRequest(
    computed(() => this.inForce()?.audioOutputVolumePercent),
    (audioOutputVolumePercent) => this.settings.updateSettings({ audioOutputVolumePercent }),
  );

  /** Each brings its own microphone and speaker; the last entry is always there. */
  protected readonly offered = computed(() => {
    const { defaultConfigPrefix: value } = AudioDeviceConfigService;
    // The default configuration may be among the stored ones, since choose saves it there. It is
    // taken out here and added again at the end under its own label, so it appears once. The list
    // thus has at least one entry, and the template shows the choice only from two on.
    const found = (this.all() ?? []).filter(({ configId }) => configId !== value);
    const options = found.map(({ configId, label }) => ({ value: configId, label }));
    return [...options, { value, labelKey: 'settings.audio.noHeadset' }];
  });
  protected readonly config = bindRequest(
    computed(() => this.selected()?.configId),
    (configId) => this.configs.selectAudioConfig(configId),
  );
  private readonly warnings = dataEventToSignal(this.configs.configWarnings);
  /**
   * Warnings are looked up by the id of the selected configuration, so those of the others don't
   * show. No entry means an empty list.
   */
  protected readonly unplugged = computed(() => this.warnings()?.get(this.selected()?.configId ?? '') ?? []);
  protected readonly own = dataEventToSignal(this.configs.configsCustom);
  /**
   * Counts in the custom list, not in the offered one. It is -1 while the list is unknown or when
   * the selected configuration isn't a custom one.
   */
  protected readonly place = computed(
    () => this.own()?.findIndex(({ configId }) => configId === this.selected()?.configId) ?? -1,
  );
  /**
   * The default configuration can have a place in the custom list too, but is excluded here, so it
   * gets no name field and no buttons to move or delete it.
   */
  protected readonly isOwn = computed(
    () => this.place() >= 0 && this.selected()?.configId !== AudioDeviceConfigService.defaultConfigPrefix,
  );
  /**
   * The template shows this field only if isOwn holds. For a configuration that isn't custom,
   * choose would write the name to the default one instead.
   */
  protected readonly name = bindRequest<string>(
    computed(() => this.selected()?.label),
    (label) => this.choose({ label }),
  );
  /**
   * Binds the list as a whole: each write replaces all of it, so callers pass on the entries they
   * want to keep.
   */
  protected readonly list = bindSetting<readonly AudioDeviceConfig[]>(this.configs.configsCustom);

  protected async create(): Promise<void> {
    const known = this.own() ?? [];
    const { customConfigPrefix: prefix } = AudioDeviceConfigService;
    // Takes the number behind the prefix of each id; a rest that isn't a number counts as 0.
    const numbers = known.map(({ configId }) => Number(configId.slice(prefix.length)) || 0);
    // One above the highest number in use, so gaps aren't filled: 1 and 3 give 4. The leading 0
    // covers the empty list, where the result is 1; without it Math.max would return -Infinity.
    const number = Math.max(0, ...numbers) + 1;
    // The new configuration starts with the devices of the selected one, or with empty ids if
    // nothing is selected.
    const { inputDeviceId = '', outputDeviceId = '' } = this.selected() ?? {};
    const configId = prefix + number;
    const label = this.texts.getTranslation('settings.audio.config.new', [number]);
    // Saved before it is selected, so that the selection finds an entry with this id.
    await this.list.set([...known, { configId, label, custom: true, inputDeviceId, outputDeviceId }]);
    await this.config.set(configId);
  }

  protected async remove(): Promise<void> {
    // Read before the selection moves on; after the switch below, selected() could already give
    // the next configuration and the wrong one would be deleted.
    const configId = this.selected()?.configId;
    // Takes the first offered entry other than the one to delete. As the default entry is always
    // offered, there is one for each configuration of the user's own.
    const next = this.offered().find(({ value }) => value !== configId);
    if (next) await this.config.set(next.value);
    // The list is read again after the wait, so a change made to it in the meantime isn't
    // overwritten by an older copy.
    await this.list.set((this.own() ?? []).filter((one) => one.configId !== configId));
  }

  protected move(step: -1 | 1): void {
    const [own, place] = [this.own() ?? [], this.place()];
    const one = own[place];
    // Removes the entry and inserts it one place on. In [A, B, C] with place 1, step 1 gives [A,
    // C] and then [A, C, B]; step -1 gives [B, A, C]. At either end there is no neighbour and
    // nothing happens, as with place -1. toSpliced returns copies, so the array held by the signal
    // stays unchanged.
    if (one && own[place + step]) void this.list.set(own.toSpliced(place, 1).toSpliced(place + step, 0, one));
  }

  /**
   * The change holds one side only; choose fills in the other from the selected configuration.
   */
  private bindPart(part: Part): SettingBinding<string> {
    const value = computed(() => this.selected()?.[part]);
    return bindRequest(value, (deviceId) => this.choose({ [part]: deviceId }));
  }

  /** A headset's own pair stays as it is; other choices are the user's own configuration. */
  private async choose(change: Partial<AudioDeviceConfig>): Promise<void> {
    const { defaultConfigPrefix } = AudioDeviceConfigService;
    const before = this.selected();
    // With a custom configuration selected, the change goes to that one. Otherwise it goes to the
    // default one, which takes over the other device: 'a' and 'b' with a new speaker 'c' become
    // 'a' and 'c'.
    const configId = before?.custom ? before.configId : defaultConfigPrefix;
    const { inputDeviceId = '', outputDeviceId = '' } = before ?? {};
    const label = before?.custom ? before.label : '';
    // The change comes last so that it wins over the carried values, be it a device id or the
    // label.
    const config = { configId, custom: true, label, inputDeviceId, outputDeviceId, ...change };
    const { configsCustom } = this.configs;
    const known = configsCustom.value ?? [];
    const isKnown = known.some((one) => one.configId === configId);
    // Replaces the entry where it stands, so an edit doesn't undo the order the user made with
    // move; an unknown id is appended.
    await configsCustom.set(
      isKnown ? known.map((one) => (one.configId === configId ? config : one)) : [...known, config],
    );
    // Needed even if the id was selected before the save, because the default configuration may
    // only now have come into being. A failed save ends the method before this step.
    await this.configs.selectAudioConfig(configId);
  }
}
