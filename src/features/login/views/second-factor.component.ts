import { Component, computed, inject, viewChild } from '@angular/core';
import { TranslatePipe } from '#ui/widgets/translate';
import type { MfaMethodEntry } from '../login-model';
import { LoginPage } from '../login-page';
import { CodeInputComponent } from './code-input.component';
import { LoginServerComponent } from './server.component';
import { LoginSubmitComponent } from './submit.component';

/** The code that proves the second factor, and the ways to get one. */
@Component({
  selector: 'login-second-factor',
  imports: [CodeInputComponent, LoginServerComponent, LoginSubmitComponent, TranslatePipe],
  template: `
    <form class="stack" novalidate (submit)="submit($event)">
      <h1 class="heading">{{ 'login.mfa.tab' | translate }}</h1>
      <p class="muted">{{ 'login.mfa.instruction' | translate }}</p>
      @if (!page.baseUrlRequired) { <login-server /> }
      <div class="field">
        <login-code-input
          [label]="'login.mfa.code' | translate"
          [digits]="page.mfaDigitLength()"
          [disabled]="page.processing()"
          [invalid]="errors().length > 0"
          [value]="page.login().mfaCode"
          (valueChange)="page.edit({ mfaCode: $event })"
        />
        @for (error of errors(); track error.key) {
          <p class="error" role="alert">
            <i class="icon icon-error" aria-hidden="true"></i>{{ error.key | translate }}
          </p>
        }
      </div>
      <label class="choice" [title]="'login.trustDevice.description' | translate">
        <input
          #trust
          type="checkbox"
          class="check"
          [checked]="page.alwaysTrusted() || page.login().trustDevice"
          [disabled]="page.alwaysTrusted() || page.processing() || page.unreachable()"
          (change)="page.edit({ trustDevice: trust.checked })"
        />
        {{ 'login.trustDevice' | translate }}
      </label>
      <login-submit label="login.performLogin.mfa" [ready]="typed" />

      @for (method of page.mfaMethods(); track method.template.id) {
        <div class="card stack method">
          <span>
            {{ describe(method) | translate }}
            <strong>{{ method.template.info }}</strong>
          </span>
          @if (method.sentAt) {
            <small class="muted caption">
              {{ 'login.mfa.SendCode.sentAt' | translate: method.sentAt }}
              {{ 'login.mfa.SendCode.by' | translate: method.sentIp }}
              @if (method.sentUserAgent) {
                {{ 'login.mfa.SendCode.via' | translate: method.sentUserAgent }}
              }
            </small>
          }
          @if (method.problem) {
            <p class="error" role="alert">
              <i class="icon icon-error" aria-hidden="true"></i>{{ method.problem | translate }}
            </p>
          }
          @if (method.template.type === 'SendCode') {
            <button class="link" type="button" (click)="page.triggerSend(method); code().focus()">
              {{ (method.sentAt ? 'login.mfa.SendCode.resend' : 'login.mfa.SendCode.send') | translate }}
            </button>
          }
        </div>
      }
      <button class="link" type="button" (click)="page.selectedTab.set('Login')">
        {{ 'login.mfa.back' | translate }}
      </button>
    </form>
  `,
  styles: '.stack.method { --gap: var(--space-1); padding: var(--space-3); }',
})
export class LoginSecondFactorComponent {
  protected readonly page = inject(LoginPage);
  protected readonly typed = () => !!this.page.login().mfaCode;
  protected readonly errors = computed(() => this.page.errorsAt('mfaCode'));
  protected readonly code = viewChild.required(CodeInputComponent);

  protected describe({ template }: MfaMethodEntry): string {
    return `login.mfa.method.${template.displayType ?? template.type}`;
  }

  protected async submit(event: Event): Promise<void> {
    event.preventDefault();
    await this.page.onExecuteLogin();
    if (!this.page.processing()) this.code().focus();
  }
}
