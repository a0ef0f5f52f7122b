import { Component, computed, inject, linkedSignal, signal } from '@angular/core';
import { VoipSettingsUpdateResponse } from '../../../api/messages/telephony-settings-updates';
import { TranslateService } from '../../../foundation/contract/texts';
import { NotificationService } from '../../notifications/contract/notifications';
import { dataEventToSignal } from '../../shell/contract/signals';
import { DialogService } from '../../widgets/dialog';
import { TranslatePipe } from '../../widgets/translate';
import { VoipSettingsInfoService } from '../contract/voip-settings';
import { VoipSettingsUpdateService } from '../contract/voip-settings-update';
import { bindRequest } from '../shared/binding';
import { SettingComponent } from '../shared/setting.component';
import { SettingChoiceComponent } from '../shared/setting-controls.component';

/** Chooses a set of telephony settings, and keeps what was changed in it. */
@Component({
  selector: 'profile-settings',
  imports: [SettingChoiceComponent, SettingComponent, TranslatePipe],
  template: `
    <setting-choice
      label="settings.profile"
      hint="settings.profile.hint"
      [options]="options()"
      [binding]="selected"
      [disabled]="!!selected.processing()"
    />
    @if (info()?.editProfilesAllowed) {
      @if (info()?.statusModified) {
        <ui-setting label="settings.profile.edited">
          <div class="line">
            <button class="btn" type="button" (click)="revert()">{{ 'settings.profile.revert' | translate }}</button>
            <button class="btn btn-solid" type="button" (click)="save('SaveExisting')">
              {{ 'generic.save' | translate }}
            </button>
          </div>
        </ui-setting>
      }
      <ui-setting label="settings.profile.name" hint="settings.profile.name.hint">
        <div class="stack">
          <div class="line">
            <input
              #name
              class="input"
              maxlength="100"
              [attr.aria-label]="'settings.profile.name' | translate"
              [attr.aria-invalid]="!!problem() || null"
              [value]="typed()"
              (input)="typed.set(name.value); problem.set('')"
            />
            <button class="btn" type="button" [disabled]="!canRename()" (click)="save('SaveExisting')">
              {{ 'settings.profile.rename' | translate }}
            </button>
            <button class="btn" type="button" [disabled]="!canRename()" (click)="save('SaveNew')">
              {{ 'settings.profile.saveNew' | translate }}
            </button>
          </div>
          @if (problem()) {
            <span class="error" role="alert">{{ problem() }}</span>
          }
        </div>
      </ui-setting>
      @if ((info()?.profiles?.length ?? 0) > 1) {
        <ui-setting label="settings.profile.delete">
          <button class="btn tone-danger" type="button" (click)="remove()">{{ 'generic.delete' | translate }}</button>
        </ui-setting>
      }
    }
  `,
  styles: `
    .input { width: 11rem; }
    .line { flex-wrap: wrap; justify-content: flex-end; }
    .error { color: var(--danger); }
  `,
})
export class ProfileComponent {
  private readonly updates = inject(VoipSettingsUpdateService);
  private readonly notifications = inject(NotificationService);
  private readonly dialogs = inject(DialogService);
  private readonly texts = inject(TranslateService);
  protected readonly info = dataEventToSignal(inject(VoipSettingsInfoService).voipSettingsInfo);

  private readonly profile = computed(() =>
    this.info()?.profiles?.find(({ id }) => id === this.info()?.selectedProfileId),
  );
  protected readonly options = computed(() =>
    (this.info()?.profiles ?? []).map(({ id, name }) => ({ value: id, label: name })),
  );
  protected readonly selected = bindRequest(
    computed(() => this.info()?.selectedProfileId),
    (id) => this.updates.loadProfile(0, id),
    { errorKey: 'profile.load.failed' },
  );
  protected readonly typed = linkedSignal(() => this.profile()?.name ?? '');
  protected readonly canRename = computed(() => {
    const name = this.typed().trim();
    return !!name && !this.info()?.profiles?.some((profile) => profile.name === name);
  });
  protected readonly problem = signal('');

  protected revert(): void {
    const profile = this.profile();
    if (profile) this.run(() => this.updates.loadProfile(0, profile.originalId || profile.id));
  }

  protected save(saveType: 'SaveExisting' | 'SaveNew'): void {
    const profile = this.profile();
    const id = saveType === 'SaveNew' ? 0 : profile?.originalId || profile?.id || 0;
    const change = { saveType, name: this.typed().trim(), quickDial: profile?.quickDial };
    this.run(() => this.updates.saveProfile(0, id, change));
  }

  protected async remove(): Promise<void> {
    const profile = this.profile();
    if (!profile) return;
    const confirmed = await this.dialogs.ask({
      title: this.texts.getTranslation('settings.profile.delete.question', [profile.name]),
      text: this.texts.getTranslation('settings.profile.delete.text'),
      confirm: this.texts.getTranslation('generic.delete'),
      cancel: this.texts.getTranslation('generic.cancel'),
      tone: 'danger',
    });
    if (!confirmed) return;
    this.run(() => this.updates.saveProfile(0, profile.originalId || profile.id, { saveType: 'Delete' }));
  }

  /** What the server says of a field stands below it. */
  private async run(action: () => Promise<unknown>): Promise<void> {
    try {
      const answer = await action();
      if (answer instanceof VoipSettingsUpdateResponse && !answer.success) throw answer;
    } catch (error) {
      const fields =
        error instanceof VoipSettingsUpdateResponse ? error.globalErrors?.fieldErrors : undefined;
      const code = [...(fields?.values() ?? [])][0]?.errors?.[0];
      if (code?.message)
        this.problem.set(this.texts.getTranslation(`validationError.${code.message}`, code.errorArgs ?? []));
      else this.notifications.publishError(error, { key: 'settings.profile.failed' });
    }
  }
}
