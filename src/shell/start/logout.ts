import { DestroyRef, Injector, inject } from '@angular/core';
import { ApiClientService } from '#api/contract/api-client';
import { LoginService } from '#api/contract/login';
import { CallControlService } from '#features/calls/contract/calls';
import { LogoutServiceImpl } from '#features/login/logout/logout-guard';
import { publishLogoutWarning } from '#features/notifications/shared/questions';
import { IpcWrapper } from '#foundation/contract/ipc';
import { TranslateService } from '#foundation/contract/texts';
import { MobileNativeHelper } from '#foundation/platform/shell';
import { AutoUpdateService } from '#host/contract/auto-update';
import { WindowManagementService } from '#host/contract/windows';
import { NotificationService } from '#ui/frame/contract/notifications';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { DialogService } from '#ui/widgets/dialog';
import { OtherTabs } from './other-tabs';
import { guardPage } from './page-end';
import { Session } from './session';

/** The guard of the window that decides for all. */
export function createLogoutService(): LogoutServiceImpl {
  const texts = inject(TranslateService);
  const dialogs = inject(DialogService);
  const notifications = inject(NotificationService);
  const ipc = inject(IpcWrapper, { optional: true }) ?? undefined;
  const injector = inject(Injector);
  const updates = inject(AutoUpdateService, { optional: true });
  const updateStatus = updates && dataEventToSignal(updates.autoUpdateStatus);
  const api = inject(ApiClientService);
  const session = inject(Session);
  const calls = () => injector.get(CallControlService);
  // In another window the calls become known only after a while.
  if (ipc) calls();
  const hangUp = () => calls().hangupAll('The login ends');
  const tabs = ipc
    ? undefined
    : new OtherTabs(api.baseUrl, { losses: () => service.preventingMessages(), hangUp: () => void hangUp() });
  inject(DestroyRef).onDestroy(() => tabs?.destroy());
  const service: LogoutServiceImpl = new LogoutServiceImpl(`${ipc?.myWindowId ?? 'Browser'}`, {
    login: inject(LoginService),
    api,
    texts,
    ipc,
    windows: inject(WindowManagementService, { optional: true }) ?? undefined,
    end: (tell) => session.end(() => Promise.all([hangUp(), tabs?.hangUp()]), tell),
    lossesElsewhere: async () => (await tabs?.losses()) ?? [],
    // Also one that waits on hold.
    hasOpenCall: () => {
      const { currentWebRtcCall, heldWebRtcCall } = calls();
      return !!(currentWebRtcCall.value || heldWebRtcCall.value);
    },
    downloadsUpdate: () => updateStatus?.() === 'Downloading',
    // The Api window is hidden; whichever window the user looks at asks in its place.
    ask: (reason, messages, obsolete) =>
      ipc
        ? publishLogoutWarning(notifications, reason, messages, obsolete)
        : dialogs.ask({
            title: texts.getTranslation(`logoutConfirmation.notification.${reason}`),
            text: messages.join(' '),
            confirm: texts.getTranslation(`logoutConfirmation.confirm.${reason}`),
            cancel: texts.getTranslation('logoutConfirmation.deny'),
            tone: 'danger',
          }),
  });
  // The desktop application asks before it quits, and a phone's page is never left.
  if (!ipc && !MobileNativeHelper.mobileNative)
    inject(DestroyRef).onDestroy(guardPage(() => service.preventingMessages().length > 0));
  return service;
}
