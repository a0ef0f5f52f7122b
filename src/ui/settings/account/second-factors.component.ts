import { Component, computed, inject } from '@angular/core';
import { UserClientService } from '../../../api/clients/entities';
import { ApiClientService } from '../../../api/contract/api-client';
import { DaoUpdateRequest } from '../../../api/contract/entities';
import { UserRequest, UserResponse } from '../../../api/messages/user-administration';
import { User } from '../../../api/messages/users';
import { RejectionReason } from '../../../foundation/contract/errors';
import { TranslateService } from '../../../foundation/contract/texts';
import { NotificationService } from '../../notifications/contract/notifications';
import { AppRef } from '../../shell/contract/layout';
import { RightsService } from '../../shell/contract/rights';
import { dataEventToSignal } from '../../shell/contract/signals';
import { DialogService } from '../../widgets/dialog';
import { TooltipDirective } from '../../widgets/tooltip';
import { TranslatePipe } from '../../widgets/translate';
import { bindRequest } from '../shared/binding';
import { SettingComponent } from '../shared/setting.component';
import { SettingSwitchComponent } from '../shared/setting-controls.component';
import { secondFactorApp } from './second-factor-app';
import { ownSecondFactors, type SecondFactor, type SecondFactorKind } from './second-factors';

/** With what the user proves a login, beside the password. */
@Component({
  selector: 'second-factors',
  imports: [SettingComponent, SettingSwitchComponent, TooltipDirective, TranslatePipe],
  host: { class: 'settings' },
  template: `
    <ui-setting label="settings.secondFactor" hint="settings.secondFactor.hint">
      @if (mayChange()) {
        <div class="line">
          <button #app class="btn" type="button" (click)="open(app, 'Otp')">
            <i class="icon icon-qr" aria-hidden="true"></i>{{ 'settings.secondFactor.Otp' | translate }}
          </button>
          <button #mail class="btn" type="button" (click)="open(mail, 'Email')">
            <i class="icon icon-mail" aria-hidden="true"></i>{{ 'settings.secondFactor.Email' | translate }}
          </button>
        </div>
      }
    </ui-setting>
    @for (method of methods.all(); track method.kind + method.id) {
      <ui-setting
        [text]="method.name"
        [note]="(method.active ? 'settings.secondFactor.active' : 'settings.secondFactor.inactive') | translate"
      >
        @if (mayChange()) {
          <div class="line">
            @if (!method.active) {
              <button #activate class="btn" type="button" (click)="open(activate, method.kind, method.id)">
                {{ 'settings.secondFactor.activate' | translate }}
              </button>
            }
            <button
              class="btn btn-icon btn-quiet"
              type="button"
              [text-tooltip]="'generic.delete' | translate"
              (click)="remove(method)"
            >
              <i class="icon icon-delete" aria-hidden="true"></i>
            </button>
          </div>
        }
      </ui-setting>
    }
    @if (mayChange() && (hasActive() || required.value())) {
      <setting-switch
        label="settings.secondFactor.required"
        hint="settings.secondFactor.required.hint"
        [binding]="required"
      />
    }
  `,
  styles: '.line { flex-wrap: wrap; }',
})
export class SecondFactorsComponent {
  private readonly app = inject(AppRef);
  private readonly dialogs = inject(DialogService);
  private readonly texts = inject(TranslateService);
  private readonly notifications = inject(NotificationService);
  private readonly users = new UserClientService(inject(ApiClientService));
  private readonly rights = inject(RightsService);
  private readonly known = dataEventToSignal(this.rights.onRights);
  private readonly user = dataEventToSignal(this.rights.onUser);
  protected readonly methods = ownSecondFactors();

  protected readonly mayChange = computed(() => !!this.known()?.has('AdminOwnMfaMethods'));
  protected readonly hasActive = computed(() => this.methods.all().some(({ active }) => active));
  protected readonly required = bindRequest<boolean>(
    computed(() => this.user()?.requireMultiFactorAuthentication),
    (required) => this.require(required),
    { errorKey: 'settings.secondFactor.failed' },
  );

  protected open(anchor: HTMLElement, kind: SecondFactorKind, id?: number): void {
    void this.app.openAssociatePopup(anchor, 'second-factor', secondFactorApp, { kind, id });
  }

  protected async remove(method: SecondFactor): Promise<void> {
    if (!(await this.ask('settings.secondFactor.remove', method.name))) return;
    try {
      await this.methods.remove(method);
    } catch (error) {
      this.notifications.publishError(error, { key: 'settings.secondFactor.failed' });
    }
  }

  private async require(required: boolean): Promise<void> {
    const { id = 0 } = this.user() ?? {};
    if (!required && !(await this.ask('settings.secondFactor.off'))) return;
    const answer = await this.users.update(
      DaoUpdateRequest.of({
        requestType: 'Update',
        ids: [id],
        request: UserRequest.of({}),
        updateData: UserResponse.of({ user: User.of({ id, requireMultiFactorAuthentication: required }) }),
        updateFields: ['requireMultiFactorAuthentication'],
      }),
    );
    if (!answer.success)
      throw RejectionReason.from(answer.globalErrors?.errors?.[0]?.message, {
        titleKey: 'settings.secondFactor.failed',
      });
  }

  private ask(key: string, name = ''): Promise<boolean> {
    return this.dialogs.ask({
      title: this.texts.getTranslation(`${key}.question`, [name]),
      text: this.texts.getTranslation(`${key}.text`),
      confirm: this.texts.getTranslation(`${key}.confirm`),
      cancel: this.texts.getTranslation('generic.cancel'),
      tone: 'danger',
    });
  }
}
