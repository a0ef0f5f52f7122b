import { Component, computed, inject } from '@angular/core';
import { LoginService } from '../../../api/contract/login';
import { PersonAvatarComponent } from '../../people/shared/person-avatar.component';
import { AppRef } from '../../shell/contract/layout';
import { dataEventToSignal } from '../../shell/contract/signals';
import { UiModeService } from '../../shell/contract/ui-mode';
import { TranslatePipe } from '../../widgets/translate';
import { bindRequest } from '../shared/binding';
import { SettingComponent } from '../shared/setting.component';
import { SettingSwitchComponent } from '../shared/setting-controls.component';
import { passwordApp } from './password-app';

/** Who the user is, and how the login is protected. */
@Component({
  selector: 'account-settings',
  imports: [PersonAvatarComponent, SettingComponent, SettingSwitchComponent, TranslatePipe],
  template: `
    <div class="setting">
      <div class="line who">
        <person-avatar [jid]="user()?.userChatId" [name]="user()?.userDisplayName" avatarSize="Large" showIndicator />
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
    @if (mayToggle()) {
      <setting-switch label="settings.simpleUi" hint="settings.simpleUi.hint" [binding]="simpleUi" />
    }
  `,
  styles: `
    .who { --gap: var(--space-4); }
    .stack { --gap: 0; }
  `,
})
export class AccountComponent {
  private readonly app = inject(AppRef);
  private readonly mode = inject(UiModeService);
  protected readonly user = dataEventToSignal(inject(LoginService).user);

  private readonly uiMode = dataEventToSignal(this.mode.onUiMode);
  protected readonly mayToggle = computed(() => this.uiMode() === 'ToggleSimple');
  protected readonly simpleUi = bindRequest(dataEventToSignal(this.mode.simpleUi), (simple) =>
    this.mode.setSimpleUi(simple),
  );

  protected changePassword(anchor: HTMLElement): void {
    void this.app.openAssociatePopup(anchor, 'password', passwordApp);
  }
}
