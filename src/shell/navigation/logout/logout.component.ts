import { Component, computed, inject } from '@angular/core';
import { ApiClientService } from '#api/contract/api-client';
import type { ClearLocalStorageMode } from '#api/contract/login';
import { DesktopShellFlags, MobileNativeHelper } from '#foundation/platform/shell';
import { LogoutService } from '#host/contract/logout';
import { type AppHooks, AppRef } from '#ui/frame/contract/layout';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { TranslatePipe } from '#ui/widgets/translate';

interface Choice {
  /** Before "info" and the label of the button. */
  readonly textKey: string;
  readonly infoKey: string;
  readonly removeDevice?: boolean;
  readonly clear: ClearLocalStorageMode;
}

const ofTrustedDevice: readonly Choice[] = [
  {
    textKey: 'logoutConfirmation.trustDevice.continue',
    infoKey: 'logoutConfirmation.trustDevice.continue.info',
    clear: 'UnencryptedCache',
  },
  {
    textKey: 'logoutConfirmation.trustDevice.remove',
    infoKey: 'logoutConfirmation.trustDevice.remove.info',
    removeDevice: true,
    clear: 'All',
  },
];

const ofOtherDevice: readonly Choice[] = [
  {
    textKey: 'logoutConfirmation.untrustedDevice.keepLocalStorage.button',
    infoKey: 'logoutConfirmation.untrustedDevice.keepLocalStorage.info',
    clear: 'UnencryptedCache',
  },
  {
    textKey: 'logoutConfirmation.untrustedDevice.clearLocalStorage.button',
    infoKey: 'logoutConfirmation.untrustedDevice.clearLocalStorage.info',
    clear: 'All',
  },
];

/** Phones get lost, so a logout leaves nothing on them. */
const ofPhone: readonly Choice[] = [{ ...ofOtherDevice[1]!, removeDevice: true }];

/** Lets the user decide what a logout leaves on this device. */
@Component({
  selector: 'logout-popup',
  imports: [TranslatePipe],
  template: `
    @if (trusted()) {
      <p class="muted">{{ 'logoutConfirmation.trustDevice.info' | translate }}</p>
    }
    <div>
      @for (choice of choices(); track choice.textKey; let first = $first) {
        <div class="setting">
          <p [id]="choice.infoKey">{{ choice.infoKey | translate }}</p>
          <button
            type="button"
            [class]="first ? 'btn btn-solid' : 'btn'"
            [attr.aria-describedby]="choice.infoKey"
            (click)="logOut(choice)"
          >
            {{ choice.textKey | translate }}
          </button>
        </div>
      }
    </div>
    <p class="caption muted">{{ 'logoutConfirmation.privacy-hint' | translate }}</p>
    <div class="dialog-actions">
      @if (canQuit) {
        <button class="btn btn-quiet" type="button" (click)="quit()">
          {{ 'logoutConfirmation.confirm.AppClose.noLogout' | translate }}
        </button>
      }
      <button class="btn btn-quiet" type="button" (click)="app.close()">{{ 'generic.cancel' | translate }}</button>
    </div>
  `,
  styles: `
    :host {
      display: grid;
      align-content: start;
      gap: var(--space-2);
      padding: 0 var(--space-4) var(--space-4);
    }
    .setting { display: flex; flex-wrap: wrap; }
    .setting > p { flex: 1 1 11rem; }
    .setting > .btn { margin-inline-start: auto; }
  `,
})
export class LogoutComponent implements AppHooks {
  protected readonly app = inject(AppRef);
  private readonly guard = inject(LogoutService);
  private readonly connection = dataEventToSignal(inject(ApiClientService).onConnectionStatus);

  protected readonly trusted = computed(() => {
    const { mfaAuthMethods, mfaTrustDevice } = this.connection() ?? {};
    return !MobileNativeHelper.mobileNative && !!mfaAuthMethods?.length && !!mfaTrustDevice;
  });
  protected readonly choices = computed(() => {
    if (MobileNativeHelper.mobileNative) return ofPhone;
    return this.trusted() ? ofTrustedDevice : ofOtherDevice;
  });
  /** Nobody quits a browser from within. */
  protected readonly canQuit = DesktopShellFlags.desktopHost;

  constructor() {
    this.app.setTitle('login.logout');
    this.app.setLayoutingPreferences({ sizes: [{ width: 460 }], preferPopupPlacement: ['Centered'] });
  }

  /** Whoever has logged in again is not to be asked once more. */
  afterAppInitialized(restoring: boolean): void {
    if (restoring) this.app.close();
  }

  protected logOut({ removeDevice = false, clear }: Choice): void {
    this.app.close();
    void this.guard.logout(true, removeDevice, clear);
  }

  protected quit(): void {
    this.app.close();
    void this.guard.quit(true);
  }
}
