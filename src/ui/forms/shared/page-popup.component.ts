import { Component, inject } from '@angular/core';
import { DomSanitizer } from '@angular/platform-browser';
import { AppRef } from '../../shell/contract/layout';
import { TranslatePipe } from '../../widgets/translate';
import type { PagePopupSettings } from './page-popup';

/** A page in a frame that fills the window, and the way back. */
@Component({
  selector: 'iframe-popup',
  imports: [TranslatePipe],
  template: `
    <iframe [src]="address" [title]="'app.errorReport' | translate"></iframe>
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
export class PagePopupComponent {
  protected readonly app = inject<AppRef<PagePopupSettings>>(AppRef);
  protected readonly address = this.trusted(this.app.appSettings().iframeUrl);

  constructor() {
    const largest = Number.MAX_SAFE_INTEGER;
    this.app.setLayoutingPreferences({
      sizes: [{ width: largest, height: largest }],
      forcePopupFullscreen: true,
    });
  }

  /** Saved layouts could name any address; only pages are shown, never programs. */
  private trusted(url: string) {
    const { href, protocol } = new URL(url, document.baseURI);
    if (!/^https?:$/.test(protocol)) throw new Error('Only pages can be shown in a popup');
    return inject(DomSanitizer).bypassSecurityTrustResourceUrl(href);
  }
}
