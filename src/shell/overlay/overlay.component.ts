import { Component, computed, inject, input } from '@angular/core';
import { LoginService } from '#api/contract/login';
import { LoginComponent } from '#features/login/login.component';
import { LoginUnknownServerComponent } from '#features/login/views/unknown-server.component';
import { WindowHelper } from '#foundation/contract/windows';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { TranslatePipe } from '#ui/widgets/translate';
import { WindowButtonsComponent } from '../areas/window-buttons';
import { loginNotifications } from './login-notifications';
import type { PravenorWindowOverlayType } from './overlay-type';

interface Notice {
  readonly icon: string;
  /** Of the title; the text stands under the same key with ".text" behind it. */
  readonly key: string;
}

export type OverlayType = PravenorWindowOverlayType | 'LoadingFailed';

const notices: { readonly [overlay in OverlayType]?: Notice } = {
  ConnectionLost: { icon: 'offline', key: 'window.connectionLost' },
  LoginPending: { icon: 'lock', key: 'window.loginPending' },
  LogoutPending: { icon: 'lock', key: 'window.logoutPending' },
  LoginSuccessful: { icon: 'success', key: 'window.loginSuccessful' },
  LoadingFailed: { icon: 'warning', key: 'window.loadingFailed' },
  NoEmbeddedRights: { icon: 'lock', key: 'window.noEmbeddedRights' },
};

/** Until the application was there, the page itself has shown that it loads. */
let isFirst = true;

/** Covers the window while nobody can work in it. */
@Component({
  selector: 'shell-overlay',
  imports: [LoginComponent, LoginUnknownServerComponent, TranslatePipe, WindowButtonsComponent],
  template: `
    @if (hasOwnBar) {
      <div class="window-bar line windowDrag">
        @defer (on immediate) { <window-buttons class="push" /> }
      </div>
    }
    @if (unknownServer(); as url) {
      <login-unknown-server [url]="url" />
    } @else if (overlay() === 'LoginRequired') {
      <app-login [notifications]="notifications()" />
    } @else if (overlay() === 'Loading') {
      <span class="spinner loading-circle" [style.--waited]="waited"></span>
    } @else if (notice(); as notice) {
      <div class="empty" role="status">
        <i [class]="'icon icon-' + notice.icon" aria-hidden="true"></i>
        <h1 class="title">{{ notice.key | translate }}</h1>
        <p class="muted">{{ notice.text | translate }}</p>
        @if (overlay() === 'LoadingFailed') {
          <button class="btn btn-solid" type="button" (click)="reload()">{{ 'window.reload' | translate }}</button>
        }
      </div>
    }
  `,
  styles: `
    :host {
      position: fixed;
      inset: 0;
      z-index: 10000;
      display: grid;
      overflow: auto;
      background: var(--surface-window);
    }
    :host:has(.window-bar) { --window-bar: var(--control); }
    :host > * { grid-area: 1 / 1; }
    /* Beside the scroll bar of a low window. */
    .window-bar {
      position: sticky;
      top: 0;
      z-index: 1;
      align-self: start;
      min-height: var(--window-bar);
    }
    .empty { margin: auto; }
  `,
})
export class OverlayComponent {
  readonly overlay = input.required<OverlayType>();
  protected readonly unknownServer = dataEventToSignal(inject(LoginService).unknownServer);
  protected readonly notifications = loginNotifications();
  protected readonly hasOwnBar = WindowHelper.titlebarHidden && WindowHelper.desktopHost;
  protected readonly waited = isFirst ? `${performance.now()}ms` : undefined;
  protected readonly notice = computed(() => {
    const notice = notices[this.overlay()];
    return notice && { ...notice, text: `${notice.key}.text` };
  });

  constructor() {
    isFirst = false;
  }

  protected reload(): void {
    location.reload();
  }
}
