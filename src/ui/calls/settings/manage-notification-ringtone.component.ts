/*
 * Lists the tones the user has given to internal calls, lines and contacts, and lets them be
 * added, changed and deleted. The rows are computed from the stored settings, and the menu offers
 * only what has no tone yet, so a saved change moves an entry from one to the other once the
 * settings report it. Adding, a new file and a new volume go through one binding, change, which
 * ends in store. Deleting takes its own way, with a question first and a notification on failure.
 */
import { Component, computed, inject } from '@angular/core';
import { TranslateService } from '../../../foundation/contract/texts';
import { EntitySearchComponent } from '../../forms/fields/entity-search.component';
import { NotificationService } from '../../notifications/contract/notifications';
import { EntityDisplayService } from '../../people/contract/entity-display';
import { PresenceService } from '../../people/contract/presence';
import { VoipSettingsInfoService } from '../../settings/contract/voip-settings';
import { bindRequest, type SettingBinding } from '../../settings/shared/binding';
import { SettingComponent } from '../../settings/shared/setting.component';
import { dataEventToSignal } from '../../shell/contract/signals';
import { TypeRegistryService } from '../../shell/contract/type-registry';
import { DialogService } from '../../widgets/dialog';
import { TooltipDirective } from '../../widgets/tooltip';
import { TranslatePipe } from '../../widgets/translate';
import {
  AudioNotificationSettingsService,
  defaultSounds,
  type RingtoneSettings,
} from '../contract/sound-settings';
import { SoundChoiceComponent } from './sound-choice.component';
import { SoundPreview, soundOptions } from './sounds';

/**
 * Also the first word of an option's value in the menu, which add takes apart again, and the end
 * of the key for the group's label.
 */
type Kind = 'Internal' | 'Contact' | 'Route';

/**
 * One row of the list. Kind and key together identify it, as a line and a contact can have the
 * same number.
 */
interface Tone {
  readonly kind: Kind;
  /** Of the contact or the line. */
  readonly key: string;
  readonly file: string;
  /**
   * In percent; 100 if none is stored.
   */
  readonly volume: number;
}

/** Tones by which the user knows who calls, or on which line. */
@Component({
  selector: 'manage-notification-ringtone',
  imports: [EntitySearchComponent, SettingComponent, SoundChoiceComponent, TooltipDirective, TranslatePipe],
  template: `
    @for (tone of tones(); track tone.kind + tone.key) {
      <sound-choice
        [text]="nameOf(tone) ?? ('settings.customTone.Internal' | translate)"
        [options]="sounds()"
        [binding]="bindingOf(tone)"
        [preview]="preview"
        [volume]="tone.volume"
      >
        <input
          #volume
          type="range"
          min="1"
          max="100"
          [value]="tone.volume"
          [attr.aria-label]="'settings.ringTone.volume' | translate"
          (change)="change.set({ tone, volume: volume.valueAsNumber })"
        />
        <button
          class="btn btn-icon btn-quiet"
          type="button"
          [text-tooltip]="'generic.delete' | translate"
          (click)="remove(tone)"
        >
          <i class="icon icon-delete" aria-hidden="true"></i>
        </button>
      </sound-choice>
    }
    <ui-setting label="settings.customTone.add" hint="settings.customTone.add.hint" [problem]="change.problem?.()">
      <span class="select">
        <select
          #who
          class="input"
          [attr.aria-label]="'settings.customTone.add' | translate"
          (change)="add(who.value); who.value = ''"
        >
          <option value="">{{ 'settings.customTone.choose' | translate }}</option>
          @for (group of offered(); track group.kind) {
            <optgroup [label]="'settings.customTone.group.' + group.kind | translate">
              @for (option of group.options; track option.key) {
                <option [value]="group.kind + ' ' + option.key">
                  {{ option.name ?? ('settings.customTone.Internal' | translate) }}
                </option>
              }
            </optgroup>
          }
        </select>
        <i class="icon icon-chevron-down" aria-hidden="true"></i>
      </span>
    </ui-setting>
    @if (canSearch) {
      <div class="setting">
        <label for="custom-tone-contact">{{ 'settings.customTone.other' | translate }}</label>
        <entity-search
          className="Contact"
          fieldId="custom-tone-contact"
          [placeholder]="'settings.customTone.choose' | translate"
          (chosen)="$event[0] && add('Contact ' + $event[0])"
        />
      </div>
    }
  `,
  styles: 'entity-search, .select { width: 15rem; } input { width: 6rem; }',
})
export class ManageNotificationRingtoneComponent {
  private readonly service = inject(AudioNotificationSettingsService);
  private readonly displays = inject(EntityDisplayService);
  private readonly dialogs = inject(DialogService);
  private readonly notifications = inject(NotificationService);
  private readonly texts = inject(TranslateService);
  private readonly settings = dataEventToSignal(this.service.audioNotificationSettings);
  private readonly contacts = dataEventToSignal(inject(PresenceService).onPresenceContactList);
  private readonly telephony = dataEventToSignal(inject(VoipSettingsInfoService).voipSettingsInfo);
  protected readonly sounds = soundOptions();
  /**
   * One preview serves all rows, so remove can stop a sound no matter which row started it.
   */
  protected readonly preview = new SoundPreview();
  /** Customers are in nobody's contact list. */
  protected readonly canSearch = !!inject(TypeRegistryService).getEntity('Contact')?.lookup;

