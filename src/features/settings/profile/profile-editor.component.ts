import { Component, computed, inject, input, signal } from '@angular/core';
import type { ProfileSaveType } from '#api/messages/telephony-settings-updates';
import { VoipSettingsUpdateResponse } from '#api/messages/telephony-settings-updates';
import { TranslateService, textIfKnown } from '#foundation/contract/texts';
import { updateErrorText } from '#ui/forms/fields/texts';
import { NotificationService } from '#ui/frame/contract/notifications';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { UiModeService } from '#ui/frame/contract/ui-mode';
import { draftOf } from '#ui/frame/shared/draft';
import { injectRequest } from '#ui/frame/shared/request';
import { DialogService } from '#ui/widgets/dialog';
import { TranslatePipe } from '#ui/widgets/translate';
import { VoipSettingsUpdateService } from '../contract/voip-settings-update';
import { SavedSignComponent } from '../saved-sign.component';
import { guardInput } from '../shared/guard-input';
import { ProfileListComponent } from '../shared/profile-list.component';
import { SettingComponent } from '../shared/setting.component';
import { telephonyOf } from '../shared/telephony-of';
import { type UnsavedInput, UnsavedSettings } from '../shared/unsaved-settings';
import { changedParts } from './changed-parts';

/** Chooses a set of telephony settings, and keeps what was changed in it. */
@Component({
  selector: 'profile-editor',
  imports: [ProfileListComponent, SavedSignComponent, SettingComponent, TranslatePipe],
  template: `
    <profile-list hint="settings.profile.hint" [personId]="personId()" />
    @if (info()?.editProfilesAllowed) {
      @if (info()?.statusModified) {
        <ui-setting label="settings.profile.edited" [note]="changes()">
          <button class="btn" type="button" [disabled]="request.running()" (click)="revert()">
            {{ 'settings.profile.revert' | translate }}
          </button>
        </ui-setting>
      }
      <ui-setting label="settings.profile.name" hint="settings.profile.name.hint" [problem]="problems().name">
        <input
          #name
          class="input"
          maxlength="100"
          [attr.aria-label]="'settings.profile.name' | translate"
          [attr.aria-invalid]="!!problems().name || null"
          [disabled]="request.running()"
          [value]="typedName()"
          (input)="typedName.set(name.value); problems.set({})"
        />
      </ui-setting>
      @if (!isSimple()) {
        <ui-setting label="settings.profile.dial" hint="settings.profile.dial.hint" [problem]="problems().quickdial">
          <div class="line">
            <span class="num">*10</span>
            <input
              #code
              class="input num"
              type="tel"
              maxlength="50"
              [attr.aria-label]="'settings.profile.dial' | translate"
              [attr.aria-invalid]="!!problems().quickdial || null"
              [disabled]="request.running()"
              [value]="typedDial()"
              (input)="typedDial.set(code.value); problems.set({})"
            />
          </div>
        </ui-setting>
      }
      <div class="setting actions" [attr.aria-busy]="request.running()">
        <saved-sign label="settings.profile.saved" [(shown)]="isSaved" />
        @if ((info()?.profiles?.length ?? 0) > 1) {
          <button class="btn tone-danger" type="button" [disabled]="request.running()" (click)="remove()">
            {{ 'settings.profile.delete' | translate }}
          </button>
        }
        @if (isTyped()) {
          <button class="btn" type="button" [disabled]="request.running()" (click)="giveUp()">
            {{ 'generic.cancel' | translate }}
          </button>
        }
        <button class="btn" type="button"
          [disabled]="request.running() || !hasNewName()" (click)="save('SaveNew')">
          {{ 'settings.profile.saveNew' | translate }}
        </button>
        <button class="btn" type="button" [class.btn-solid]="!isTyped()"
          [disabled]="request.running() || !canSave()" (click)="save()">
          {{ (hasNewName() && profileId() ? 'settings.profile.rename' : 'generic.save') | translate }}
        </button>
      </div>
    }
  `,
  styles: `
    .input { width: 13rem; }
    .line .input { width: 8rem; }
    .actions { justify-content: flex-end; gap: var(--space-2); }
    .actions > * { flex: none; }
  `,
})
export class ProfileEditorComponent {
  /** 0 for the user. */
  readonly personId = input(0);

  private readonly updates = inject(VoipSettingsUpdateService);
  private readonly notifications = inject(NotificationService);
  private readonly dialogs = inject(DialogService);
  private readonly texts = inject(TranslateService);
  protected readonly isSimple = dataEventToSignal(inject(UiModeService).simpleUi);
  protected readonly info = telephonyOf(this.personId);

