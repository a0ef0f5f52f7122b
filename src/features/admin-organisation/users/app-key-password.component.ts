import { Component, computed, inject, signal, type WritableSignal } from '@angular/core';
import { UserClientService } from '#api/clients/entities';
import { ApiClientService } from '#api/contract/api-client';
import { GenerateUserAppKeyPasswordRequest, type UserAppKeyDetails } from '#api/messages/user-security';
import { getLogger } from '#foundation/contract/logging';
import { FormStateDirective } from '#ui/forms/fields/form-state.directive';
import { ClipboardButtonComponent } from '#ui/forms/shared/clipboard-button.component';
import { AppRef } from '#ui/frame/contract/layout';
import { injectRequest } from '#ui/frame/shared/request';
import { TranslatePipe } from '#ui/widgets/translate';

const log = getLogger('AppKeyPassword');

/** By key, for as long as the app is open: nobody can read them a second time. */
const generated = new WeakMap<AppRef, WritableSignal<ReadonlyMap<number, string>>>();

function passwordsOf(app: AppRef) {
  const passwords = generated.get(app) ?? signal(new Map());
  generated.set(app, passwords);
  return passwords;
}

/** Has a password made for a key. It is shown here and nowhere else. */
@Component({
  selector: 'app-key-password',
  imports: [ClipboardButtonComponent, TranslatePipe],
  template: `
    @if (password(); as password) {
      <div class="banner tone-success" role="status">
        <div class="grow">
          {{ 'userAppKey.password.once' | translate }}
          <p class="line"><code class="grow">{{ password }}</code><clipboard-button [text]="password" /></p>
        </div>
      </div>
    }
    @if (form().mode() === 'View') {
      <button class="btn" type="button" [attr.aria-busy]="request.running()" [disabled]="request.running()" (click)="generate()">
        <i class="icon icon-key" aria-hidden="true"></i>
        {{ (key()?.active ? 'app.userAppKey.generatePassword' : 'generic.activate') | translate }}
      </button>
    }
  `,
  styles:
    ':host { display: grid; gap: var(--space-3); justify-items: start; } code { overflow-wrap: anywhere; }',
})
export class AppKeyPasswordComponent {
  private readonly users = new UserClientService(inject(ApiClientService));
  private readonly passwords = passwordsOf(inject(AppRef));
  protected readonly form = inject(FormStateDirective).state;

  protected readonly key = computed(
    () => (this.form().objects()[0] as UserAppKeyDetails | undefined)?.userAppKey,
  );
  private readonly keyId = computed(() => this.key()?.id ?? 0);
  protected readonly request = injectRequest();
  protected readonly password = computed(() => this.passwords().get(this.keyId()));

  protected async generate(): Promise<void> {
    const id = this.keyId();
    if (id <= 0) return log.w("Can't generate password without id")();
    const request = GenerateUserAppKeyPasswordRequest.of({ id });
    const generate = async () => this.keep(id, await this.users.generateUserAppKeyPassword(request));
    await this.request.run(generate, () => this.keep(id, ''));
  }

  private keep(id: number, password: string): void {
    this.passwords.update((passwords) => new Map(passwords).set(id, password));
  }
}
