import { Component, computed, inject, linkedSignal, signal } from '@angular/core';
import { UserClientService } from '#api/clients/entities';
import { ApiClientService } from '#api/contract/api-client';
import { GenerateUserAppKeyPasswordRequest, type UserAppKeyDetails } from '#api/messages/user-security';
import { getLogger } from '#foundation/contract/logging';
import { FormStateDirective } from '#ui/forms/fields/form-state.directive';
import { ClipboardButtonComponent } from '#ui/forms/shared/clipboard-button.component';
import { TranslatePipe } from '#ui/widgets/translate';

const log = getLogger('AppKeyPassword');

/** Has a password made for a key. It is shown here and nowhere else, and gone with this view. */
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
    <button class="btn" type="button" [attr.aria-busy]="running()" [disabled]="running()" (click)="generate()">
      <i class="icon icon-key" aria-hidden="true"></i>
      {{ (key()?.active ? 'app.userAppKey.generatePassword' : 'generic.activate') | translate }}
    </button>
  `,
  styles:
    ':host { display: grid; gap: var(--space-3); justify-items: start; } code { overflow-wrap: anywhere; }',
})
export class AppKeyPasswordComponent {
  private readonly users = new UserClientService(inject(ApiClientService));
  private readonly form = inject(FormStateDirective).state;

  protected readonly key = computed(
    () => (this.form().objects()[0] as UserAppKeyDetails | undefined)?.userAppKey,
  );
  private readonly keyId = computed(() => this.key()?.id ?? 0);
  protected readonly running = signal(false);
  protected readonly password = linkedSignal<number, string | undefined>({
    source: this.keyId,
    computation: () => undefined,
  });

  protected async generate(): Promise<void> {
    const id = this.keyId();
    if (this.running()) return;
    if (id <= 0) return log.w("Can't generate password without id")();
    this.running.set(true);
    try {
      const password = await this.users.generateUserAppKeyPassword(
        GenerateUserAppKeyPasswordRequest.of({ id }),
      );
      if (id === this.keyId()) this.password.set(password || undefined);
    } catch (error) {
      log.reason('Generate password', error)();
      if (id === this.keyId()) this.password.set(undefined);
    } finally {
      this.running.set(false);
    }
  }
}