  private readonly profile = computed(() =>
    this.info()?.profiles?.find(({ id }) => id === this.info()?.selectedProfileId),
  );
  protected readonly changes = computed(() => {
    const parts = changedParts(this.info()?.statusChanges);
    return parts.map((part) => this.texts.getTranslation(`settings.profile.part.${part}`)).join(', ');
  });

  private readonly name = computed(() => this.profile()?.name ?? '');
  private readonly dial = computed(() => this.profile()?.quickDial ?? '');
  protected readonly profileId = computed(() => this.profile()?.id);
  protected readonly typedName = draftOf(this.name, this.profileId);
  protected readonly typedDial = draftOf(this.dial, this.profileId);
  protected readonly hasNewName = computed(() => {
    const name = this.typedName().trim();
    return !!name && !this.info()?.profiles?.some((profile) => profile.name === name);
  });
  protected readonly isTyped = computed(
    () => this.typedName().trim() !== this.name() || this.typedDial().trim() !== this.dial(),
  );
  protected readonly canSave = computed(
    () => !!this.typedName().trim() && (this.isTyped() || !!this.info()?.statusModified),
  );
  protected readonly request = injectRequest();
  protected readonly isSaved = signal(false);
  /** What the server says of a field stands below it. */
  protected readonly problems = signal<{
    readonly name?: { readonly msg: string };
    readonly quickdial?: { readonly msg: string };
  }>({});

  private readonly unsaved = inject(UnsavedSettings);
  private readonly guarded: UnsavedInput;
  /** What is typed elsewhere is to be in the profile, too. */
  private readonly others = computed(() =>
    this.unsaved.of(this.personId()).filter((one) => one.isInProfile && one !== this.guarded),
  );

  constructor() {
    this.guarded = guardInput({
      name: 'status.profile.title',
      personId: this.personId,
      isInProfile: true,
      isUnsaved: this.isTyped,
      isSaving: this.request.running,
      save: () => {
        const isChanged = this.info()?.statusModified || this.others().length > 0;
        return this.save(this.hasNewName() && isChanged ? 'SaveNew' : 'SaveExisting');
      },
      undo: () => this.giveUp(),
    });
  }

  protected giveUp(): void {
    this.typedName.set(this.name());
    this.typedDial.set(this.dial());
    this.problems.set({});
  }

  protected revert(): void {
    const profile = this.profile();
    if (!profile) return;
    this.giveUp();
    void this.run(() => this.updates.loadProfile(this.personId(), profile.originalId || profile.id));
  }

  /** A profile that was never stored becomes a new one, whichever button was pressed. */
  protected async save(wanted: ProfileSaveType = 'SaveExisting'): Promise<void> {
    if (!(await this.unsaved.save(this.others()))) return;
    const profile = this.profile();
    const saveType = profile?.id ? wanted : 'SaveNew';
    const id = saveType === 'SaveNew' ? 0 : profile?.originalId || profile?.id || 0;
    const change = { saveType, name: this.typedName().trim(), quickDial: this.typedDial().trim() };
    await this.run(() => this.updates.saveProfile(this.personId(), id, change));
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
    const id = profile.originalId || profile.id;
    if (confirmed)
      await this.run(() => this.updates.saveProfile(this.personId(), id, { saveType: 'Delete' }));
  }

  private async run(action: () => Promise<unknown>): Promise<void> {
    if (this.request.running()) return;
    this.problems.set({});
    this.isSaved.set(false);
    await this.request.run(
      async () => {
        const answer = await action();
        if (!(answer instanceof VoipSettingsUpdateResponse)) return;
        if (!answer.success) throw answer;
        this.isSaved.set(true);
      },
      (error) => this.tell(error),
    );
  }

  private tell(error: unknown): void {
    const fields = error instanceof VoipSettingsUpdateResponse ? error.globalErrors?.fieldErrors : undefined;
    const problems = ['name', 'quickdial'].flatMap((name) => {
      const problem = fields?.get(name)?.errors?.[0];
      if (!problem) return [];
      const own = textIfKnown(this.texts, `validationError.${problem.message}`, problem.errorArgs);
      return [[name, { msg: own ?? updateErrorText(this.texts, problem) }]];
    });
    this.problems.set(Object.fromEntries(problems));
    // Whatever else is wrong has no place here.
    if (!problems.length) this.notifications.publishError(error, { key: 'settings.profile.failed' });
  }
}
