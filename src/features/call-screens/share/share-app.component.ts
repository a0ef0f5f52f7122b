import { Component, computed, inject, signal } from '@angular/core';
import { ChatOutbox } from '#features/chat/contract/outbox';
import { WindowKeyboard } from '#ui/frame/contract/keyboard';
import { type AppHooks, AppRef } from '#ui/frame/contract/layout';
import { FileUploadService } from '#ui/frame/contract/upload';
import { TranslatePipe } from '#ui/widgets/translate';
import { CallControlMenu } from '../buttons/call-control-menu';
import type { ShareSettings } from '../contract/apps';
import { type ShareTarget, ShareTargetSearchComponent } from './share-target-search.component';
import { uploadAll } from './upload-all';

/** Sends a text, files or both into a chat that the user picks. */
@Component({
  selector: 'share-app',
  imports: [ShareTargetSearchComponent, TranslatePipe],
  host: { class: 'stack' },
  template: `
    <textarea
      #field
      class="input"
      rows="4"
      [attr.aria-label]="'app.shareWith.text' | translate"
      [value]="previewText()"
      (input)="previewText.set(field.value)"
    ></textarea>
    @for (name of fileNames; track $index) {
      <p class="line caption muted"><i class="icon icon-attach icon-s" aria-hidden="true"></i><span class="cut">{{ name }}</span></p>
    }
    <share-target-search [disabled]="sending() || isEmpty()" (contactSelected)="shareTo($event)" />
  `,
  styles: `
    :host { padding: var(--space-3); }
    /* However many there are to share it with. */
    textarea { flex: none; }
  `,
})
export class ShareAppComponent implements AppHooks {
  private readonly app: AppRef<ShareSettings> = inject(AppRef);
  private readonly outbox = inject(ChatOutbox);
  private readonly uploads = inject(FileUploadService);
  private readonly actions = inject(CallControlMenu);
  private readonly keyboard = inject(WindowKeyboard);

  protected readonly previewText = signal(this.app.appSettings().text);
  private readonly files = this.app.appSettings().files ?? [];
  protected readonly fileNames = this.files
    .map((file) => ('name' in file && file.name) || '')
    .filter(Boolean);
  protected readonly isEmpty = computed(() => !this.previewText().trim() && !this.files.length);
  protected readonly sending = signal(false);

  constructor() {
    this.app.setTitle('app.shareWith', undefined, 'icon-chat');
    this.app.setLayoutingPreferences({ sizes: [{ width: 360 }] });
  }

  /** What is shared stands there already, so the next question is with whom. */
  focus(): void {
    const next = this.isEmpty() ? 'textarea' : 'input';
    this.keyboard.give(this.app.elementRef.nativeElement.querySelector<HTMLElement>(next));
  }

  protected async shareTo(target: ShareTarget): Promise<void> {
    this.sending.set(true);
    const sent = await this.actions.run(() => this.send(target), 'app.shareWith.failed');
    if (sent) this.app.close();
    else this.sending.set(false);
  }

  private async send({ jid, room }: ShareTarget): Promise<void> {
    const links = this.files.length ? await uploadAll(this.uploads, this.files) : [];
    const text = [this.previewText().trim(), ...links].filter(Boolean).join('\n');
    await this.outbox.add({ receiverUri: jid, groupChat: room, text });
  }
}
