import { mkdir, readFile, rm, writeFile } from 'node:fs/promises';
import { homedir } from 'node:os';
import { dirname, join } from 'node:path';
import { app } from 'electron';
import { EventDispatcher, SettableDataEventDispatcher } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';

/** The system's list of programs that start with the user's session. */
export interface LoginItem {
  isEnabled(): Promise<boolean>;
  enable(): Promise<void>;
  disable(): Promise<void>;
}

const log = getLogger('Autostart');

/** The systems refuse without a word, each for its own reason. */
const refusals: Partial<Record<NodeJS.Platform, string>> = {
  darwin: 'warn.os.autostart.missingAutomationRights',
  win32: 'warn.os.autostart.registryEditDisabled',
};

export class Autostart {
  readonly autostart = new SettableDataEventDispatcher<boolean>((wanted) => this.onNewAutostartValue(wanted));
  /** The key of a text, or the system's own words. */
  readonly autostartFailure = new EventDispatcher<string>();

  constructor(
    /** Missing while the application runs from its sources. */
    private readonly item: LoginItem | undefined,
    private readonly platform = process.platform,
  ) {}

  /** Whoever installs the application wants to miss no call; from then on, the system's own list counts. */
  async start(firstRun: Promise<boolean>): Promise<void> {
    if (await firstRun) await this.autostart.set(true);
    else await this.refresh();
  }

  async refresh(): Promise<void> {
    await this.run(async (item) => this.autostart.triggerIfChanged(await item.isEnabled()));
  }

  /** Answers what is in force, also after a failure. */
  private async onNewAutostartValue(wanted: boolean): Promise<boolean> {
    let enabled = !!this.autostart.value;
    await this.run(async (item) => {
      enabled = await item.isEnabled();
      if (enabled === wanted) return;
      await (wanted ? item.enable() : item.disable());
      enabled = await item.isEnabled();
      if (enabled !== wanted) throw new Error(refusals[this.platform] ?? 'The system refused');
      log.i(`${wanted ? 'Enabled' : 'Disabled'} autostart`)();
    });
    return enabled;
  }

  private async run(action: (item: LoginItem) => Promise<void>): Promise<void> {
    try {
      if (this.item) await action(this.item);
    } catch (error) {
      log.reason('Autostart', error, { logErrorAsWarn: true })();
      this.autostartFailure.trigger(error instanceof Error ? error.message : String(error));
    }
  }
}

/** An application image is unpacked elsewhere at each start, so its own file is what starts again. */
const program = process.env.APPIMAGE ?? process.execPath;

/** How the settings of Linux desktops keep an entry without starting it. */
const switchedOff = /^(Hidden=true|X-GNOME-Autostart-enabled=false)\s*$/m;

const desktopFile = (name: string) =>
  join(process.env.XDG_CONFIG_HOME ?? join(homedir(), '.config'), 'autostart', `${name}.desktop`);

/** Linux desktops read a folder; the other systems have a list of their own. */
export function loginItem(name: string): LoginItem {
  if (process.platform !== 'linux') {
    const set = async (openAtLogin: boolean) => app.setLoginItemSettings({ openAtLogin, path: program });
    return {
      isEnabled: async () => {
        const { openAtLogin, executableWillLaunchAtLogin } = app.getLoginItemSettings({ path: program });
        // Windows keeps the entry of a program that the user has switched off in the task manager.
        return process.platform === 'win32' ? executableWillLaunchAtLogin : openAtLogin;
      },
      enable: () => set(true),
      disable: () => set(false),
    };
  }
  const path = desktopFile(name);
  const quoted = `"${program.replace(/["\\$`]/g, '\\$&')}"`;
  return {
    isEnabled: () =>
      readFile(path, 'utf8').then(
        (entry) => !switchedOff.test(entry),
        () => false,
      ),
    enable: async () => {
      await mkdir(dirname(path), { recursive: true });
      await writeFile(
        path,
        `[Desktop Entry]\nType=Application\nName=${name}\nExec=${quoted}\nTerminal=false\n`,
      );
    },
    disable: () => rm(path, { force: true }),
  };
}
