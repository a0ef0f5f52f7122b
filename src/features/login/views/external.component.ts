import { Component, computed, inject } from '@angular/core';
import { QrCodeComponent } from '#ui/widgets/qr-code';
import { TranslatePipe } from '#ui/widgets/translate';
import { LoginPage } from '../login-page';

/** Waits while the user logs in elsewhere: on a provider's page, or with another device that scans a code. */
@Component({
  selector: 'login-external',
  imports: [QrCodeComponent, TranslatePipe],
  host: { class: 'stack' },
  template: `
    <h1 class="heading">{{ texts().titleKey | translate }}</h1>
    <p class="muted">{{ texts().textKey | translate }}</p>
    @if (page.externalLoginQrCodeData(); as text) {
      @defer (on immediate) { <ui-qr-code [text]="text" [label]="'login.qrcode.tab' | translate" /> }
    } @else {
      <span class="spinner" aria-hidden="true"></span>
    }
    <button class="btn btn-l" type="button" (click)="page.abort()">
      {{ 'login.external.abort' | translate }}
    </button>
  `,
})
export class LoginExternalComponent {
  protected readonly page = inject(LoginPage);
  protected readonly texts = computed(() =>
    this.page.selectedTab() === 'ShowLoginQR'
      ? { titleKey: 'login.qrcode.tab', textKey: 'login.qrcode.instruction' }
      : { titleKey: 'login.external.tab', textKey: 'login.external.instruction' },
  );
}
