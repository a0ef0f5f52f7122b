import { inject } from '@angular/core';
import { ApiClientService } from '#api/contract/api-client';
import { EmbeddedInfo, PlatformInfo } from '#foundation/contract/client';
import { getLogger } from '#foundation/contract/logging';
import { BrowserStorageService } from '#foundation/contract/storage';
import { WindowHelper } from '#foundation/contract/windows';
import { MobileNativeHelper } from '#foundation/platform/shell';
import { type ActiveButton, NotificationService } from '#ui/frame/contract/notifications';
import { downloadInstaller, type InstallerPlatform } from '#ui/frame/shared/installer';

const log = getLogger('InstallOffer');

/** Chromium tells this only when it is asked. */
interface UserAgentData {
  getHighEntropyValues(hints: readonly string[]): Promise<{ readonly architecture?: string }>;
}

/** Tells people in a browser how to have the application at hand like any other; `manual` is the company's own advice. */
export async function offerInstallation(manual: unknown): Promise<void> {
  const notifications = inject(NotificationService);
  const server = inject(ApiClientService).baseUrl;
  const wanted = inject(BrowserStorageService).dataEvent('offer-installation', 'Browser', true);
  const isInstalled = matchMedia('(display-mode: standalone)').matches;
  if (
    !WindowHelper.inWindow('Browser') ||
    EmbeddedInfo.embedded ||
    isInstalled ||
    MobileNativeHelper.mobileNative
  )
    return;
  if (!(await wanted.awaitTriggered())) return;

  const publish = (text: string, buttons: readonly ActiveButton[] = [], msg?: string) => {
    const never = { messageKey: 'install.never', run: () => log.reason('No offer', wanted.set(false))() };
    notifications.publishNotification({
      id: 'offer-installation',
      type: 'Info',
      iconCssClass: 'icon-download',
      lines: [{ key: `${text}.title` }, msg ? { msg } : { key: text }],
      buttons: [...buttons, never],
      // On a phone it would cover half of the screen for ever.
      expiresAfterDisplayedMs: PlatformInfo.isMobile() ? 15_000 : undefined,
    });
  };
  if (PlatformInfo.isMobile()) {
    publish(PlatformInfo.isIos() ? 'install.homeScreen.ios' : 'install.homeScreen');
    return;
  }
  if (!server || !(PlatformInfo.isMac() || PlatformInfo.isWindows())) return;
  if (typeof manual === 'string') {
    // It may be written for a web page, whose links become buttons.
    const { body } = new DOMParser().parseFromString(manual, 'text/html');
    const links = [...body.querySelectorAll('a')].filter(({ protocol }) => /^https?:$/.test(protocol));
    const buttons = links.map(({ href, textContent }) => ({
      message: textContent.trim() || href,
      run: () => void open(href, '_blank', 'noopener'),
    }));
    publish('install.desktop', buttons, body.textContent);
    return;
  }
  const download = (platform: InstallerPlatform, messageKey = 'generic.download'): ActiveButton => ({
    messageKey,
    run: () => void downloadInstaller(server, platform, notifications),
  });
  if (PlatformInfo.isWindows()) publish('install.desktop', [download('windows')]);
  else publish('install.desktop', await macDownloads(download));
}

/** Where the browser doesn't tell which processor it runs on, its owner knows. */
async function macDownloads(
  download: (platform: InstallerPlatform, messageKey?: string) => ActiveButton,
): Promise<readonly ActiveButton[]> {
  const { userAgentData } = navigator as { userAgentData?: UserAgentData };
  const known = await userAgentData?.getHighEntropyValues(['architecture']).catch(() => undefined);
  if (known?.architecture === 'arm') return [download('macarm')];
  if (known?.architecture) return [download('mac')];
  return [download('macarm', 'install.mac.arm'), download('mac', 'install.mac.intel')];
}
