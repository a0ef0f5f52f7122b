import { CdkMenu, CdkMenuItem, CdkMenuTrigger } from '@angular/cdk/menu';
import { booleanAttribute, Component, computed, inject, input } from '@angular/core';
import { filterList } from '../../../foundation/contract/helpers';
import { ChatService } from '../../chat/contract/chat';
import { type ChatRoomOccupant, RoomService } from '../../chat/contract/rooms';
import { NotificationService } from '../../notifications/contract/notifications';
import { TranslatePipe } from '../../widgets/translate';
import { latestOf } from '../shared/latest-of';
import { OpenPersonService } from '../shared/open-person';
import { PersonAvatarComponent } from '../shared/person-avatar.component';
import { actionsOn, type MemberAction } from './member-rights';

/** Who is in a room, and what the user may do about them. */
@Component({
  selector: 'room-members',
  imports: [CdkMenu, CdkMenuItem, CdkMenuTrigger, PersonAvatarComponent, TranslatePipe],
  template: `
    @if (!alone()) {
      <h4 class="caption muted">{{ 'people.room.members' | translate }}</h4>
    }
    <div [class.members]="!alone()">
      @for (member of members(); track member.nick) {
        <div class="row">
          <person-avatar
            showIndicator
            [name]="member.nick"
            [jid]="member.originalUserJid"
            [contactId]="member.presence.originalPersonId"
          />
          <div class="row-main">
            <span class="row-name" [title]="member.nick">{{ member.nick }}</span>
            @if (member.presence.affiliation === 'Owner' || member.presence.affiliation === 'Admin') {
              <small>{{ 'people.room.' + member.presence.affiliation | translate }}</small>
            }
          </div>
          <span class="row-end">
            @if (member.actions.length) {
              <button
                class="btn btn-icon btn-quiet btn-s"
                type="button"
                [attr.aria-label]="'generic.more' | translate"
                [cdkMenuTriggerFor]="menu"
                [cdkMenuTriggerData]="{ member }"
              >
                <i class="icon icon-more" aria-hidden="true"></i>
              </button>
            }
          </span>
        </div>
      }
    </div>
    <ng-template #menu let-member="member">
      <div class="popup menu" cdkMenu>
        @for (action of member.actions; track action) {
          <button
            type="button"
            cdkMenuItem
            class="menu-item"
            [class.tone-danger]="action === 'remove' || action === 'ban'"
            (cdkMenuItemTriggered)="run(member, action)"
          >
            {{ 'people.room.action.' + action | translate }}
          </button>
        }
      </div>
    </ng-template>
  `,
  styles: '.members { max-height: 14rem; overflow: auto; }',
})
export class RoomMembersComponent {
  readonly roomJid = input.required<string>();
  readonly searchTerm = input('');
  /** Nothing else stands there, so all of them do. */
  readonly alone = input(false, { transform: booleanAttribute });

  private readonly chat = inject(ChatService);
  private readonly rooms = inject(RoomService);
  private readonly notifications = inject(NotificationService);
  private readonly opening = inject(OpenPersonService);

  private readonly list = latestOf(() => this.rooms.observeChatRoomMemberList(0, this.roomJid()));
  protected readonly members = computed(() => {
    const { joinedUserPresences = [], myPresence } = this.list() ?? {};
    const searched = filterList(joinedUserPresences, this.searchTerm(), [
      ({ nick, originalUserJid }) => [nick, originalUserJid ?? ''],
    ]);
    return searched.filteredList
      .map((member) => ({
        ...member,
        actions: this.isMe(member) ? [] : actionsOn(member.presence, myPresence?.presence),
      }))
      .sort((a, b) => a.nick.localeCompare(b.nick));
  });

  protected async run(
    { nick, originalUserJid, presence }: ChatRoomOccupant,
    action: MemberAction,
  ): Promise<void> {
    const jid = originalUserJid ?? presence.originalChatId ?? `${this.roomJid()}/${nick}`;
    const privilege = {
      Admin: { affiliation: 'Admin' },
      Moderator: { affiliation: presence.affiliation, role: 'Moderator' },
      Participant: { affiliation: presence.affiliation, role: 'Participant' },
      Visitor: { affiliation: presence.affiliation, role: 'Visitor' },
      remove: { affiliation: 'None' },
      ban: { affiliation: 'Outcast' },
    } as const;
    try {
      await this.chat.changeRoomPrivilege(this.roomJid(), jid, privilege[action]);
    } catch (error) {
      this.notifications.publishError(error, { key: 'people.room.action.failed', args: nick });
    }
  }

  private isMe({ originalUserJid: jid, presence }: ChatRoomOccupant): boolean {
    return this.opening.isMe({ jid, personId: presence.originalPersonId });
  }
}
