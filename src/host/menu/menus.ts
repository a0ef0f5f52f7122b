import { app, dialog, Menu, Tray } from 'electron';
import { environment } from '#foundation/contract/client';
import type { IDataEvent } from '#foundation/contract/events';
import type { ApiImpl } from '../api-state';
import type { BuildEnvironment } from '../contract/host-process';
import type { TranslationImpl } from '../texts';
import type { WindowManagmentImpl } from '../windows/window-manager';
import { aboutDetail } from './about';
import { MenuItems } from './items';
import { contextMenu, type Place, type TrayState, trayMenu, windowMenu } from './templates';
import { trayIcon } from './tray-icon';

export interface MenuSurroundings {
  readonly texts: TranslationImpl;
  readonly api: ApiImpl;
  readonly windows: WindowManagmentImpl;
  readonly dev: boolean;
  readonly appName: string;
  readonly iconPath: string;
  readonly onEnvironment: IDataEvent<BuildEnvironment>;
  readonly doNotDisturb: IDataEvent<boolean>;
  readonly ringing: IDataEvent<boolean>;
  /** False when the user would rather stay. */
  readonly quit: () => Promise<boolean>;
}

/** Window menu, tray icon and context menus, always as things are. */
export class MenuImpl {
  private readonly items: MenuItems;
  private readonly tray: Tray;
  private shownState: TrayState = 'offline';

  constructor(private readonly around: MenuSurroundings) {
    const { texts, windows, dev, quit } = around;
    this.items = new MenuItems({
      texts,
      dev,
      quit,
      windows: () => windows.list.userFocusable,
      tileWindow: (side) => windows.activation.tileFocusedWindow(side),
      openDevTools: (type) => windows.activation.openDevTools(type),
      showAbout: () => void this.showAbout(),
    });
    this.tray = new Tray(trayIcon(around.iconPath, this.shownState));
  }

  initialize(): void {
    const { texts, api, windows, doNotDisturb, ringing } = this.around;
    this.tray.on('click', () => windows.activation.reactivateApp());
    app.on('web-contents-created', (_event, page) => this.offerContextMenu(page));

    const changes: readonly { on(changed: () => void): unknown }[] = [
      api.onOnline,
      api.onLoginOrMfaRequired,
      texts.onLanguageChange,
      doNotDisturb,
      ringing,
      windows.state.userFocusableWindows,
      windows.titles.onWindowTitlesChanged,
      windows.focus.userFocusedWindowId,
    ];
    for (const change of changes) change.on(() => this.refresh());
  }

  private refresh(): void {
    const { texts, api, windows, appName } = this.around;
    const { menu } = texts.keys;
    const focusedWindowId = windows.focus.userFocusedWindowId.value;
    const openPlace = api.ready ? (place: Place) => this.openPlace(place) : undefined;
    const common = { items: this.items, texts: menu, focusedWindowId, openPlace };
    const menuBar = windowMenu({
      ...common,
      appName,
      openSettings: () => windows.activation.openSettingsWindow(),
      closeTab: () => void windows.activation.closeFocusedWindowTab(),
      closeWindow: () => windows.activation.closeFocusedWindow(),
    });
    Menu.setApplicationMenu(Menu.buildFromTemplate(menuBar));

    const state = this.trayState;
    if (state !== this.shownState) this.tray.setImage(trayIcon(this.around.iconPath, state));
    this.shownState = state;
    const { loginOrMfaRequired: loginRequired } = api;
    const hasNews = state !== 'online' && !loginRequired;
    this.tray.setToolTip(hasNews ? `${appName}: ${menu.tray[state]}` : appName);
    const open = () => windows.activation.reactivateApp();
    this.tray.setContextMenu(Menu.buildFromTemplate(trayMenu({ ...common, state, loginRequired, open })));
  }

  private openPlace(place: Place): void {
    const { activation, content } = this.around.windows;
    const open: Readonly<Record<Place, () => unknown>> = {
      search: () => activation.triggerFocusGlobalSearch(),
      contacts: () => content.openContacts(),
      history: () => content.openOwnTimeline(),
      calls: () => content.openCallsTimeline(),
      user: () => content.openUserApp(this.around.api.onOnlineUserName.value?.userId ?? 0),
    };
    open[place]();
  }

  private get trayState(): TrayState {
    const { api, ringing, doNotDisturb } = this.around;
    if (!api.ready) return 'offline';
    if (ringing.value) return 'ringing';
    return doNotDisturb.value ? 'doNotDisturb' : 'online';
  }

  private async showAbout(): Promise<void> {
    const { texts, appName, onEnvironment, iconPath } = this.around;
    const { title, buttons } = texts.keys.about;
    await dialog.showMessageBox({
      type: 'info',
      message: title,
      detail: aboutDetail(appName, onEnvironment.value ?? environment, texts.keys),
      buttons: [...buttons],
      icon: iconPath,
    });
  }

  private offerContextMenu(page: Electron.WebContents): void {
    page.on('context-menu', (_event, params) => {
      const correct = (word: string) => page.replaceMisspelling(word);
      const template = contextMenu(params, this.around.texts.keys.menu, correct);
      if (template.length) Menu.buildFromTemplate(template).popup({ x: params.x, y: params.y });
    });
  }
}
