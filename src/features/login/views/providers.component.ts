import { Component, computed, inject } from '@angular/core';
import { TranslatePipe } from '#ui/widgets/translate';
import { LoginPage } from '../login-page';

/** The other ways in that the server offers: providers outside, and the user's own smartphone. */
@Component({
  selector: 'login-providers',
  imports: [TranslatePipe],
  host: { class: 'stack' },
  template: `
    @if (any()) {
      <div class="divider">{{ 'generic.or' | translate }}</div>
      @for (provider of page.thirdPartyLoginProviders(); track provider.displayName) {
        <button
          class="btn btn-l"
          type="button"
          [disabled]="page.processing()"
          (click)="page.loginWithThirdParty(provider)"
        >
          @if (provider.iconUrl) {
            <img class="provider" [src]="provider.iconUrl" alt="" />
          } @else {
            <i class="icon icon-company" aria-hidden="true"></i>
          }
          {{ 'login.withProvider' | translate: provider.displayName }}
        </button>
      }
      @if (page.loginWithSmartphoneSupported()) {
        <button
          class="btn btn-l"
          type="button"
          [disabled]="page.processing()"
          (click)="page.loginWithExternalDevice()"
        >
          <i class="icon icon-qr" aria-hidden="true"></i>{{ 'login.withSmartphone' | translate }}
        </button>
      }
    }
  `,
  styles: '.provider { height: var(--icon); }',
})
export class LoginProvidersComponent {
  protected readonly page = inject(LoginPage);
  protected readonly any = computed(
    () => this.page.thirdPartyLoginProviders().length > 0 || this.page.loginWithSmartphoneSupported(),
  );
}
