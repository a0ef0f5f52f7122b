import type { NotificationService } from '../contract/notifications';

/** The desktop application for one kind of computer. */
export type InstallerPlatform = 'windows' | 'mac' | 'macarm' | 'linux';

const files: Readonly<Record<InstallerPlatform, { readonly type: string; readonly index: string }>> = {
  windows: { type: 'exe', index: 'latest.yml' },
  mac: { type: 'dmg', index: 'latest-mac.yml' },
  macarm: { type: 'dmg', index: 'latest-mac.yml' },
  linux: { type: 'AppImage', index: 'latest-linux.yml' },
};

/** The newest installer, as the server names it in the list from which the application updates itself. */
export async function findInstaller(server: string, platform: InstallerPlatform): Promise<string> {
  const { index, type } = files[platform];
  const folder = new URL(`/frontend/application/${platform}/`, server);
  const answer = await fetch(new URL(index, folder));
  const name = answer.ok && (await answer.text()).match(new RegExp(`url: *(\\S+\\.${type})\\s`))?.[1];
  if (!name) throw new Error(`The server offers no installer for ${platform}`);
  return new URL(name, folder).href;
}

/** Says so when there is none. */
export async function downloadInstaller(
  server: string | undefined,
  platform: InstallerPlatform,
  notifications: NotificationService,
  open: (url: string) => unknown = (url) => location.assign(url),
): Promise<void> {
  try {
    open(await findInstaller(server ?? '', platform));
  } catch (error) {
    notifications.publishError(error, { key: 'install.failed' });
  }
}
