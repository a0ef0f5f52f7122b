import { afterRenderEffect, Component, computed, ElementRef, inject, signal, untracked } from '@angular/core';
import { map } from 'rxjs';
import {
  UserAuthenticationMethodActionClientService,
  UserEmailAuthenticationMethodDetailsClientService,
  UserOtpAuthenticationMethodDetailsClientService,
} from '#api/clients/user-security';
import { ApiClientService, askAgain } from '#api/contract/api-client';
import { DaoQueryRequest } from '#api/contract/entities';
import { LoginService } from '#api/contract/login';
import { UserAuthenticationMethodActionRequest } from '#api/messages/user-lists';
import {
  UserEmailAuthenticationMethodDetails,
  UserEmailAuthenticationMethodRequest,
  UserOtpAuthenticationMethodDetails,
  UserOtpAuthenticationMethodRequest,
} from '#api/messages/user-security';
import { ActivateMethodComponent } from '#features/login/shared/activate-method.component';
import { ErrorDisplayComponent } from '#ui/forms/fields/error-display.component';
import { WindowKeyboard } from '#ui/frame/contract/keyboard';
import { AppRef } from '#ui/frame/contract/layout';
import { latestOf } from '#ui/frame/contract/signals';
import { injectRequest } from '#ui/frame/shared/request';
import { TranslatePipe } from '#ui/widgets/translate';
import type { SecondFactorSettings } from './second-factor-app';
import { secondFactorsOf } from './second-factors';

type Details = UserOtpAuthenticationMethodDetails | UserEmailAuthenticationMethodDetails;

/** Sets up one second factor: what it is called, and then its first code. */
@Component({
  selector: 'second-factor',
  imports: [ActivateMethodComponent, ErrorDisplayComponent, TranslatePipe],
  templateUrl: './second-factor.component.html',
  styles: `
    :host { display: block; padding: 0 var(--space-4) var(--space-4); }
    .stack { --gap: var(--space-3); }
    .stack > error-display { margin: 0; }
  `,
})
export class SecondFactorComponent {
  protected readonly app = inject<AppRef<SecondFactorSettings>>(AppRef);
  private readonly api = inject(ApiClientService);
  private readonly userId = signal(inject(LoginService).user.value?.userId ?? 0);
  private readonly methods = secondFactorsOf(this.userId);

  protected readonly kind = this.app.appSettings().kind;
  protected readonly texts = {
    hint: `settings.secondFactor.${this.kind}.hint`,
    name: `settings.secondFactor.${this.kind}.name`,
  };
  protected readonly id = computed(() => this.app.appSettings().id);
  protected readonly name = signal('');
  protected readonly counts = signal(false);
  protected readonly request = injectRequest();
  /** Why the details are not known yet. */
  protected readonly failure = signal<unknown>(undefined);
  protected readonly details = latestOf(() => {
    const id = this.id();
    return id
      ? this.api
          .permanentSubscription(() => this.observe(id))
          .pipe(
            askAgain((error) => this.failure.set(error)),
            map(({ full = [] }) => full[0] as Details | undefined),
          )
      : undefined;
  });

  constructor() {
    const keyboard = inject(WindowKeyboard);
    const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    this.app.setTitle(`settings.secondFactor.${this.kind}`, undefined, 'icon-key');
    this.app.setLayoutingPreferences({ sizes: [{ width: 360 }] });
    afterRenderEffect(() => {
      if (!this.details() && !this.failure()) return;
      untracked(() => this.app.recalcPopupSize());
      // The code comes next.
      keyboard.offer(element.querySelector('input'));
    });
  }

  protected create(): void {
    void this.request.run(async () => {
      const id = await this.methods.create(this.kind, this.name().trim(), this.counts() ? 'HOTP' : 'TOTP');
      this.app.appSettings.update((settings) => ({ ...settings, id }));
      if (this.kind !== 'Email') return;
      await new UserAuthenticationMethodActionClientService(this.api).performAction(
        UserAuthenticationMethodActionRequest.of({ methodId: id, email: true, sendChallenge: true }),
      );
    }, 'secondFactor.failed');
  }

  private observe(id: number) {
    const userId = this.userId();
    return this.kind === 'Otp'
      ? new UserOtpAuthenticationMethodDetailsClientService(this.api).observeQuery(
          DaoQueryRequest.of({ ids: [id], request: UserOtpAuthenticationMethodRequest.of({ userId }) }),
        )
      : new UserEmailAuthenticationMethodDetailsClientService(this.api).observeQuery(
          DaoQueryRequest.of({ ids: [id], request: UserEmailAuthenticationMethodRequest.of({ userId }) }),
        );
  }
}
