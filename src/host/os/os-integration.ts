import { join } from 'node:path';
import { app, globalShortcut, nativeTheme, powerMonitor, screen, session } from 'electron';
import edition from '#assets/branding/edition.json';
import { systemClock } from '#foundation/clock';
import {
  DataEventDispatcher,
  EventDispatcher,
  SettableDataEventDispatcher,
} from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import { createIpcServer } from '#foundation/contract/messaging';
import type { Target } from '#foundation/contract/windows';
import type { Messenger } from '#foundation/messaging/messenger';
import type { ApiImpl } from '../api-state';
import type { ExternalAppConfig } from '../contract/external-app-config';
import type { HostSettings } from '../contract/host-settings';
import {
  type DarkMode,
  type OsIntegrationService,
  osIntegrationDescription,
} from '../contract/os-integration';
import { isLibraryInstalled } from '../headsets/sdk-drivers';
import { brandedAppNameForDisplay, dev, guest } from '../start/installation';
import type { TranslationImpl } from '../texts';
import type { WindowManagmentImpl } from '../windows/window-manager';
import {
  loadAppConfigJsonFromFile,
  loadAppConfigJsonFromRegistry,
  mergeExternalAppConfig,
} from './app-config';
import { Autostart, loginItem } from './autostart';
import { CallCommands } from './call-commands';
import { checkJabraUdev, enableJabraUdev } from './device-rules';
import { Downloads } from './downloads';
import { GlobalShortcuts } from './global-shortcuts';
import { LinkHandlers } from './link-handlers';
import { MediaAccesses } from './media-access';
import { availableModes, onNewOsNotificationMode } from './notification-mode';
import { notificationStateQuery } from './notification-state';
import { openRegistry } from './registry';
import { resetAndRestart } from './reset';
import { SystemState } from './system-state';

const log = getLogger('OsIntegration');

export interface OsIntegrationParts {
  readonly api: ApiImpl;
  readonly windows: WindowManagmentImpl;
  readonly texts: TranslationImpl;
  readonly firstRun: Promise<boolean>;
  /** Whatever runs beside the windows lets go of its files. */
  readonly endServices: () => Promise<void>;
}

/** What the desktop application does with the operating system. */
export class OsIntegrationImpl {
  readonly externalAppConfigParsed = new DataEventDispatcher<ExternalAppConfig>();

  /** Kept until somebody has logged in, as no window shows it before. */
  private readonly errorNotification = new EventDispatcher<string>({ bufferEvents: true });
  private readonly media = new MediaAccesses();
  private readonly downloads = new Downloads();
  private readonly autostart = new Autostart(dev ? undefined : loginItem(app.name));
  private readonly links = new LinkHandlers({
    customScheme: edition.id,
    appName: app.name,
    displayName: brandedAppNameForDisplay,
    installed: !dev,
  });
  private readonly shortcuts: GlobalShortcuts;
  private readonly commands: CallCommands;
  private readonly state = new SystemState({
    idleSeconds: () => powerMonitor.getSystemIdleTime(),
    notificationState: notificationStateQuery(),
    clock: systemClock,
  });
  private readonly osDefaultDarkMode = new DataEventDispatcher(nativeTheme.shouldUseDarkColors);
  private readonly modes = new DataEventDispatcher(availableModes(screen.getAllDisplays().length));
  private settings: HostSettings = {};

  constructor(private readonly parts: OsIntegrationParts) {
    const { api, texts } = parts;
    this.shortcuts = new GlobalShortcuts(globalShortcut, () => api.ready, systemClock);
    this.commands = new CallCommands(app.getPath('userData'), (command) =>
      this.errorNotification.trigger(texts.getText('osIntegration.failedToExecuteFile') + command),
    );
    session.defaultSession.on('will-download', (_event, item) => this.downloads.onNewDownloadItem(item));
    nativeTheme.on('updated', () => {
      const { shouldUseDarkColors } = nativeTheme;
      this.osDefaultDarkMode.triggerIfChanged(shouldUseDarkColors);
      parts.windows.appearance.setBackgroundColor(shouldUseDarkColors);
    });
    const screensChanged = () => this.modes.triggerIfChanged(availableModes(screen.getAllDisplays().length));
    screen.on('display-added', screensChanged);
    screen.on('display-removed', screensChanged);
    powerMonitor.on('lock-screen', () => this.state.lock(true));
    powerMonitor.on('unlock-screen', () => this.state.lock(false));
    // Guests come for one conversation.
    void this.autostart.start(parts.firstRun.then((first) => first && !guest));
    void this.loadAppConfigJson();
  }

