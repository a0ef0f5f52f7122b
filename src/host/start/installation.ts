/**
 * What this installation is and how it was started, settled once before anything else runs: the application's name and
 * folders must stand before anybody asks for them.
 */
import { join } from 'node:path';
import { app } from 'electron';
import edition from '#assets/branding/edition.json';
import { getClientUuid } from './client-uuid';
import { getCommandLineFlagValue, loadArgs } from './command-line';
import { detectPackedDistPath } from './paths';

export const dev = !app.isPackaged;

/** Those of this very start, without the program's own path. */
export const startArguments: readonly string[] = process.argv.slice(app.isPackaged ? 1 : 2);

export const packedDistPath = detectPackedDistPath(app.getAppPath());
if (!packedDistPath) throw new Error(`There is no user interface beside ${app.getAppPath()}`);
export const iconPath = join(packedDistPath, 'assets', 'branding', 'icon.png');

/** Guests get an application of their own beside the usual one; only this very start tells whether it is theirs. */
export const guest = getCommandLineFlagValue(startArguments, '--guest', false);
const brandedAppNameForPath = guest ? `${edition.name} Guest` : edition.name;
if (!dev) app.name = edition.name;
if (guest) app.setPath('userData', `${app.getPath('userData')} Guest`);
if (!dev) app.name = brandedAppNameForPath;
export const brandedAppNameForDisplay = dev ? `${brandedAppNameForPath} (DEV)` : brandedAppNameForPath;

/** Switches of the browser engine that help on odd machines, and so are kept for the next start. */
const keptSwitches = ['disable-gpu', 'force-device-scale-factor', 'proxy-server', 'proxy-pac-url'];

const { args, loadedSwitches = [] } = loadArgs(
  startArguments,
  join(app.getPath('userData'), 'cmdline.json'),
  keptSwitches
    .filter((name) => app.commandLine.hasSwitch(name))
    .map((name) => ({ name, value: app.commandLine.getSwitchValue(name) })),
);
for (const { name, value } of loadedSwitches) {
  if (keptSwitches.includes(name)) app.commandLine.appendSwitch(name, value);
}

export function commandLineFlag<Default extends boolean | undefined>(
  names: string | readonly string[],
  defaultValue: Default,
): boolean | Default {
  return getCommandLineFlagValue(args, names, defaultValue);
}

/** What follows "--NAME=" on the command line. */
export function commandLineValue(name: string): string | undefined {
  return args.findLast((arg) => arg.startsWith(`--${name}=`))?.slice(name.length + 3);
}

export const flags = {
  preventAppSuspension: commandLineFlag('--preventAppSuspension', true),
  showWindowTitlebar: commandLineFlag('--showWindowTitlebar', false),
  openCallDevTools: commandLineFlag('--openCallDevTools', false),
  openLoginDevTools: commandLineFlag('--openLoginDevTools', false),
  debugIpc: commandLineFlag('--debugIpc', false),
  debugIpcVerbose: commandLineFlag('--debugIpcVerbose', false),
  // For this start alone, as nobody wants to lose the same thing every day.
  deleteAddressbookCache: getCommandLineFlagValue(startArguments, '--deleteAddressbookCache', false),
  resetAddressbooks: getCommandLineFlagValue(startArguments, '--resetAddressbooks', false),
  jabraHeadsetDriver: commandLineFlag('--jabraHeadsetDriver', true),
  jabraDriverThread: commandLineFlag('--jabraDriverThread', true),
  polyHeadsetDriver: commandLineFlag('--polyHeadsetDriver', true),
  yealinkHeadsetDriver: commandLineFlag('--yealinkHeadsetDriver', true),
  yealinkDriverThread: commandLineFlag('--yealinkDriverThread', true),
  snomHeadsetDriver: commandLineFlag('--snomHeadsetDriver', true),
  gigaSetHeadsetDriver: commandLineFlag('--gigaSetHeadsetDriver', true),
  notificationWindowDiagnosticsEnabled: commandLineFlag('--notificationWindowDiagnostics', false),
};

/** By this Windows knows whose notifications and task bar buttons belong together. */
export const appUserModelId = `com.${edition.id}.desktop.app`;

useLocalFolders();

export const clientUuid = getClientUuid(join(app.getPath('userData'), 'uuid.json'));

/** Some companies keep roaming profiles small. */
function useLocalFolders(): void {
  const local = process.env.LOCALAPPDATA;
  if (process.platform !== 'win32' || !local) return;
  if (commandLineFlag('--localAppData', false)) {
    app.setPath('appData', local);
    app.setPath('logs', join(local, app.name, 'logs'));
  }
  if (commandLineFlag('--userDataLocalAppData', false)) app.setPath('userData', join(local, app.name));
}
