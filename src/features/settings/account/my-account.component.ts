import { Component, computed, inject } from '@angular/core';
import { LoginService } from '#api/contract/login';
import { AvatarComponent } from '#features/people/shared/avatar.component';
import { EmbeddedInfo } from '#foundation/contract/client';
import { AppRef } from '#ui/frame/contract/layout';
import { NavigationService } from '#ui/frame/contract/navigation';
import { RightsService } from '#ui/frame/contract/rights';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { UiModeService } from '#ui/frame/contract/ui-mode';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { bindRequest } from '../shared/binding';
import { SettingComponent } from '../shared/setting.component';
import { SettingSwitchComponent } from '../shared/setting-controls.component';
import { KnownDevicesComponent } from './devices.component';
import { passwordApp } from './password-app';
import { profilePictureApp } from './picture-app';
import { SecondFactorsComponent } from './second-factors.component';

/** Who the user is, and how the login is protected. */
@Component({
  selector: 'my-account',
  imports: [
    KnownDevicesComponent,
    AvatarComponent,
    SecondFactorsComponent,
    SettingComponent,
    SettingSwitchComponent,
    TooltipDirective,
    TranslatePipe,
  ],
  template: `
    <div class="setting">
      <div class="line who">
        <button
          #avatar
          class="picture"
          type="button"
          [disabled]="!hasChatUser()"
          [text-tooltip]="hasChatUser() ? ('settings.picture.change' | translate) : ''"
          (click)="changePicture(avatar)"
        >
          <avatar [jid]="user()?.userChatId" [name]="user()?.userDisplayName" avatarSize="Large" showIndicator />
        </button>
        <div class="stack">
          <strong class="title">{{ user()?.userDisplayName }}</strong>
          <span class="muted">{{ user()?.userName }}</span>
        </div>
      </div>
    </div>
    <ui-setting label="settings.password" hint="settings.password.hint">
      <button #button class="btn" type="button" (click)="changePassword(button)">
        {{ 'settings.password.change' | translate }}
      </button>
    </ui-setting>
    @if (rights()?.has('ReadOwnMfaMethods')) { <second-factors /> }
    @if (rights()?.has('ReadOwnAuthenticatedDevices') && !simpleUi.value()) { <known-devices /> }
    @if (mayToggle()) {
      <setting-switch label="settings.simpleUi" hint="settings.simpleUi.hint" [binding]="simpleUi" />
    }
  `,
  styles: `
    .who { --gap: var(--space-4); }
    .stack { --gap: 0; }
    .picture { border-radius: 50%; }
    .picture:enabled { cursor: pointer; }
  `,
})
export class MyAccountComponent {
  private readonly app = inject(AppRef);
  private readonly mode = inject(UiModeService);
  protected readonly user = dataEventToSignal(inject(LoginService).user);
  /** Pictures are shown on the cards of those who chat. */
  protected readonly hasChatUser = inject(NavigationService).hasChatUser;

  private readonly uiMode = dataEventToSignal(this.mode.onUiMode);
  /** What is embedded elsewhere has been made simple there. */
  protected readonly mayToggle = computed(() => this.uiMode() === 'ToggleSimple' && !EmbeddedInfo.embedded);
  protected readonly simpleUi = bindRequest(dataEventToSignal(this.mode.simpleUi), (simple) =>
    this.mode.setSimpleUi(simple),
  );

  protected readonly rights = dataEventToSignal(inject(RightsService).onRights);

  protected changePicture(anchor: HTMLElement): void {
    void this.app.openAssociatePopup(anchor, 'picture', profilePictureApp);
  }

  protected changePassword(anchor: HTMLElement): void {
    void this.app.openAssociatePopup(anchor, 'password', passwordApp);
  }
}
