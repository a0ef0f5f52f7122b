import {
  Component,
  computed,
  type ElementRef,
  effect,
  inject,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { ApiClientService } from '#api/contract/api-client';
import { ChatRoomAdminInfo, ChatRoomInfo } from '#api/messages/chat-rooms';
import { ChatService } from '#features/chat/contract/chat';
import { RoomService } from '#features/chat/contract/rooms';
import { TimelineOpenService } from '#features/timeline/contract/open';
import { TranslateService } from '#foundation/contract/texts';
import { languageName, writtenLanguages } from '#foundation/i18n/locale';
import { WindowKeyboard } from '#ui/frame/contract/keyboard';
import { type AppHooks, AppRef } from '#ui/frame/contract/layout';
import { NotificationService } from '#ui/frame/contract/notifications';
import { dataEventToSignal, latestOf } from '#ui/frame/contract/signals';
import { FileUploadService } from '#ui/frame/contract/upload';
import { injectRequest } from '#ui/frame/shared/request';
import { AvatarPictureComponent } from '#ui/widgets/avatar';
import { DialogService } from '#ui/widgets/dialog';
import { PendingInput } from '#ui/widgets/pending-input';
import { TabDirective, TabPanelDirective, TabsDirective } from '#ui/widgets/tabs';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { ChooseGroupsComponent } from '../choose-groups.component';
import type { RoomFormSettings } from '../contract/apps';
import { PresenceService } from '../contract/presence';
import { injectFailedLater } from '../shared/failed-later';
import { createDefaultChatRoomInfo } from '../shared/room-defaults';
import { JoinExternalRoomComponent } from './join-external.component';
import { injectLeaveRoom } from './leave-room';
import { accesses, everybody, privilegeIn } from './room-fields';

/** Makes a chat room, shows or changes one, or enters one of another server. */
@Component({
  selector: 'room-form',
  imports: [
    AvatarPictureComponent,
    ChooseGroupsComponent,
    JoinExternalRoomComponent,
    TabDirective,
    TabPanelDirective,
    TabsDirective,
    TooltipDirective,
    TranslatePipe,
  ],
  templateUrl: './chat-room-form.component.html',
  styles: `
    :host { display: grid; align-content: start; max-width: 32rem; gap: var(--space-3); padding: 0 var(--space-4) var(--space-4); }
    fieldset { display: contents; }
    .wraps { flex-wrap: wrap; }
  `,
})
export class ChatRoomFormController implements AppHooks {
  protected readonly app = inject<AppRef<RoomFormSettings>>(AppRef);
  private readonly api = inject(ApiClientService);
  private readonly chat = inject(ChatService);
  private readonly rooms = inject(RoomService);
  private readonly presence = inject(PresenceService);
  private readonly timelines = inject(TimelineOpenService);
  private readonly uploads = inject(FileUploadService);
  private readonly notifications = inject(NotificationService);
  private readonly failedLater = injectFailedLater();
  private readonly leaveRoom = injectLeaveRoom();
  private readonly dialogs = inject(DialogService);
  private readonly keyboard = inject(WindowKeyboard);
  private readonly texts = inject(TranslateService);

  protected readonly settings = this.app.appSettings();
  protected readonly roomJid = this.settings.roomJid;
  protected readonly tab = signal<'room' | 'external'>(this.settings.externalRoomJid ? 'external' : 'room');
  protected readonly everybody = everybody;
  protected readonly accesses = accesses;
  protected readonly rules = ['logging', 'historyForExternal'] as const;

  /** Others may change the room meanwhile; only what the user has changed here stays. */
  private readonly latest = latestOf(() =>
    this.roomJid ? this.rooms.observeChatRoomPresence(0, this.roomJid) : undefined,
  );
  private readonly list = dataEventToSignal(this.rooms.onRoomList);
  private readonly created = createDefaultChatRoomInfo(this.settings.roomName ?? '', this.texts.usedLanguage);
  private readonly changes = signal<Partial<ChatRoomInfo>>({});
  protected readonly changed = computed(() => Object.keys(this.changes()).length > 0);
  protected readonly room = computed(() => {
    const before = this.roomJid ? this.latest()?.chatRoomInfo : this.created;
    return before && ChatRoomInfo.of({ ...before, ...this.changes() });
  });
  protected readonly languages = computed(() =>
    [...new Set([...writtenLanguages, this.room()?.locale ?? ''])]
      .filter(Boolean)
      .map((locale) => ({ locale, name: languageName(locale) }))
      .sort((a, b) => a.name.localeCompare(b.name)),
  );
  protected readonly groups = computed(() => this.list()?.groups.map(({ name }) => name));
  protected readonly privilege = computed(() => {
    const room = this.room();
    return this.roomJid ? (room ? privilegeIn(room) : 'none') : 'all';
  });
  /** What only few rooms are; nobody makes a new one such. */
  protected readonly flags = computed(() =>
    (['temporary', 'roundRobin', 'locked'] as const).filter((flag) => this.latest()?.chatRoomInfo[flag]),
  );
  protected readonly owners = computed(() => {
    const nameOf = (jid = '') => this.presence.getPersonPresenceCached(jid)?.displayName || jid;
    return this.latest()?.chatRoomInfo.ownerUsers?.map(nameOf).join(', ');
  });
  protected readonly joined = computed(() => !!this.latest()?.joined);
  protected readonly picture = computed(() => {
    const { changeAvatarDocumentId, avatarAttachmentId } = this.room() ?? {};
    const id = changeAvatarDocumentId || avatarAttachmentId;
    return id ? this.api.getAttachmentDownloadUrl(id) : undefined;
  });
  private readonly nameField = viewChild<ElementRef<HTMLElement>>('name');
  protected readonly request = injectRequest();
  /** The picture is on its way. */
  protected readonly pending = inject(PendingInput);
  /** What the server refused, as a key. */
  protected readonly failed = signal<string | undefined>(undefined);

  constructor() {
    this.app.setTitle(this.roomJid ? 'app.room.details' : 'people.room.new', undefined, 'icon-room');
    this.app.setLayoutingPreferences({ sizes: [{ width: 420 }], forcePopupFullscreen: true });
    // The form has it by now, and the settings of an app are stored.
    this.app.appSettings.update((settings) => ({ ...settings, password: undefined }));
    effect(() => this.app.closeProhibited.set(this.changed()));
    effect(() => {
      this.room();
      untracked(() => this.app.recalcPopupSize());
    });
  }

  focus(): void {
    this.keyboard.give(this.nameField()?.nativeElement);
  }

  protected change(fields: Partial<ChatRoomInfo>): void {
    this.changes.update((changes) => ({ ...changes, ...fields }));
  }

  protected setGroups(names: readonly string[]): void {
    this.change({ categories: [...names] });
  }

  protected set(field: keyof ChatRoomInfo, value: boolean): void {
    this.change({ [field]: value });
  }

  protected setRule(rule: keyof ChatRoomAdminInfo, value: boolean | string): void {
    this.change({ adminInfo: ChatRoomAdminInfo.of({ ...this.room()?.adminInfo, [rule]: value }) });
  }

  protected upload(files: FileList | null): void {
    if (!files?.length) return;
    const done = this.pending.waitFor(() => {});
    this.uploads.upload(files, {
      onFileComplete: (status) => {
        if (status.state === 'Completed') this.change({ changeAvatarDocumentId: status.documentId });
        else if (status.state === 'Failed')
          this.notifications.publishError(status.errorMessage, {
            key: 'attachment.failed',
            args: files[0]?.name,
          });
        done(status.state === 'Completed');
      },
    });
  }

  protected async save(event: Event): Promise<void> {
    event.preventDefault();
    if (!(await this.pending.settled())) return;
    const room = this.room();
    if (!room?.name?.trim() || this.request.running()) return;
    await this.run('people.room.failed', async () => {
      if (!this.roomJid) {
        const { chatRoomJid } = await this.chat.createChatRoom(room);
        void this.timelines.openForRoom(chatRoomJid);
      } else if (this.privilege() === 'subject') await this.chat.updateChatRoomSubject(room);
      else await this.chat.updateChatRoom(room);
    });
  }

  protected async remove(): Promise<void> {
    const say = (key: string) => this.texts.getTranslation(key, [this.room()?.name]);
    const sure = await this.dialogs.ask({
      title: say('people.room.delete.question'),
      text: say('people.room.delete.consequence'),
      confirm: say('generic.delete'),
      cancel: say('generic.cancel'),
      tone: 'danger',
    });
    if (sure) await this.run('people.room.delete.failed', () => this.chat.deleteChatRoom(this.roomJid!));
  }

  protected async leave(): Promise<void> {
    if (await this.leaveRoom(this.roomJid ?? '', this.room()?.name)) this.app.close();
  }

  private async run(failed: string, action: () => Promise<void>): Promise<void> {
    this.failed.set(undefined);
    const done = await this.request.run(action, (error) => {
      this.failed.set(failed);
      this.failedLater(error, { key: failed });
    });
    if (done) this.app.close();
  }
}
