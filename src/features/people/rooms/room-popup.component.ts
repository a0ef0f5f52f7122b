import {
  afterRenderEffect,
  Component,
  computed,
  type ElementRef,
  effect,
  inject,
  signal,
  viewChild,
} from '@angular/core';
import type { Data } from '#api/contract/messages';
import { ChatRoomNotificationFlags } from '#api/messages/chat-rooms';
import { ChatService } from '#features/chat/contract/chat';
import { RoomService } from '#features/chat/contract/rooms';
import { joinErrorOf } from '#features/chat/shared/join-error';
import { bindRequest } from '#features/settings/shared/binding';
import { namedOptions, SettingChoiceComponent } from '#features/settings/shared/setting-controls.component';
import { TimelineOpenService } from '#features/timeline/contract/open';
import { JidHelper } from '#foundation/contract/jids';
import { TranslateService } from '#foundation/contract/texts';
import { languageName } from '#foundation/i18n/locale';
import { AppRef } from '#ui/frame/contract/layout';
import { NotificationService } from '#ui/frame/contract/notifications';
import { dataEventToSignal, latestOf } from '#ui/frame/contract/signals';
import { draftOf } from '#ui/frame/shared/draft';
import { PopupAnchorDirective } from '#ui/frame/shared/popup-anchor';
import { injectRequest } from '#ui/frame/shared/request';
import { KeyListDirective } from '#ui/widgets/key-list';
import { TranslatePipe } from '#ui/widgets/translate';
import { type RoomPopupSettings, roomFormApp } from '../contract/apps';
import { popupForDialCard } from '../contract/dial-card';
import type { ContactLine } from '../dial-card/card-lines';
import { ContactLineComponent } from '../dial-card/contact-line.component';
import { injectFailedLater } from '../shared/failed-later';
import { RoomAvatarComponent } from '../shared/room-avatar.component';
import { injectLeaveRoom } from './leave-room';
import { RoomMembersComponent } from './room-members.component';
import { conferenceNumberOf, RoomStatusComponent } from './room-status.component';

type RoomMessageNotificationStyle = 'All' | 'Mentions' | 'None';
type RoomReactionNotificationStyle = 'All' | 'Own' | 'None';

interface RoomNotificationStyles {
  readonly messages: RoomMessageNotificationStyle;
  readonly reactions: RoomReactionNotificationStyle;
}

/** One chat room: what it is about, who is there, what the user wants to hear of it, and the way in and out. */
@Component({
  selector: 'room-popup',
  imports: [
    ContactLineComponent,
    KeyListDirective,
    PopupAnchorDirective,
    RoomAvatarComponent,
    RoomMembersComponent,
    RoomStatusComponent,
    SettingChoiceComponent,
    TranslatePipe,
  ],
  templateUrl: './room-popup.component.html',
  styles: `
    :host { display: grid; gap: var(--space-3); padding: var(--space-4); }
    header { display: grid; justify-items: center; gap: var(--space-2); text-align: center; }
    .line { flex-wrap: wrap; justify-content: center; }
    .error { flex-basis: 100%; }
  `,
})
export class RoomPopupComponent {
  private readonly app = inject<AppRef<RoomPopupSettings>>(AppRef);
  private readonly chat = inject(ChatService);
  private readonly rooms = inject(RoomService);
  private readonly notifications = inject(NotificationService);
  private readonly timelines = inject(TimelineOpenService);
  private readonly texts = inject(TranslateService);
  private readonly leaveRoom = injectLeaveRoom();
  private readonly failedLater = injectFailedLater();
  protected readonly request = injectRequest();
  protected readonly roomJid = this.app.appSettings().roomJid;

  protected readonly room = latestOf(() =>
    this.roomJid ? this.rooms.observeChatRoomPresence(0, this.roomJid) : undefined,
  );
  protected readonly conferenceNumber = computed(() => {
    const room = this.room();
    return room && conferenceNumberOf(room);
  });
  protected readonly lines = computed(() => {
    const { locale, adminInfo } = this.room()?.chatRoomInfo ?? {};
    const say = (key: string) => this.texts.getTranslation(key);
    const access = adminInfo?.joinAccess;
    return [
      line('Jid', 'chat', 'app.rooms.jid', this.roomJid),
      line('PlainText', 'phone', 'people.room.conference', this.conferenceNumber()),
      line('PlainText', 'globe', 'app.rooms.language', locale && languageName(locale)),
      line('PlainText', 'lock', 'app.rooms.joinAccess', access && say(`ChatRoomAccess.${access}`)),
    ].filter(({ value }) => value);
  });
  protected readonly conferenceCard = popupForDialCard(() => ({ phoneNumber: this.conferenceNumber() }));
  protected readonly editingSubject = signal(false);
  protected readonly typedSubject = draftOf(() => this.room()?.chatRoomInfo.subject ?? '');
  protected readonly subjectFailed = signal(false);
  private readonly subject = viewChild<ElementRef<HTMLElement>>('subject');

