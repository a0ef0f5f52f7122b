import { Component, computed, inject, signal } from '@angular/core';
import { bindRequest } from '#features/settings/shared/binding';
import { EntitySearchComponent } from '#ui/forms/fields/entity-search.component';
import { EntityDisplayService } from '#ui/frame/contract/entity-display';
import { AppRef } from '#ui/frame/contract/layout';
import { TypeRegistryService } from '#ui/frame/contract/type-registry';
import { PendingInput } from '#ui/widgets/pending-input';
import { TranslatePipe } from '#ui/widgets/translate';
import { AudioNotificationSettingsService, defaultSounds } from '../contract/sound-settings';
import { storeTone, type Tone, type ToneKind, toneOwners } from './custom-tones';
import { SoundChoiceComponent } from './sound-choice.component';
import { SoundPreview, soundOptions } from './sounds';
import { VolumeComponent } from './volume.component';

/** What is only stored with the whole. */
function kept<T>(initial: T) {
  const value = signal(initial);
  return { value, processing: signal(false), set: async (choice: T) => value.set(choice) };
}

/** Gives the calls of somebody, on a line or from inside a ringtone of their own. */
@Component({
  selector: 'new-ringtone',
  imports: [EntitySearchComponent, SoundChoiceComponent, TranslatePipe, VolumeComponent],
  template: `
    <fieldset class="segments" [attr.aria-label]="'settings.customTone' | translate">
      @for (option of kinds; track option) {
        <button type="button" [attr.aria-pressed]="option === kind()" (click)="choose(option)">
          {{ 'settings.customTone.group.' + option | translate }}
        </button>
      }
    </fieldset>
    @if (kind() === 'Contact' && canSearch) {
      <label class="visually-hidden" for="new-ringtone-contact">
        {{ 'settings.customTone.group.Contact' | translate }}
      </label>
      <entity-search
        className="Contact"
        fieldId="new-ringtone-contact"
        [text]="name()"
        [placeholder]="'settings.customTone.choose' | translate"
        (chosen)="key.set('' + ($event[0] ?? ''))"
      />
    } @else if (kind() !== 'Internal') {
      <span class="select">
        <select
          #who
          class="input"
          [attr.aria-label]="'settings.customTone.group.' + kind() | translate"
          (change)="key.set(who.value)"
        >
          <option value="" [selected]="!key()">{{ 'settings.customTone.choose' | translate }}</option>
          @for (owner of owners[kind()](); track owner.key) {
            <option [value]="owner.key" [selected]="owner.key === key()">{{ owner.name || owner.key }}</option>
          }
        </select>
        <i class="icon icon-chevron-down" aria-hidden="true"></i>
      </span>
    }
    <sound-choice
      label="settings.ringTone.file"
      [options]="sounds()"
      [binding]="file"
      [preview]="preview"
      [volume]="volume.value()"
    />
    <volume-setting label="settings.ringTone.volume" [binding]="volume" />
    <div class="dialog-actions">
      <button
        class="btn btn-solid"
        type="button"
        [attr.aria-busy]="saving.processing() || pending.isAwaited()"
        [disabled]="(!isComplete() && !pending.waits()) || saving.processing()"
        (click)="create()"
      >
        {{ 'manage-notification-ringtone.create-custom-settings' | translate }}
      </button>
    </div>
  `,
  styles: `
    :host { display: flex; flex-direction: column; gap: var(--space-2); padding: 0 var(--space-4) var(--space-4); }
  `,
})
export class NewRingtoneComponent {
  private readonly app = inject(AppRef);
  protected readonly pending = inject(PendingInput);
  private readonly service = inject(AudioNotificationSettingsService);
  private readonly displays = inject(EntityDisplayService);
  protected readonly owners = toneOwners();
  protected readonly sounds = soundOptions();
  protected readonly preview = new SoundPreview();
  /** Customers are in nobody's contact list. */
  protected readonly canSearch = !!inject(TypeRegistryService).getEntity('Contact')?.lookup;

  protected readonly kinds: readonly ToneKind[] = ['Contact', 'Route', 'Internal'];
  protected readonly kind = signal<ToneKind>('Contact');
  protected readonly key = signal('');
  protected readonly name = computed(() =>
    this.key() ? (this.displays.get('Contact', Number(this.key()))?.fullDisplay ?? this.key()) : '',
  );
  protected readonly isComplete = computed(() => this.kind() === 'Internal' || !!this.key());
  protected readonly file = kept(defaultSounds.ringToneFile);
  protected readonly volume = kept(100);
  protected readonly saving = bindRequest<Tone>(signal(undefined), (tone) => storeTone(this.service, tone), {
    errorKey: 'generic.save.fail',
  });

  constructor() {
    this.app.setTitle('settings.customTone', undefined, 'icon-speaker');
    this.app.setLayoutingPreferences({ sizes: [{ width: 340 }] });
  }

  protected choose(kind: ToneKind): void {
    this.kind.set(kind);
    this.key.set('');
  }

  protected async create(): Promise<void> {
    if (!(await this.pending.settled()) || !this.isComplete()) return;
    const [kind, key, file, volume] = [this.kind(), this.key(), this.file.value(), this.volume.value()];
    await this.saving.set({ kind, key, file, volume });
    if (!this.saving.problem?.()) this.app.close();
  }
}
