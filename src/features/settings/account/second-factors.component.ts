import { Component, computed, inject } from '@angular/core';
import { ApiClientService } from '#api/contract/api-client';
import { LoginService } from '#api/contract/login';
import { TranslateService } from '#foundation/contract/texts';
import { RightsService } from '#ui/frame/contract/rights';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { DialogService } from '#ui/widgets/dialog';
import { bindRequest } from '../shared/binding';
import { requireSecondFactor } from '../shared/require-second-factor';
import { SettingSwitchComponent } from '../shared/setting-controls.component';
import { SecondFactorListComponent } from './second-factor-list.component';

/** The user's own second factors, and whether every login needs one. */
@Component({
  selector: 'second-factors',
  imports: [SecondFactorListComponent, SettingSwitchComponent],
  host: { class: 'settings' },
  template: `
    <second-factor-list #list [userId]="userId" [mayChange]="mayChange() ? ['Otp', 'Email'] : []" />
    @if (mayChange() && (list.hasActive() || required.value())) {
      <setting-switch
        label="settings.secondFactor.required"
        hint="settings.secondFactor.required.hint"
        [binding]="required"
      />
    }
  `,
})
export class SecondFactorsComponent {
  private readonly dialogs = inject(DialogService);
  private readonly texts = inject(TranslateService);
  private readonly api = inject(ApiClientService);
  private readonly rights = inject(RightsService);
  private readonly known = dataEventToSignal(this.rights.onRights);
  private readonly user = dataEventToSignal(this.rights.onUser);
  protected readonly userId = inject(LoginService).user.value?.userId ?? 0;

  protected readonly mayChange = computed(() => !!this.known()?.has('AdminOwnMfaMethods'));
  protected readonly required = bindRequest<boolean>(
    computed(() => this.user()?.requireMultiFactorAuthentication),
    (required) => this.require(required),
    { errorKey: 'secondFactor.failed' },
  );

  private async require(required: boolean): Promise<void> {
    const { id = 0 } = this.user() ?? {};
    if (!required && !(await this.askToStop())) return;
    await requireSecondFactor(this.api, id, required, 'secondFactor.failed');
  }

  private askToStop(): Promise<boolean> {
    const text = (name: string) => this.texts.getTranslation(`settings.secondFactor.off.${name}`);
    return this.dialogs.ask({
      title: text('question'),
      text: text('text'),
      confirm: text('confirm'),
      cancel: this.texts.getTranslation('generic.cancel'),
      tone: 'danger',
    });
  }
}