  /**
   * Flattens three differently stored settings into rows of one shape, in the order internal,
   * lines, contacts. Before the settings arrive the list is empty.
   */
  protected readonly tones = computed((): readonly Tone[] => {
    const settings = this.settings();
    const { internalCallFile: file, internalCallVolumePercent: volume = 100 } = settings ?? {};
    // The ids are the keys of the record and therefore strings, even where they are numbers
    // elsewhere. A missing record gives no rows.
    const toTones = (kind: Kind, byId: Readonly<Record<string, RingtoneSettings>> = {}) =>
      Object.entries(byId).map(([key, { ringtoneFile = '', ringtoneVolumePercentage = 100 }]) => ({
        kind,
        key,
        file: ringtoneFile,
        volume: ringtoneVolumePercentage,
      }));
    // Internal calls have a row only if a file is set; a stored volume alone doesn't make one. The
    // key is empty because there is just one such tone.
    return [
      ...(file ? [{ kind: 'Internal' as const, key: '', file, volume }] : []),
      ...toTones('Route', settings?.routeRingtoneSettings),
      ...toTones('Contact', settings?.contactRingtoneSettings),
    ];
  });
  /**
   * The id is made a string so that it can be compared strictly with the keys of the tones; the
   * number 12 would not equal '12' and the line would still be offered.
   */
  private readonly lines = computed(() =>
    (this.telephony()?.routeSettings ?? []).map(({ routeId, route }) => ({
      key: String(routeId),
      name: route?.name,
    })),
  );
  /**
   * Contacts without a personId are dropped, as there would be no key to store a tone under.
   */
  private readonly people = computed(() =>
    (this.contacts()?.contacts ?? []).flatMap(({ personId, name }) =>
      personId ? { key: String(personId), name: name ?? '' } : [],
    ),
  );
  /**
   * Removes from each group what already has a tone, then removes groups left empty. Once internal
   * calls have a tone, for example, their group with its single option disappears from the menu.
   */
  protected readonly offered = computed(() => {
    const has = (kind: Kind, key: string) =>
      this.tones().some((tone) => tone.kind === kind && tone.key === key);
    const groups: readonly { kind: Kind; options: readonly { key: string; name?: string }[] }[] = [
      { kind: 'Internal', options: [{ key: '' }] },
      { kind: 'Route', options: this.lines() },
      { kind: 'Contact', options: this.people() },
    ];
    return groups
      .map(({ kind, options }) => ({ kind, options: options.filter(({ key }) => !has(kind, key)) }))
      .filter(({ options }) => options.length);
  });

