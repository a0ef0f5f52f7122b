import { Component, computed, inject, input } from '@angular/core';
import { LoginService } from '#api/contract/login';
import { ChatService } from '#features/chat/contract/chat';
import { popupForDialCard } from '#features/people/contract/dial-card';
import { PresenceService } from '#features/people/contract/presence';
import { AvatarComponent } from '#features/people/shared/avatar.component';
import { RightsService } from '#ui/frame/contract/rights';
import { dataEventToSignal, latestOf } from '#ui/frame/contract/signals';
import { PopupAnchorDirective } from '#ui/frame/shared/popup-anchor';
import { injectRequest } from '#ui/frame/shared/request';
import { TranslatePipe } from '#ui/widgets/translate';

/** Where a conversation has hardly begun: with whom it is, and how both get to see each other's status. */
@Component({
  selector: 'person-introduction',
  imports: [AvatarComponent, PopupAnchorDirective, TranslatePipe],
  host: { class: 'empty' },
  template: `
    <div class="line">
      <avatar avatarSize="XLarge" [jid]="user()?.userChatId" [name]="user()?.userDisplayName" />
      <i [class]="'icon muted icon-' + (maySend ? 'chat' : 'phone')" aria-hidden="true"></i>
      <avatar avatarSize="XLarge" [jid]="jid()" [name]="name()" />
    </div>
    <p>
      {{ (maySend ? 'welcome.timeline.info' : 'welcome.timeline.info.nochatsend') | translate }}
      <button class="link" type="button" [clickPopup]="card">{{ name() }}</button>
    </p>
    @if (canInvite()) {
      <p class="muted">{{ 'welcome.timeline.invite' | translate }}</p>
      <button class="btn" type="button" [disabled]="request.running()" [attr.aria-busy]="request.running()" (click)="sendChatInvite()">
        {{ (person()?.contact?.pendingOut ? 'app.presence.invite.again' : 'app.presence.invite') | translate }}
      </button>
    } @else {
      <p class="muted">
        {{ (maySend ? 'welcome.timeline.info2' : 'welcome.timeline.info2.nochatsend') | translate }}
      </p>
    }
  `,
})
export class PersonIntroductionComponent {
  readonly jid = input.required<string>();

  private readonly chat = inject(ChatService);
  private readonly people = inject(PresenceService);
  protected readonly user = dataEventToSignal(inject(LoginService).user);
  protected readonly maySend = inject(RightsService).hasRight('XmppSend');

  protected readonly person = latestOf(() => this.people.observePersonPresence(this.jid(), undefined, 0));
  protected readonly name = computed(() => this.person()?.displayName || this.jid());
  protected readonly card = popupForDialCard(() => ({ jid: this.jid(), personId: this.person()?.personId }));
  protected readonly request = injectRequest();
  protected readonly canInvite = computed(() => {
    const person = this.person();
    const { subscriptionState = 'None', pendingIn = false } = person?.contact ?? {};
    return (
      !!person && this.maySend && !pendingIn && subscriptionState !== 'Both' && subscriptionState !== 'From'
    );
  });

  protected async sendChatInvite(): Promise<void> {
    await this.request.run(() => this.chat.sendSubscriptionEvent(this.jid(), 'SubscribeRequest'), {
      key: 'app.presence.invite.failed',
      args: this.name(),
    });
  }
}
