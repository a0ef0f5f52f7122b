import { CdkMenu, CdkMenuItem, CdkMenuTrigger } from '@angular/cdk/menu';
import { booleanAttribute, Component, computed, inject, input } from '@angular/core';
import { LoginService } from '#api/contract/login';
import { ChatService } from '#features/chat/contract/chat';
import { type ChatRoomOccupant, RoomService } from '#features/chat/contract/rooms';
import { shownName } from '#foundation/contract/formats';
import { filterList } from '#foundation/contract/helpers';
import { JidHelper } from '#foundation/contract/jids';
import { TranslateService } from '#foundation/contract/texts';
import { AppRef } from '#ui/frame/contract/layout';
import { latestOf } from '#ui/frame/contract/signals';
import { PopupAnchorDirective } from '#ui/frame/shared/popup-anchor';
import { injectRequest } from '#ui/frame/shared/request';
import { keepPlaces } from '#ui/widgets/aim';
import { DialogService } from '#ui/widgets/dialog';
import { KeyListDirective, KeyListItemDirective } from '#ui/widgets/key-list';
import { TranslatePipe } from '#ui/widgets/translate';
import { popupForDialCard } from '../contract/dial-card';
import { AvatarComponent } from '../shared/avatar.component';
import { OpenPersonService } from '../shared/open-person';
import { RowPictureComponent } from '../shared/row-picture.component';
import { actionsOn, type MemberAction } from './member-rights';
import { mayBeOpenToAll } from './room-fields';

/** Who is in a room, and what the user may do about them. */
@Component({
  selector: 'room-members',
  imports: [
    CdkMenu,
    CdkMenuItem,
    CdkMenuTrigger,
    KeyListDirective,
    KeyListItemDirective,
    AvatarComponent,
    PopupAnchorDirective,
    RowPictureComponent,
    TranslatePipe,
  ],
  template: `
    @if (!alone()) {
      <h4 class="caption muted">{{ 'people.room.members' | translate }}</h4>
    }
    <div ui-key-list [class.members]="!alone()">
      @for (member of members(); track member.nick) {
        <div class="row" [hoverPopup]="alone() && !app.viewPortInfo().small ? member.card : undefined">
          <row-picture [popup]="member.card">
            <avatar showIndicator [name]="member.name" [jid]="member.jid" [contactId]="member.personId" />
          </row-picture>
          <button
            type="button"
            ui-key-item
            class="row-main"
            [disabled]="!member.jid && !member.personId"
            (click)="opening.openPerson(member, app)"
          >
            <span class="row-name" [title]="member.name">{{ member.name }}</span>
            @if (member.foreignAddress; as address) {
              <small>{{ address }}</small>
            } @else if (member.presence.affiliation === 'Owner' || member.presence.affiliation === 'Admin') {
              <small>{{ 'people.room.' + member.presence.affiliation | translate }}</small>
            }
          </button>
          <span class="row-end">
            @if (member.actions.length) {
              <button
                class="btn btn-icon btn-quiet btn-s"
                type="button"
                [disabled]="request.running()"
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
  private readonly login = inject(LoginService);
  private readonly dialogs = inject(DialogService);
  private readonly texts = inject(TranslateService);
  protected readonly request = injectRequest();
  protected readonly opening = inject(OpenPersonService);
  protected readonly app = inject(AppRef);

  private readonly list = latestOf(() => this.rooms.observeChatRoomMemberList(0, this.roomJid()));
  private readonly present = computed(() => {
    const { joinedUserPresences = [], myPresence } = this.list() ?? {};
    // Those who have left are no longer told who comes and goes.
    const searched = filterList(myPresence ? joinedUserPresences : [], this.searchTerm(), [
      ({ nick, originalUserJid }) => [nick, originalUserJid ?? ''],
    ]);
    return searched.filteredList
      .map((member) => {
        const { originalUserJid: jid, presence } = member;
        const { originalPersonId: personId } = presence;
        const isMe = this.opening.isMe({ jid, personId });
        return {
          ...member,
          name: shownName(member.nick) || JidHelper.getAccount(jid),
          foreignAddress: JidHelper.foreignAddress(jid, this.login.user.value?.userChatId),
          jid,
          personId,
          card: { ...popupForDialCard(() => ({ jid, personId })), disableClick: true },
          actions: isMe ? [] : actionsOn(presence, myPresence?.presence),
        };
      })
      .sort((a, b) => a.nick.localeCompare(b.nick));
  });
  protected readonly members = keepPlaces(this.present, ({ nick }) => nick);

  protected async run(
    member: ChatRoomOccupant & { readonly name: string },
    action: MemberAction,
  ): Promise<void> {
    const { nick, originalUserJid, presence, name } = member;
    if ((action === 'remove' || action === 'ban') && !(await this.isSure(action, name))) return;
    const jid = originalUserJid ?? presence.originalChatId ?? `${this.roomJid()}/${nick}`;
    // As an administrator, somebody may do everything, whatever their role.
    const affiliation = presence.affiliation === 'Admin' ? 'Member' : presence.affiliation;
    const privilege = {
      Admin: { affiliation: 'Admin' },
      Moderator: { affiliation, role: 'Moderator' },
      Participant: { affiliation, role: 'Participant' },
      Visitor: { affiliation, role: 'Visitor' },
      remove: { affiliation: 'None' },
      ban: { affiliation: 'Outcast' },
    } as const;
    const act = async () => {
      try {
        await this.chat.changeRoomPrivilege(this.roomJid(), jid, privilege[action]);
      } catch (error) {
        // The answer may have got lost, or somebody else was quicker.
        const isThere = this.list()?.joinedUserPresences.some((other) => other.nick === nick);
        if (action !== 'remove' || isThere) throw error;
      }
    };
    await this.request.run(act, { key: 'people.room.action.failed', args: nick });
  }

  private isSure(action: 'remove' | 'ban', name: string): Promise<boolean> {
    const say = (key: string) => this.texts.getTranslation(key, [name]);
    const { adminInfo } = this.rooms.getChatRoomPresenceCached(this.roomJid())?.chatRoomInfo ?? {};
    const comesBack = action === 'remove' && mayBeOpenToAll(adminInfo?.joinAccess);
    return this.dialogs.ask({
      title: say(`people.room.${action}.question`),
      text: say(`people.room.${action}.consequence${comesBack ? '.open' : ''}`),
      confirm: say(`people.room.${action}.confirm`),
      cancel: say('generic.cancel'),
      tone: 'danger',
    });
  }
}