  /**
   * Has no value of its own: it serves for saving and for showing progress and problems. A change
   * names its tone and only what is new, and the rest comes from the tone. With file 'x' and
   * volume 100, a change to volume 40 stores 'x' and 40.
   */
  protected readonly change = bindRequest<{ tone: Tone; file?: string; volume?: number }>(
    computed(() => undefined),
    ({ tone, file = tone.file, volume = tone.volume }) => this.store({ ...tone, file, volume }),
    { errorKey: 'generic.save.fail' },
  );

  /**
   * Gives a row a binding for its file while saving through the shared change. The rows therefore
   * share one processing state, and a save in one shows in all.
   */
  protected bindingOf(tone: Tone): SettingBinding<string> {
    const { processing, set } = this.change;
    return {
      value: () => tone.file,
      processing,
      set: (file) => set({ tone, file }),
    } as SettingBinding<string>;
  }

  /**
   * Undefined for internal calls, for which the callers insert a translated text.
   */
  protected nameOf({ kind, key }: Tone): string | undefined {
    if (kind === 'Internal') return undefined;
    const known = (kind === 'Route' ? this.lines() : this.people()).find((one) => one.key === key);
    // Falls back from the name in the list to the display of the entity, then to the bare key. An
    // empty name is skipped too, because of ||. This matters for contacts found by search, who may
    // not be in the contact list.
    return known?.name || this.displays.get(kind, Number(key))?.fullDisplay || key;
  }

  protected add(choice: string): void {
    // 'Contact 7' gives kind 'Contact' and key '7'; 'Internal ' gives 'Internal' and an empty key.
    // The menu's placeholder is an empty string, which leaves kind empty and ends the method.
    const [kind, key = ''] = choice.split(' ');
    if (!kind) return;
    // A new tone starts with the default file at full volume, and the user adjusts it in the row
    // that appears.
    const tone = { kind: kind as Kind, key, file: defaultSounds.ringToneFile, volume: 100 };
    void this.change.set({ tone });
  }

  protected async remove(tone: Tone): Promise<void> {
    // The dialog needs a name in each case, so the text for internal calls is filled in here.
    const name = this.nameOf(tone) ?? this.texts.getTranslation('settings.customTone.Internal');
    const confirmed = await this.dialogs.ask({
      title: this.texts.getTranslation('settings.customTone.delete', [name]),
      text: this.texts.getTranslation('settings.customTone.delete.text'),
      confirm: this.texts.getTranslation('generic.delete'),
      cancel: this.texts.getTranslation('generic.cancel'),
      tone: 'danger',
    });
    if (!confirmed) return;
    // Stopped only after the confirmation, so a cancelled question leaves the preview playing,
    // while a deleted row doesn't leave its sound behind.
    this.preview.stop();
    try {
      // The await keeps a rejection inside the try. Deleting doesn't go through change, so its
      // failure wouldn't show there and is published as a notification.
      await this.forget(tone);
    } catch (error) {
      this.notifications.publishError(error, { key: 'generic.save.fail' });
    }
  }

  /**
   * Picks the removal for the kind and hands its promise back, so that remove can wait for it and
   * catch its error.
   */
  private forget({ kind, key }: Tone): Promise<unknown> {
    if (kind === 'Internal') return this.service.removeInternalRingtone();
    if (kind === 'Route') return this.service.removeRouteRingtoneSettings(key);
    return this.service.removeContactRingtoneSettings(key);
  }

  private async store({ kind, key, file, volume }: Tone): Promise<void> {
    // Contacts are stored under a number, so the key is converted back; lines keep the string.
    if (kind === 'Contact') await this.service.setContactRingtoneSettings(Number(key), file, volume);
    else if (kind === 'Route') await this.service.setRouteRingtoneSettings(key, file, volume);
    else {
      // File and volume of internal calls are saved by two calls, one after the other. If the
      // first fails, the volume isn't sent; if the second fails, the new file is already stored.
      await this.service.setInternalCallFile(file);
      await this.service.setInternalCallVolumePercent(volume);
    }
  }
}
