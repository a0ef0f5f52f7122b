/*
 * Builds the logout guard from the login, the API client and the window's means of talking to
 * others, and gives it a dialog with which to ask the user.
 */
import { inject } from '@angular/core';
import { ApiClientService } from '../../../api/contract/api-client';
import { LoginService } from '../../../api/contract/login';
import { IpcWrapper } from '../../../foundation/contract/ipc';
import { TranslateService } from '../../../foundation/contract/texts';
import { WindowManagementService } from '../../../host/contract/windows';
import { LogoutServiceImpl } from '../../login/logout/logout-guard';
import { DialogService } from '../../widgets/dialog';

/** The guard of the window that decides for all. */
export function createLogoutService(): LogoutServiceImpl {
  // Fetched up front because ask runs later, outside of the injection context.
  const texts = inject(TranslateService);
  const dialogs = inject(DialogService);
  const ipc = inject(IpcWrapper, { optional: true }) ?? undefined;
  // Without IPC there is no window id, and the guard is called "Browser".
  const guard = new LogoutServiceImpl(`${ipc?.myWindowId ?? 'Browser'}`, {
    login: inject(LoginService),
    api: inject(ApiClientService),
    texts,
    ipc,
    windows: inject(WindowManagementService, { optional: true }) ?? undefined,
    // The reason is part of two translation keys, so a new reason needs both a title and a confirm
    // text.
    ask: (reason, messages) =>
      dialogs.ask({
        title: texts.getTranslation(`logoutConfirmation.notification.${reason}`),
        text: messages.join(' '),
        confirm: texts.getTranslation(`logoutConfirmation.confirm.${reason}`),
        cancel: texts.getTranslation('logoutConfirmation.deny'),
        tone: 'danger',
      }),
  });
  return guard;
}
