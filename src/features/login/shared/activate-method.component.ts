import { booleanAttribute, Component, computed, inject, input, output, signal } from '@angular/core';
import { UserAuthenticationMethodActionClientService } from '#api/clients/user-security';
import { ApiClientService } from '#api/contract/api-client';
import { UserAuthenticationMethodActionRequest } from '#api/messages/user-lists';
import {
  UserEmailAuthenticationMethodDetails,
  UserOtpAuthenticationMethodDetails,
} from '#api/messages/user-security';
import { RejectionReason } from '#foundation/contract/errors';
import { DateHelper } from '#foundation/format/dates';
import { FormStateDirective } from '#ui/forms/fields/form-state.directive';
import { injectRequest } from '#ui/frame/shared/request';
import { TranslatePipe } from '#ui/widgets/translate';
import { PasteCodeDirective } from './paste-code';

/** A second factor counts from its first right code on; this is where that code is asked for. */
@Component({
  selector: 'activate-method',
  imports: [PasteCodeDirective, TranslatePipe],
  host: { class: 'stack' },
  template: `
    @if (byApp(); as details) {
      @if (details.qrCodeDataUrl) {
        <p>{{ (isGenerator() ? 'secondFactor.generator' : 'secondFactor.scan') | translate }}</p>
        @if (isGenerator() && details.sharedSecret) {
          <code>{{ details.sharedSecret }}</code>
        }
        @if (revealed() || wantsQrCode()) {
          <img [src]="details.qrCodeDataUrl" alt="{{ 'secondFactor.qr' | translate }}" />
        } @else {
          <button class="link" type="button" (click)="wantsQrCode.set(true)">
            {{ 'secondFactor.qr.show' | translate }}
          </button>
        }
        @if (details.sharedSecret && !isGenerator()) {
          <p class="muted">{{ 'secondFactor.secret' | translate }} <code>{{ details.sharedSecret }}</code></p>
        }
      }
    }
    @if (byMail()?.userEmailAuthenticationMethod; as method) {
      @if (!method.active) {
        <p>{{ 'secondFactor.mailed' | translate: method.email }}</p>
        <button class="btn" type="button" [disabled]="request.running()" (click)="sendChallenge()">
          {{ (awaitsCode() ? 'secondFactor.sendAgain' : 'secondFactor.send') | translate }}
        </button>
      }
    }
    @if (awaitsCode()) {
      <div class="field">
        <label for="second-factor-code">{{ 'secondFactor.code' | translate }}</label>
        <input
          #code
          class="input num"
          id="second-factor-code"
          inputmode="numeric"
          autocomplete="one-time-code"
          [placeholder]="'secondFactor.digits' | translate: method()?.codeLength"
          [attr.maxlength]="method()?.codeLength"
          [attr.aria-invalid]="enterCodeError() || null"
          [attr.aria-busy]="request.running()"
          (input)="enterCodeToActivate(code.value)"
        />
        @if (enterCodeError()) { <p class="error" role="alert">{{ 'secondFactor.wrong' | translate }}</p> }
        @if (sentAt(); as time) { <p class="muted">{{ 'secondFactor.sentAt' | translate: time }}</p> }
      </div>
    }
  `,
  styles: `
    :host { --gap: var(--space-3); align-items: flex-start; }
    img { width: 12rem; background: #fff; }
    code { overflow-wrap: anywhere; }
  `,
})
export class ActivateMethodComponent {
  /** Inside a form, the one that the form shows. */
  readonly details = input<UserOtpAuthenticationMethodDetails | UserEmailAuthenticationMethodDetails>();
  /** Shows the QR code at once, to people who set up their own phone. */
  readonly revealed = input(false, { transform: booleanAttribute });
  readonly activated = output<void>();

  private readonly form = inject(FormStateDirective, { optional: true });
  private readonly actions = new UserAuthenticationMethodActionClientService(inject(ApiClientService));

  protected readonly request = injectRequest();
  protected readonly enterCodeError = signal(false);
  protected readonly wantsQrCode = signal(false);

  private readonly shown = computed(() => this.details() ?? this.form?.state().objects()[0]);
  protected readonly byApp = computed(() => {
    const details = this.shown();
    return details instanceof UserOtpAuthenticationMethodDetails ? details : undefined;
  });
  protected readonly byMail = computed(() => {
    const details = this.shown();
    return details instanceof UserEmailAuthenticationMethodDetails ? details : undefined;
  });
  protected readonly method = computed(
    () => this.byApp()?.userOtpAuthenticationMethod ?? this.byMail()?.userEmailAuthenticationMethod,
  );
  /** A device of its own, without a camera. */
  protected readonly isGenerator = computed(() => this.byApp()?.userOtpAuthenticationMethod?.type === 'HOTP');
  protected readonly awaitsCode = computed(
    () => !!this.byApp()?.qrCodeDataUrl || !!this.byMail()?.challengeStateOpen,
  );
  protected readonly sentAt = computed(() => {
    const sent = this.byMail()?.lastChallengeSendDate;
    return sent && DateHelper.formatDateTime(sent);
  });

  protected async sendChallenge(): Promise<void> {
    await this.request.run(async () => {
      if (!(await this.act({ sendChallenge: true }))) throw RejectionReason.internal('The code was not sent');
    }, 'secondFactor.failed');
  }

  /** Sends it as soon as it is complete. */
  protected async enterCodeToActivate(code: string): Promise<void> {
    this.enterCodeError.set(false);
    if (code.length !== this.method()?.codeLength || this.request.running()) return;
    const isRight = await this.request.run(
      () => this.act({ enteredCode: code }),
      () => {},
    );
    this.enterCodeError.set(!isRight);
    if (isRight) this.activated.emit();
  }

  private act(request: Partial<UserAuthenticationMethodActionRequest>): Promise<boolean> {
    const methodId = this.method()?.id ?? 0;
    const kind = this.byApp() ? { otp: true } : { email: true };
    return this.actions.performAction(
      UserAuthenticationMethodActionRequest.of({ methodId, ...kind, ...request }),
    );
  }
}
