import { Component, effect, inject, signal, untracked } from '@angular/core';
import { ChatRoomAdminInfo, type ChatRoomInfo } from '../../../api/messages/chat-rooms';
import { getLogger } from '../../../foundation/contract/logging';
import { TranslateService } from '../../../foundation/contract/texts';
import { ChatService } from '../../chat/contract/chat';
import { RoomService } from '../../chat/contract/rooms';
import { AppRef } from '../../shell/contract/layout';
import { TimelineOpenService } from '../../timeline/contract/open';
import { DialogService } from '../../widgets/dialog';
import { TranslatePipe } from '../../widgets/translate';
import type { RoomFormSettings } from '../contract/apps';
import { createDefaultChatRoomInfo } from '../shared/room-defaults';

const log = getLogger('RoomForm');

type Access = keyof Pick<
  ChatRoomAdminInfo,
  | 'visibilityAccess'
  | 'joinAccess'
  | 'voiceAccess'
  | 'participantListAccess'
  | 'inviteAccess'
  | 'subjectChangeAccess'
  | 'historyAccess'
>;

/** Who can be allowed something, from many to few. */
const everybody = ['Anyone', 'Internal', 'Members', 'Moderators', 'Admins', 'Owners'] as const;

/** Makes a chat room, or changes one. */
@Component({
  selector: 'room-form',
  imports: [TranslatePipe],
  templateUrl: './room-form.component.html',
  styles: ':host { display: block; padding: var(--space-3) var(--space-4) var(--space-4); }',
})
export class RoomFormComponent {
  private readonly app = inject<AppRef<RoomFormSettings>>(AppRef);
  private readonly chat = inject(ChatService);
  private readonly rooms = inject(RoomService);
  private readonly timelines = inject(TimelineOpenService);
  private readonly dialogs = inject(DialogService);
  private readonly texts = inject(TranslateService);

  protected readonly roomJid = this.app.appSettings().roomJid;
  protected readonly room = signal<ChatRoomInfo | undefined>(undefined);
  protected readonly busy = signal(false);
  protected readonly failed = signal(false);

  protected readonly everybody = everybody;
  protected readonly accesses: readonly Access[] = [
    'visibilityAccess',
    'joinAccess',
    'voiceAccess',
    'participantListAccess',
    'inviteAccess',
    'subjectChangeAccess',
    'historyAccess',
  ];

  constructor() {
    this.app.setTitle(this.roomJid ? 'app.room.details.short' : 'people.room.new', undefined, 'icon-room');
    this.app.setLayoutingPreferences({ sizes: [{ width: 420 }], forcePopupFullscreen: true });
    const { roomJid } = this;
    const { roomName = '' } = this.app.appSettings();
    this.room.set(
      roomJid
        ? this.rooms.getChatRoomPresenceCached(roomJid)?.chatRoomInfo.deepCopy()
        : createDefaultChatRoomInfo(roomName, this.texts.usedLanguage),
    );
    effect(() => {
      this.room();
      untracked(() => this.app.recalcPopupSize());
    });
  }

  protected accessOf = (access: Access) => this.room()?.adminInfo?.[access];

  protected change(fields: Partial<ChatRoomInfo>): void {
    this.room.update((room) => room && Object.assign(room.deepCopy(), fields));
  }

  protected setGroups(text: string): void {
    const names = text.split(',').map((name) => name.trim());
    this.change({ categories: names.filter((name) => name) });
  }

  protected allow(access: Access, who: string): void {
    const adminInfo = ChatRoomAdminInfo.of({ ...this.room()?.adminInfo, [access]: who });
    this.change({ adminInfo });
  }

  protected async save(event: Event): Promise<void> {
    event.preventDefault();
    const room = this.room();
    if (!room?.name?.trim() || this.busy()) return;
    await this.run(async () => {
      if (this.roomJid) await this.chat.updateChatRoom(room);
      else {
        const { chatRoomJid } = await this.chat.createChatRoom(room);
        void this.timelines.openForRoom(chatRoomJid);
      }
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
    if (sure) await this.run(() => this.chat.deleteChatRoom(this.roomJid!));
  }

  private async run(action: () => Promise<void>): Promise<void> {
    this.busy.set(true);
    this.failed.set(false);
    try {
      await action();
      this.app.close();
    } catch (error) {
      log.reason('The room was not changed', error)();
      this.failed.set(true);
    }
    this.busy.set(false);
  }
}
