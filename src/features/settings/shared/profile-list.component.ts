import { Component, computed, inject, input } from '@angular/core';
import type { StatusIconType } from '#api/messages/telephony-settings';
import { PromiseHelper } from '#foundation/contract/promises';
import { VoipSettingsUpdateService } from '../contract/voip-settings-update';
import { bindRequest, type SettingBinding } from './binding';
import { SettingChoiceComponent } from './setting-controls.component';
import { telephonyOf } from './telephony-of';
import { UnsavedSettings } from './unsaved-settings';

const icons: Readonly<Record<StatusIconType, string>> = {
  Available: 'icon-phone',
  Dnd: 'icon-bell-off',
  Redirect: 'icon-redirect',
  Closed: 'icon-lock',
};

/** Which of a person's sets of telephony settings holds; one that was changed since bears a star. */
@Component({
  selector: 'profile-list',
  imports: [SettingChoiceComponent],
  host: { class: 'settings' },
  template: `
    @if (options().length) {
      <setting-choice
        asButtons
        [label]="label()"
        [hint]="hint()"
        [options]="options()"
        [binding]="selected"
        [disabled]="disabled()"
      />
    }
  `,
})
export class ProfileListComponent {
  /** 0 for the user. */
  readonly personId = input(0);
  /** Keys of texts. */
  readonly label = input('settings.profile');
  readonly hint = input<string>();
  readonly disabled = input(false);

  private readonly updates = inject(VoipSettingsUpdateService);
  private readonly unsaved = inject(UnsavedSettings);
  private readonly info = telephonyOf(this.personId);
  protected readonly options = computed(() => {
    const { profiles = [], selectedProfileId, statusModified } = this.info() ?? {};
    return profiles.map(({ id, name = '', statusIcon }) => ({
      value: id,
      label: id === selectedProfileId && statusModified ? `${name} *` : name,
      icon: statusIcon && icons[statusIcon],
    }));
  });
  private readonly loaded = bindRequest<number>(
    computed(() => this.info()?.selectedProfileId),
    // Arrow keys run through several profiles, and the last one counts.
    PromiseHelper.serializedSetter((id) => this.updates.loadProfile(this.personId(), id)),
    { errorKey: 'profile.load.failed' },
  );
  protected readonly selected: SettingBinding<number> = {
    ...this.loaded,
    set: async (id) => {
      if (id === this.loaded.value() || !(await this.unsaved.mayChangeProfile(this.personId()))) return;
      await this.loaded.set(id);
    },
  };
}
