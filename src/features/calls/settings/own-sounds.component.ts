import { Component, computed, inject, signal } from '@angular/core';
import { VoipSettingsUpdateService } from '#features/settings/contract/voip-settings-update';
import { bindRequest } from '#features/settings/shared/binding';
import { SettingComponent } from '#features/settings/shared/setting.component';
import { TranslateService } from '#foundation/contract/texts';
import { NotificationService } from '#ui/frame/contract/notifications';
import { type CompletedUpload, FileUploadService } from '#ui/frame/contract/upload';
import { injectRequest } from '#ui/frame/shared/request';
import { DialogService } from '#ui/widgets/dialog';
import { FileDropDirective } from '#ui/widgets/file-drop';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { PreviewButtonComponent } from './preview-button.component';
import { SoundPreview, type UploadedSound, uploadedSounds } from './sounds';

/** Sounds that the user has brought along, to be chosen for calls and messages. */
@Component({
  selector: 'own-sounds-settings',
  imports: [FileDropDirective, PreviewButtonComponent, SettingComponent, TooltipDirective, TranslatePipe],
  template: `
    @for (sound of sounds(); track sound.id) {
      <ui-setting [text]="sound.name">
        <div class="line">
          <preview-button [preview]="preview" [file]="sound.url" />
          <button
            class="btn btn-icon btn-quiet"
            type="button"
            [disabled]="removing.running()"
            [text-tooltip]="'generic.delete' | translate"
            (click)="remove(sound)"
          >
            <i class="icon icon-delete" aria-hidden="true"></i>
          </button>
        </div>
      </ui-setting>
    }
    <ui-setting label="settings.ownSound.add" hint="settings.ownSound.add.hint" [problem]="adding.problem?.()">
      <button
        class="btn"
        type="button"
        [attr.aria-busy]="isBusy()"
        [disabled]="isBusy()"
        (click)="picker.click()"
        (fileDrop)="take($event)"
      >
        <i class="icon icon-plus" aria-hidden="true"></i>{{ 'settings.ownSound.choose' | translate }}
      </button>
      <input #picker hidden type="file" accept="audio/*" (change)="take(picker.files); picker.value = ''" />
    </ui-setting>
  `,
})
export class OwnSoundsComponent {
  private readonly updates = inject(VoipSettingsUpdateService);
  private readonly uploads = inject(FileUploadService);
  private readonly notifications = inject(NotificationService);
  private readonly dialogs = inject(DialogService);
  private readonly texts = inject(TranslateService);
  private readonly uploaded = uploadedSounds();
  protected readonly sounds = computed(() => this.uploaded().filter(({ own }) => own));
  protected readonly preview = new SoundPreview();

  protected readonly removing = injectRequest();
  private readonly isUploading = signal(false);
  protected readonly isBusy = computed(() => this.isUploading() || this.adding.processing());
  protected readonly adding = bindRequest<CompletedUpload>(
    signal(undefined),
    ({ mimeDocumentId = 0, name }) =>
      this.updates.createNotificationSound(mimeDocumentId, name.replace(/\.\w+$/, '')),
    { errorKey: 'settings.ownSound.failed' },
  );

  protected take(files: FileList | null | undefined): void {
    const file = files?.[0];
    if (!file || this.isBusy()) return;
    this.isUploading.set(true);
    this.uploads.upload(file, {
      onFileComplete: (status) => {
        this.isUploading.set(false);
        if (status.state === 'Completed') void this.adding.set(status);
        if (status.state === 'Failed')
          this.notifications.publishError(status.errorMessage, { key: 'settings.ownSound.failed' });
      },
    });
  }

  protected async remove({ id, name }: UploadedSound): Promise<void> {
    this.preview.stop();
    const confirmed = await this.dialogs.ask({
      title: this.texts.getTranslation('settings.ownSound.delete', [name]),
      text: this.texts.getTranslation('settings.ownSound.delete.text'),
      confirm: this.texts.getTranslation('generic.delete'),
      cancel: this.texts.getTranslation('generic.cancel'),
      tone: 'danger',
    });
    if (!confirmed) return;
    await this.removing.run(() => this.updates.deleteNotificationSound(id), 'settings.ownSound.failed');
  }
}
