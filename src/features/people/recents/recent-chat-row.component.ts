import { Component, computed, inject, input } from '@angular/core';
import { ChatService } from '#features/chat/contract/chat';
import { isReactionNotice, removesSubject } from '#features/chat/contract/chat-message';
import { messageBoxOf } from '#features/chat/shared/message-boxes';
import { beginningOf, lineOf } from '#features/chat/shared/message-parts';
import { type TimelineAppRef, TimelineOpenService } from '#features/timeline/contract/open';
import { shownName } from '#foundation/contract/formats';
import { firstValueFrom } from '#foundation/contract/helpers';
import { JidHelper } from '#foundation/contract/jids';
import { getLogger } from '#foundation/contract/logging';
import { TranslateService } from '#foundation/contract/texts';
import { UsedLanguage } from '#ui/frame/contract/language';
import { AppRef } from '#ui/frame/contract/layout';
import { PopupAnchorDirective } from '#ui/frame/shared/popup-anchor';
import { FileDropDirective } from '#ui/widgets/file-drop';
import { KeyListItemDirective } from '#ui/widgets/key-list';
import { TranslatePipe } from '#ui/widgets/translate';
import { popupForJid } from '../contract/apps';
import { popupForDialCard } from '../contract/dial-card';
import type { RecentsEntry } from '../contract/recents';
import { injectIsInCenter } from '../is-in-center';
import { PickupCallComponent } from '../list/pickup-call.component';
import { AvatarComponent } from '../shared/avatar.component';
import { RoomAvatarComponent } from '../shared/room-avatar.component';
import { RowPictureComponent } from '../shared/row-picture.component';
import { RecentTimes } from './recent-times';

const log = getLogger('RecentChatRow');
/** There is room for one line. */
const previewLength = 300;

/** A conversation with its last message; a click goes on with it. */
@Component({
  selector: 'recent-chat-row',
  imports: [
    KeyListItemDirective,
    AvatarComponent,
    PickupCallComponent,
    PopupAnchorDirective,
    RoomAvatarComponent,
    RowPictureComponent,
    TranslatePipe,
  ],
  hostDirectives: [FileDropDirective],
  template: `
    <div
      class="row"
      [class.is-unread]="entry().unread > 0"
      [attr.aria-current]="isInCenter(entry().jid, entry().room) || null"
      [hoverPopup]="app.viewPortInfo().small ? undefined : popup"
    >
      <row-picture [popup]="popup">
        @if (entry().room) {
          <room-avatar [jid]="entry().jid" />
        } @else {
          <avatar showIndicator [jid]="entry().jid" [name]="entry().name" [person]="entry().personPresence" />
        }
      </row-picture>
      <button type="button" ui-key-item class="row-main" (click)="openTimeline()">
        <span class="row-name" [title]="entry().name">{{ entry().name }}</span>
        <small [title]="preview()">{{ drop.dropping() ? ('recentChat.droppedFile' | translate: entry().name) : preview() }}</small>
      </button>
      <span class="row-end">
        @if (entry().personPresence; as person) {
          <pickup-call-button brief [presence]="person" />
        }
        @if (entry().unread && app.viewPortInfo().small) {
          <span class="count" [attr.aria-label]="'people.unread' | translate: entry().unread">{{ entry().unread }}</span>
        } @else if (entry().unread; as count) {
          <button
            type="button"
            class="count"
            [attr.aria-label]="('people.unread' | translate: count) + ': ' + ('recentChat.markRead' | translate)"
            [title]="'recentChat.markRead' | translate"
            (click)="markAllRead($event)"
          >
            <span>{{ count }}</span>
            <i class="icon icon-check" aria-hidden="true"></i>
          </button>
        } @else {
          {{ times.format(entry().timestamp) }}
        }
      </span>
    </div>
  `,
  styles: `
    button.count { position: relative; border: 0; cursor: pointer; }
    /* What the click does takes the place of the number. */
    button.count .icon, button.count:hover span { display: none; }
    button.count:hover .icon { display: block; width: 0.75rem; height: 0.75rem; }
    @media (hover: none) {
      button.count { pointer-events: none; }
    }
  `,
})
export class RecentChatRowComponent {
  readonly entry = input.required<RecentsEntry>();

  protected readonly app = inject(AppRef);
  private readonly chat = inject(ChatService);
  private readonly timelines = inject(TimelineOpenService);
  private readonly texts = inject(TranslateService);
  private readonly language = inject(UsedLanguage);

  protected readonly drop = inject(FileDropDirective);
  protected readonly isInCenter = injectIsInCenter();

  protected readonly preview = computed(() => {
    this.language();
    const { msg, meIsSender, pendingIncomingRequest, room } = this.entry();
    const say = (key: string, ...args: string[]) => this.texts.getTranslation(key, args);
    if (pendingIncomingRequest) return say('people.recents.request');
    if (!msg) return '';
    if (msg.chatRoomInvite) return say('people.recents.invite');
    const kind = removesSubject(msg) ? 'subjectRemoved' : 'empty';
    const text = beginningOf(msg.subject || lineOf(msg), previewLength) || say(`people.recents.${kind}`);
    if (msg.todo) return say('people.recents.task', text);
    if (meIsSender) return say('people.recents.mine', text);
    // The words themselves say who has reacted in a room.
    const nick = room && !isReactionNotice(msg) ? shownName(JidHelper.getRessource(msg.sourceJid ?? '')) : '';
    return nick ? `${nick}: ${text}` : text;
  });
  protected readonly times = inject(RecentTimes);

  protected readonly popup = {
    info: () => {
      const { jid, room, personPresence } = this.entry();
      if (room) return popupForJid(() => jid).info();
      return popupForDialCard(() => ({ jid, personId: personPresence?.personId })).info();
    },
    disableClick: true,
  };

  constructor() {
    this.drop.fileDrop.subscribe((files) => void this.addFiles(files));
  }

  protected async openTimeline(): Promise<TimelineAppRef | undefined> {
    const { jid, room } = this.entry();
    const opened = await (room ? this.timelines.openForRoom(jid) : this.timelines.openForPersonJid(jid));
    opened?.backToTarget.set(this.app);
    return opened;
  }

  protected async markAllRead(event: Event): Promise<void> {
    event.stopPropagation();
    const latest = (await firstValueFrom(this.chat.unreadChatMessages(this.entry().jid))).at(-1);
    if (latest) this.chat.markRead(latest);
  }

  /** They wait in the box of the conversation until the user sends them. */
  private async addFiles(list: FileList): Promise<void> {
    // The browser empties the list once the drop is over.
    const files = [...list];
    try {
      const timeline = await this.openTimeline();
      if (timeline) (await messageBoxOf(timeline)).uploadTransferFiles(files);
    } catch (error) {
      log.reason('file upload from recents', error)();
    }
  }
}
