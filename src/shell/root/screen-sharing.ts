import type { Clock } from '#foundation/clock';
import type { Remover } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import type { OsIntegrationService } from '#host/contract/os-integration';
import type { NotificationService } from '#ui/frame/contract/notifications';
import type { StoredSetting, StoredSettingInfo } from '#ui/frame/contract/settings-store';

export const screenSharingCheck: StoredSettingInfo<boolean> = {
  key: 'check-screen-share-permission',
  storeLocation: 'Local',
  defaultValue: true,
};

/** The start of the application has better things to do. */
const patienceMsecs = 5000;

const log = getLogger('ScreenSharing');

/**
 * Some systems give the right to share the screen only to a program that is started anew: the user should not learn of
 * it in the middle of a call.
 */
export function checkScreenSharing(
  host: Pick<OsIntegrationService, 'requestMediaAccessScreen'>,
  notifications: Pick<NotificationService, 'publishWarn'>,
  wanted: StoredSetting<boolean>,
  clock: Clock,
  help?: () => void,
): Remover {
  let cancel = () => {};
  const ignore = () => {
    wanted.set(false).catch((error) => log.reason('Remember the answer', error)());
  };
  const check = async () => {
    const access = await host.requestMediaAccessScreen().catch(() => 'Denied');
    log.i(`Access to the screen: ${access}`)();
    if (access !== 'Denied') return;
    notifications.publishWarn(
      [{ key: 'mediaAccess.screen.fail' }, { key: 'mediaAccess.screen.fail.description' }],
      [
        ...(help ? [{ messageKey: 'generic.help', run: help }] : []),
        { messageKey: 'generic.ignore', run: ignore },
      ],
    );
  };
  wanted.once((isWanted) => {
    if (isWanted) cancel = clock.after(patienceMsecs, () => void check());
  });
  return () => {
    cancel();
    wanted.destroy();
  };
}
