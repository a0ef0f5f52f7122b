import { Component, computed, inject, signal } from '@angular/core';
import { ChatOutbox } from '../../chat/contract/outbox';
import { RoomService } from '../../chat/contract/rooms';
import { FileUploadService } from '../../chat/contract/upload';
import { PresenceService } from '../../people/contract/presence';
import { AvatarComponent } from '../../people/shared/avatar.component';
import { latestOf } from '../../people/shared/latest-of';
import { AppRef } from '../../shell/contract/layout';
import { KeyListDirective, KeyListItemDirective } from '../../widgets/key-list';
import { GenericSearchComponent } from '../../widgets/search';
import { TranslatePipe } from '../../widgets/translate';
import type { ShareSettings } from '../contract/apps';
import { CallControlMenu } from '../shared/call-control-menu';
import { uploadAll } from './upload-all';

const mostTargets = 8;

interface ShareTarget {
  readonly jid: string;
  readonly name: string;
  readonly room: boolean;
}

/** Sends a text, files or both into a chat that the user picks. */
@Component({
  selector: 'share-app',
  imports: [KeyListDirective, KeyListItemDirective, AvatarComponent, GenericSearchComponent, TranslatePipe],
  host: { class: 'stack' },
  templateUrl: './share-app.component.html',
  styles: ':host { padding: var(--space-3); }',
})
export class ShareAppComponent {
  private readonly app: AppRef<ShareSettings> = inject(AppRef);
  private readonly outbox = inject(ChatOutbox);
  private readonly actions = inject(CallControlMenu);

  protected readonly previewText = signal(this.app.appSettings().text);
  protected readonly term = signal('');
  protected readonly chosen = signal<ShareTarget | undefined>(undefined);

  private readonly uploads = inject(FileUploadService);
  protected readonly files = this.app.appSettings().files ?? [];
  protected readonly fileNames = this.files
    .map((file) => ('name' in file && file.name) || '')
    .filter(Boolean);
  protected readonly sending = signal(false);
  protected readonly canSend = computed(
    () => !this.sending() && !!(this.previewText().trim() || this.files.length),
  );

  private readonly search = computed(() => ({ searchTerm: this.term().trim(), maxResults: mostTargets }));
  private readonly presences = inject(PresenceService);
  private readonly rooms = inject(RoomService);
  private readonly foundPersons = latestOf(() => this.presences.observePresenceList(0, this.search()));
  private readonly foundRooms = latestOf(() =>
    this.rooms.observePresenceList(0, this.search().searchTerm, mostTargets),
  );
  protected readonly shareTargets = computed<readonly ShareTarget[]>(() => [
    ...(this.foundPersons()?.presences ?? []).flatMap(({ jid, displayName: name }) =>
      jid ? { jid, name, room: false } : [],
    ),
    ...(this.foundRooms()?.presences ?? []).map(({ jid, name }) => ({ jid, name, room: true })),
  ]);

  constructor() {
    this.app.setTitle('app.shareWith', undefined, 'icon-chat');
    this.app.setLayoutingPreferences({ sizes: [{ width: 360 }] });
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