  private readonly configs = dataEventToSignal(this.chat.onChatRoomUserConfig);
  private readonly config = computed(() => this.configs()?.get(JidHelper.getBareJidLowerCase(this.roomJid)));
  private readonly styles = computed(() => {
    const { notificationFlags: flags, notificationStyle } = this.config() ?? {};
    return flags ? stylesOf(flags) : { messages: notificationStyle ?? 'All', reactions: 'Own' as const };
  });
  protected readonly messageStyles = namedOptions<RoomMessageNotificationStyle>(
    'people.room.messages',
    'All',
    'Mentions',
    'None',
  );
  protected readonly reactionStyles = namedOptions<RoomReactionNotificationStyle>(
    'people.room.reactions',
    'All',
    'Own',
    'None',
  );
  protected readonly messages = bindRequest<RoomMessageNotificationStyle>(
    computed(() => this.styles().messages),
    (messages) => this.rejoin({ ...this.styles(), messages }),
  );
  protected readonly reactions = bindRequest<RoomReactionNotificationStyle>(
    computed(() => this.styles().reactions),
    (reactions) => this.rejoin({ ...this.styles(), reactions }),
  );

  constructor() {
    // Whoever wants to change it begins at once.
    afterRenderEffect(() => this.subject()?.nativeElement.focus());
    if (this.app.appSettings().titlebar) this.app.setTitle('people.tab.room', undefined, 'icon-bell');
    this.app.setLayoutingPreferences({
      sizes: [{ width: 350 }],
      forcePopupFullscreen: true,
      preferPopupPlacement: ['RightBelow', 'RightAbove', 'BottomLeftAligned', 'TopLeftAligned'],
    });
    effect(() => {
      this.room();
      this.app.recalcPopupSize();
    });
  }

  protected open(): void {
    void this.timelines.openForRoom(this.roomJid);
    this.app.close();
  }

  protected openSettings(): void {
    const { roomJid } = this;
    void this.app.layoutManager.openPopup(undefined, `room-${roomJid}`, roomFormApp, { roomJid });
    this.app.close();
  }

  protected async join(): Promise<void> {
    await this.request.run(
      () => this.chat.join(this.roomJid, { autoJoin: true }),
      (error) => {
        const { key, details, reason } = joinErrorOf(error);
        const args = [this.room()?.name ?? this.roomJid, details];
        // The conversation asks for it.
        if (reason === 'passwordRequired') this.open();
        else this.notifications.publishError(undefined, { key, args });
      },
    );
  }

  /** Left or not, there is nothing more to see here. */
  protected async leave(): Promise<void> {
    if (await this.leaveRoom(this.roomJid, this.room()?.name)) this.app.close();
  }

  protected async removeRemote(): Promise<void> {
    const remove = async () => {
      await this.chat.removeRemoteChatRoom(this.roomJid);
      this.timelines.getRoomTimelineForJid(this.roomJid)?.close();
    };
    const args = this.room()?.name ?? this.roomJid;
    await this.request.run(remove, { key: 'app.room.participants.leaveRoom.failed', args });
    this.app.close();
  }

  protected editSubject(): void {
    this.typedSubject.set(this.room()?.chatRoomInfo.subject ?? '');
    this.subjectFailed.set(false);
    this.editingSubject.set(true);
  }

  /** What was typed stays until the server has taken it. */
  protected async saveSubject(event: Event): Promise<void> {
    event.preventDefault();
    const info = this.room()?.chatRoomInfo;
    const subject = this.typedSubject().trim();
    this.subjectFailed.set(false);
    const saved = await this.request.run(
      async () => {
        if (!info || subject === (info.subject ?? '')) return;
        const changed = info.deepCopy();
        changed.subject = subject;
        await this.chat.updateChatRoomSubject(changed);
      },
      (error) => {
        this.subjectFailed.set(true);
        this.failedLater(error, { key: 'people.room.subject.failed' });
      },
    );
    if (saved) this.editingSubject.set(false);
  }

  /** The server learns the user's wishes when they enter. */
  private async rejoin(styles: RoomNotificationStyles): Promise<void> {
    await this.chat.join(this.roomJid, {
      autoJoin: true,
      nick: this.room()?.myNick,
      notificationFlags: flagsOf(styles),
      presenceStatus: this.chat.onOwnPresenceStatus.value,
    });
  }
}

const line = (type: ContactLine['type'], icon: string, labelKey: string, value = ''): ContactLine => ({
  type,
  icon,
  labelKey,
  value,
});

function stylesOf(flags: Data<ChatRoomNotificationFlags>): RoomNotificationStyles {
  return {
    messages: flags.notifyOnAll ? 'All' : flags.notifyOnMention ? 'Mentions' : 'None',
    reactions: flags.notifyOnReactToAll ? 'All' : flags.notifyOnReactToOwn ? 'Own' : 'None',
  };
}

const flagsOf = ({ messages, reactions }: RoomNotificationStyles) =>
  ChatRoomNotificationFlags.of({
    notifyOnAll: messages === 'All',
    notifyOnMention: messages !== 'None',
    notifyOnReactToAll: reactions === 'All',
    notifyOnReactToOwn: reactions !== 'None',
  });
