import { Component, computed, inject } from '@angular/core';
import { AvatarComponent } from '#features/people/shared/avatar.component';
import { bindRequest, type SettingBinding } from '#features/settings/shared/binding';
import { SettingComponent } from '#features/settings/shared/setting.component';
import { TranslateService } from '#foundation/contract/texts';
import type { PopupSettings } from '#ui/frame/contract/popup';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { PopupAnchorDirective } from '#ui/frame/shared/popup-anchor';
import { injectRequest } from '#ui/frame/shared/request';
import { AvatarPictureComponent } from '#ui/widgets/avatar';
import { DialogService } from '#ui/widgets/dialog';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { newRingtoneApp } from '../contract/settings-sections';
import { AudioNotificationSettingsService, type RingtoneSettings } from '../contract/sound-settings';
import { injectNamesById } from '../shared/names-by-id';
import { storeTone, type Tone, type ToneKind, toneOwners } from './custom-tones';
import { SoundChoiceComponent } from './sound-choice.component';
import { SoundPreview, soundOptions } from './sounds';
import { VolumeSliderComponent } from './volume.component';

/** Tones by which the user knows who calls, or on which line. */
@Component({
  selector: 'manage-notification-ringtone',
  imports: [
    AvatarComponent,
    AvatarPictureComponent,
    PopupAnchorDirective,
    SettingComponent,
    SoundChoiceComponent,
    TooltipDirective,
    TranslatePipe,
    VolumeSliderComponent,
  ],
  template: `
    @for (tone of tones(); track tone.kind + tone.key) {
      <sound-choice
        [text]="nameOf(tone)"
        [options]="sounds()"
        [binding]="bindingOf(tone)"
        [preview]="preview"
        [volume]="tone.volume"
      >
        <span picture>
          @if (tone.kind === 'Contact') { <avatar [contactId]="+tone.key" [name]="nameOf(tone)" /> }
          @if (tone.kind === 'Route') { <ui-avatar icon="route" [name]="nameOf(tone)" /> }
        </span>
        <volume-slider
          [label]="'settings.ringTone.volume' | translate"
          [value]="tone.volume"
          (chosen)="change.set({ tone, volume: $event })"
        />
        <button
          class="btn btn-icon btn-quiet"
          type="button"
          [disabled]="request.running()"
          [text-tooltip]="'generic.delete' | translate"
          (click)="remove(tone)"
        >
          <i class="icon icon-delete" aria-hidden="true"></i>
        </button>
      </sound-choice>
    }
    <ui-setting label="settings.customTone" hint="settings.customTone.hint" [problem]="change.problem?.()">
      <button class="btn" type="button" [clickPopup]="createPopup">
        <i class="icon icon-plus" aria-hidden="true"></i>
        {{ 'manage-notification-ringtone.create-custom-settings' | translate }}
      </button>
    </ui-setting>
  `,
  styles:
    '[picture]:not(:empty) { display: inline-block; margin-inline-end: var(--space-2); vertical-align: middle; }',
})
export class ManageNotificationRingtoneComponent {
  private readonly service = inject(AudioNotificationSettingsService);
  private readonly dialogs = inject(DialogService);
  protected readonly request = injectRequest();
  private readonly texts = inject(TranslateService);
  private readonly settings = dataEventToSignal(this.service.audioNotificationSettings);
  private readonly owners = toneOwners();
  protected readonly sounds = soundOptions();
  protected readonly preview = new SoundPreview();
  protected readonly createPopup: PopupSettings = { info: () => ({ type: newRingtoneApp }) };

  protected readonly tones = computed((): readonly Tone[] => {
    const settings = this.settings();
    const { internalCallFile: file, internalCallVolumePercent: volume = 100 } = settings ?? {};
    const toTones = (kind: ToneKind, byId: Readonly<Record<string, RingtoneSettings>> = {}) =>
      Object.entries(byId).map(([key, { ringtoneFile = '', ringtoneVolumePercentage = 100 }]) => ({
        kind,
        key,
        file: ringtoneFile,
        volume: ringtoneVolumePercentage,
      }));
    return [
      ...(file ? [{ kind: 'Internal' as const, key: '', file, volume }] : []),
      ...toTones('Route', settings?.routeRingtoneSettings),
      ...toTones('Contact', settings?.contactRingtoneSettings),
    ];
  });
  private readonly namesById = injectNamesById(() =>
    this.tones().flatMap(({ kind, key }) => (kind === 'Internal' ? [] : { type: kind, id: Number(key) })),
  );
  protected readonly change = bindRequest<{ tone: Tone; file?: string; volume?: number }>(
    computed(() => undefined),
    ({ tone, file = tone.file, volume = tone.volume }) => storeTone(this.service, { ...tone, file, volume }),
    { errorKey: 'generic.save.fail' },
  );

  protected bindingOf(tone: Tone): SettingBinding<string> {
    const { processing, set } = this.change;
    return {
      value: () => tone.file,
      processing,
      set: (file) => set({ tone, file }),
    } as SettingBinding<string>;
  }

  protected nameOf({ kind, key }: Tone): string {
    if (kind === 'Internal') return this.texts.getTranslation('settings.customTone.Internal');
    const known = this.owners[kind]().find((one) => one.key === key);
    return known?.name || this.namesById({ type: kind, id: Number(key) }) || key;
  }

  protected async remove(tone: Tone): Promise<void> {
    const confirmed = await this.dialogs.ask({
      title: this.texts.getTranslation('settings.customTone.delete', [this.nameOf(tone)]),
      text: this.texts.getTranslation('settings.customTone.delete.text'),
      confirm: this.texts.getTranslation('generic.delete'),
      cancel: this.texts.getTranslation('generic.cancel'),
      tone: 'danger',
    });
    if (!confirmed) return;
    this.preview.stop();
    await this.request.run(() => this.forget(tone), 'generic.save.fail');
  }

  private forget({ kind, key }: Tone): Promise<unknown> {
    if (kind === 'Internal') return this.service.removeInternalRingtone();
    if (kind === 'Route') return this.service.removeRouteRingtoneSettings(key);
    return this.service.removeContactRingtoneSettings(key);
  }
}
