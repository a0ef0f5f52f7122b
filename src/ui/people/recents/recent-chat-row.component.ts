import { Component, computed, inject, input } from '@angular/core';
import { DateHelper } from '../../../foundation/contract/dates';
import { JidHelper } from '../../../foundation/contract/jids';
import { TranslateService } from '../../../foundation/contract/texts';
import { parseTextContent, textOf } from '../../chat/shared/message-parts';
import { AppRef } from '../../shell/contract/layout';
import { dataEventToSignal } from '../../shell/contract/signals';
import { PopupAnchorDirective } from '../../shell/shared/popup-anchor';
import { TimelineOpenService } from '../../timeline/contract/open';
import { AvatarComponent } from '../../widgets/avatar';
import { KeyListItemDirective } from '../../widgets/key-list';
import { TranslatePipe } from '../../widgets/translate';
import { roomPopupApp } from '../contract/apps';
import { popupForDialCard } from '../contract/dial-card';
import type { RecentsEntry } from '../contract/recents';
import { PersonAvatarComponent } from '../shared/person-avatar.component';

/** A conversation with its last message; a click goes on with it. */
@Component({
  selector: 'recent-chat-row',
  imports: [
    AvatarComponent,
    KeyListItemDirective,
    PersonAvatarComponent,
    PopupAnchorDirective,
    TranslatePipe,
  ],
  template: `
    <div class="row" [class.is-unread]="entry().unread > 0" [hoverPopup]="app.viewPortInfo().small ? undefined : popup">
      @if (entry().room) {
        <ui-avatar icon="room" />
      } @else {
        <person-avatar showIndicator [jid]="entry().jid" [name]="entry().name" [person]="entry().personPresence" />
      }
      <button type="button" ui-key-item class="row-main" (click)="openTimeline()">
        <span class="row-name" [title]="entry().name">{{ entry().name }}</span>
        <small [title]="preview()">{{ preview() }}</small>
      </button>
      <span class="row-end">
        @if (entry().unread; as count) {
          <span class="count" [attr.aria-label]="'people.unread' | translate: count">{{ count }}</span>
        } @else {
          {{ time() }}
        }
      </span>
    </div>
  `,
  styles: '.is-unread .row-name { font-weight: var(--weight-strong); }',
})
export class RecentChatRowComponent {
  readonly entry = input.required<RecentsEntry>();

  protected readonly app = inject(AppRef);
  private readonly timelines = inject(TimelineOpenService);
  private readonly texts = inject(TranslateService);
  private readonly language = dataEventToSignal(this.texts.onLanguageChange);

  protected readonly preview = computed(() => {
    this.language();
    const { msg, meIsSender, pendingIncomingRequest, room } = this.entry();
    const say = (key: string, ...args: string[]) => this.texts.getTranslation(key, args);
    if (pendingIncomingRequest) return say('people.recents.request');
    if (!msg) return '';
    if (msg.chatRoomInvite) return say('people.recents.invite');
    const text = msg.subject || parseTextContent(msg).map(textOf).join('') || say('people.recents.file');
    if (msg.todo) return say('people.recents.task', text);
    if (meIsSender) return say('people.recents.mine', text);
    const nick = room ? JidHelper.getRessource(msg.sourceJid ?? '') : '';
    return nick ? `${nick}: ${text}` : text;
  });
  protected readonly time = computed(() => {
    this.language();
    const { timestamp } = this.entry();
    if (!timestamp) return '';
    const days = daysSince(timestamp);
    if (days === 0) return DateHelper.formatTime(timestamp);
    if (days === 1) return this.texts.getTranslation('people.recents.yesterday');
    return DateHelper.format(timestamp, days < 7 ? 'dddd' : 'D. MMM');
  });

  protected readonly popup = {
    info: () => {
      const { jid, room, personPresence } = this.entry();
      if (room) return { type: roomPopupApp, settings: { roomJid: jid } };
      return popupForDialCard(() => ({ jid, personId: personPresence?.personId })).info();
    },
    disableClick: true,
  };

  protected async openTimeline(): Promise<void> {
    const { jid, room } = this.entry();
    const opened = await (room ? this.timelines.openForRoom(jid) : this.timelines.openForPersonJid(jid));
    opened?.backToTarget.set(this.app);
  }
}

/** By the calendar: what was written before midnight is from yesterday. */
function daysSince(time: number): number {
  const start = (date: Date) => new Date(date.getFullYear(), date.getMonth(), date.getDate()).getTime();
  return Math.round((start(new Date()) - start(new Date(time))) / (24 * 3600_000));
}
