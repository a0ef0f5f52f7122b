import { Component, computed, inject } from '@angular/core';
import { LoginService } from '#api/contract/login';
import { AppRef } from '#ui/frame/contract/layout';
import { isOurs } from '#ui/frame/shared/web-page';
import { SanitizePipe } from '#ui/widgets/sanitize';
import { TranslatePipe } from '#ui/widgets/translate';
import type { IframePopupSettings } from './iframe-popup';

/** A page in a frame that fills the window, and the way back. */
@Component({
  selector: 'iframe-popup',
  imports: [SanitizePipe, TranslatePipe],
  template: `
    @if (isOurs()) {
      <iframe [src]="app.appSettings().iframeUrl | sanitize: 'resourceUrl'" [title]="'app.errorReport' | translate"></iframe>
    }
    <button class="btn btn-icon" type="button" [attr.aria-label]="'generic.close' | translate" (click)="app.close()">
      <i class="icon icon-close" aria-hidden="true"></i>
    </button>
  `,
  styles: `
    :host { display: block; position: relative; height: 100%; }
    iframe { width: 100%; height: 100%; border: 0; }
    button { position: absolute; inset: var(--space-2) var(--space-2) auto auto; }
  `,
})
export class IframePopupComponent {
  protected readonly app = inject<AppRef<IframePopupSettings>>(AppRef);

  private readonly login = inject(LoginService);
  /** The address may come back with a stored layout, which is no reason to show any page that somebody put there. */
  protected readonly isOurs = computed(() => isOurs(this.app.appSettings().iframeUrl, this.login.baseUrl));

  constructor() {
    const largest = Number.MAX_SAFE_INTEGER;
    this.app.setLayoutingPreferences({
      sizes: [{ width: largest, height: largest }],
      forcePopupFullscreen: true,
    });
  }
}
