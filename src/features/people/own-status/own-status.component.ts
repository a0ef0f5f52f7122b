import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, effect, inject } from '@angular/core';
import { LoginService } from '#api/contract/login';
import { TranslateService } from '#foundation/contract/texts';
import { UsedLanguage } from '#ui/frame/contract/language';
import { AppRef } from '#ui/frame/contract/layout';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { PopupAnchorDirective } from '#ui/frame/shared/popup-anchor';
import { rem } from '#ui/widgets/media';
import { statusPanelApp } from '../contract/apps';
import { PresenceService } from '../contract/presence';
import { AvatarComponent } from '../shared/avatar.component';
import { presenceSignOf } from '../shared/presence-sign';
import { describePresence } from '../shared/presence-text';
import { injectReachability } from '../shared/reachability';
import { ProfileMenuComponent } from './profile-menu.component';
import { WaitingForMeComponent } from './waiting.component';

const fullWidth = 320;
const runningCallId = 'app.runningCall';
/** In narrower windows the name makes room for a running call, so that the search stays in the middle. */
const roomForAll = 1480;

/** Who is logged in, and what everybody else sees of them; opens everything that changes it. */
@Component({
  selector: 'own-status',
  imports: [
    AvatarComponent,
    NgTemplateOutlet,
    PopupAnchorDirective,
    ProfileMenuComponent,
    WaitingForMeComponent,
  ],
  host: { class: 'ink', 'tour-step': 'TopBarAreaStatus general.status' },
  template: `
    <ng-template #face>
      <avatar
        showIndicator
        [name]="name()"
        [contactId]="user()?.userPersonId"
        [jid]="user()?.userChatId"
        [person]="me()"
        [sign]="sign()"
      />
    </ng-template>
    @if (isWide()) {
      <waiting-for-me><ng-container [ngTemplateOutlet]="face" /></waiting-for-me>
    }
    <button class="btn btn-quiet status" type="button" [attr.aria-label]="app.viewPortInfo().small ? label() : null" [clickPopup]="panel">
      @if (!isWide()) { <ng-container [ngTemplateOutlet]="face" /> }
      @if (!app.viewPortInfo().small) {
        <span class="text">
          <span class="row-name cut">{{ name() }}</span>
          <small class="cut" [title]="status()">{{ status() }}</small>
        </span>
        <i class="icon icon-chevron-down icon-s" aria-hidden="true"></i>
      }
    </button>
    @if (isWide()) { <profile-menu /> }
  `,
  styles: `
    :host { display: flex; align-items: center; height: 100%; padding: 0 var(--space-1); }
    /* As wide whatever it says: what stands or opens beside it keeps its place. */
    .status { flex: 1 1 auto; justify-content: start; height: auto; min-height: 2.75rem; min-width: 0; padding: var(--space-1) var(--space-2); gap: var(--space-2); text-align: start; }
    .text { display: grid; min-width: 0; }
    small { color: var(--text-muted); font-size: var(--text-caption); line-height: var(--line-caption); font-weight: 400; }
  `,
})
export class OwnStatusDisplayComponent {
  protected readonly app = inject(AppRef);
  private readonly texts = inject(TranslateService);
  private readonly language = inject(UsedLanguage);
  protected readonly user = dataEventToSignal(inject(LoginService).user);
  protected readonly me = dataEventToSignal(inject(PresenceService).onOwnGlobalPersonPresence);

  protected readonly name = computed(() => this.user()?.userDisplayName ?? this.user()?.userName ?? '');
  private readonly reach = injectReachability().state;
  protected readonly sign = computed(() => {
    const [reach, sign] = [this.reach(), presenceSignOf(this.me())];
    if (reach === 'NoConnection') return 'offline';
    // The lines are silent, whatever the server says of the person.
    return reach === 'Silent' && sign === 'online' ? 'dnd' : sign;
  });
  protected readonly status = computed(() => {
    this.language();
    const [me, reach] = [this.me(), this.reach()];
    const say = (key: string) => this.texts.getTranslation(key);
    if (reach === 'NoConnection' || reach === 'NoPhone') return say(`people.ownStatus.${reach}`);
    const words = me && describePresence(me, this.texts, me.personId);
    return words || say(`presence.${this.sign() ?? 'offline'}`);
  });
  protected readonly label = computed(() => {
    this.language();
    return `${this.texts.getTranslation('people.ownStatus')}: ${this.status()}`;
  });
  /** Otherwise the face opens what the words beside it would. */
  protected readonly isWide = computed(() => this.app.visibleSize().width >= fullWidth);
  private readonly isSmall = computed(() => this.app.viewPortInfo().small);
  /** A small window has no room for two faces beside the way back. */
  private readonly givesWay = computed(() => !!this.app.layoutManager.centerAppRef()?.backToTarget());
  private readonly isCrowded = computed(() => {
    const { layoutManager, viewPortInfo } = this.app;
    const call = layoutManager.getAppRef(runningCallId);
    return !!call?.layoutInfo().visible && viewPortInfo().windowWidth < roomForAll;
  });
  protected readonly panel = {
    info: () => ({ type: statusPanelApp, subId: 'status' }),
    stayOpenAfterClick: false,
  };

  constructor() {
    this.app.setTitle('people.ownStatus', undefined, 'icon-person');
    effect(() =>
      this.app.setLayoutingPreferences({
        sizes: this.isSmall()
          ? [{ width: 3.5 * rem() }]
          : this.isCrowded()
            ? [{ width: 80 }]
            : [{ width: fullWidth }, { width: 80 }],
        layoutOn: this.givesWay() ? ['Medium', 'Large'] : undefined,
      }),
    );
  }
}