  serve(ipc: Messenger): void {
    const { media, downloads, autostart, links, shortcuts, commands, state } = this;
    const service: Omit<OsIntegrationService, 'registerHotkey' | 'unregisterHotkey'> = {
      externalAppConfigParsed: this.externalAppConfigParsed,
      updateHostSettings: (settings) => this.updateHostSettings(settings),
      appDarkMode: new SettableDataEventDispatcher<DarkMode>(async (mode) => this.onNewDarkModeValue(mode)),
      osDefaultDarkMode: this.osDefaultDarkMode,
      autostart: autostart.autostart,
      autostartFailure: autostart.autostartFailure,
      osNotificationMode: onNewOsNotificationMode(this.parts.windows.notification),
      availableOsNotificationModes: this.modes,
      osDoNotDisturbMode: state.osDoNotDisturbMode,
      osIdleState: state.osIdleState,
      osIdleTimeoutMsecsDefault: async () => {
        await this.externalAppConfigParsed.awaitDefined();
        return state.osIdleTimeoutMsecsDefault;
      },
      osExtendedIdleTimeoutMsecsDefault: async () => {
        await this.externalAppConfigParsed.awaitDefined();
        return state.osExtendedIdleTimeoutMsecsDefault;
      },
      mediaAccessAudio: media.mediaAccessAudio,
      mediaAccessVideo: media.mediaAccessVideo,
      mediaAccessScreen: media.mediaAccessScreen,
      requestMediaAccessAudio: media.requestMediaAccessAudio,
      requestMediaAccessVideo: media.requestMediaAccessVideo,
      requestMediaAccessScreen: media.requestMediaAccessScreen,
      errorNotification: this.errorNotification,
      showEmojiPanel: async () => app.showEmojiPanel(),
      refresh: async () => {
        media.refresh();
        await autostart.refresh();
      },
      resetAndRestart: () => resetAndRestart(this.parts.endServices),
      onDownloadInfo: downloads.onDownloadInfo,
      downloadAction: (id, action) => downloads.downloadAction(id, action),
      onHotkey: shortcuts.onHotkey,
      checkHotkey: async (accelerator) => shortcuts.checkHotkey(accelerator),
      checkHotkeyTrigger: (accelerator, msecs) => shortcuts.checkHotkeyTrigger(accelerator, msecs),
      isTelephonyHandler: links.isTelephonyHandler,
      registerAsTelephonyHandler: links.registerAsTelephonyHandler,
      deregisterAsTelephonyHandler: links.deregisterAsTelephonyHandler,
      registerAsCustomSchemeHandler: links.registerAsCustomSchemeHandler,
      deregisterAsCustomSchemeHandler: links.deregisterAsCustomSchemeHandler,
      isSendCallInfoToHost: async () => {
        await this.externalAppConfigParsed.awaitDefined();
        return commands.isSendCallInfoToHost();
      },
      sendCallInfoToHost: (call) => commands.sendCallInfoToHost(call),
      // Without the maker's library, nothing here would use what the rule allows.
      checkJabraUdev: async () => !isLibraryInstalled('JABRA') || checkJabraUdev(),
      enableJabraUdev,
    };
    createIpcServer(ipc, service as OsIntegrationService, osIntegrationDescription, (caller) =>
      this.hotkeysOf(caller, ipc),
    );
  }

  appWillQuit(): void {
    this.state.destroy();
    globalShortcut.unregisterAll();
  }

  /** A window's keys end with its page. */
  private hotkeysOf(caller: Target, ipc: Messenger) {
    return {
      registerHotkey: (accelerator: string) => {
        if (typeof caller === 'number') {
          ipc.registerOnWindowReset(caller, () => this.shortcuts.release(caller));
        }
        return this.shortcuts.registerHotkey(accelerator, caller);
      },
      unregisterHotkey: async (accelerator: string) => this.shortcuts.unregisterHotkey(accelerator, caller),
    };
  }

  private onNewDarkModeValue(mode: DarkMode): DarkMode {
    const sources = { Light: 'light', Dark: 'dark', SystemDefault: 'system' } as const;
    nativeTheme.themeSource = sources[mode];
    return mode;
  }

  private updateHostSettings(settings: HostSettings): void {
    this.settings = settings;
    this.parts.windows.updateSettings(settings);
    this.commands.settings = settings;
    this.state.configure(settings, this.externalAppConfigParsed.value ?? {});
  }

  private async loadAppConfigJson(): Promise<void> {
    const config = await this.readAppConfig().catch((error): ExternalAppConfig => {
      log.reason('Failed to load external app config', error)();
      return {};
    });
    log.i(`External app config: ${Object.keys(config).join(', ') || 'none'}`)();
    this.parts.windows.login.stayInBackground = !!config.stayInBackground;
    this.commands.config = config;
    this.state.configure(this.settings, config);
    this.externalAppConfigParsed.trigger(config);
  }

  private async readAppConfig(): Promise<ExternalAppConfig> {
    const { texts } = this.parts;
    const failed = async (failure: 'appConfigLoadError' | 'appConfigParseError') => {
      await texts.onLanguageChange.awaitDefined();
      this.errorNotification.trigger(texts.getText(`osIntegration.${failure}`));
    };
    const registry = openRegistry();
    const [own, machine] = await Promise.all([
      loadAppConfigJsonFromFile(join(app.getPath('userData'), 'appConfig.json'), failed),
      registry
        ? loadAppConfigJsonFromRegistry(registry, app.name, failed)
        : loadAppConfigJsonFromFile(join('/Library/Application Support', app.name, 'appConfig.json'), failed),
    ]);
    return mergeExternalAppConfig(own, machine);
  }
}
