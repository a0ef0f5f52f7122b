import { DestroyRef, effect, inject } from '@angular/core';
import { localContactsApp } from '#features/addressbooks/contract/apps';
import { vcardScannerApp } from '#features/admin-organisation/contract/vcard-scanner';
import { showCallCards } from '#features/call-screens/show-call-cards';
import { callCenterApps } from '#features/callcenter/contract/apps';
import { chatApps } from '#features/chat/contract/apps';
import { registerDocumentation } from '#features/documentation/register-documentation';
import { CustomBrandingService } from '#features/login/branding/branding-service';
import { notificationViewerApp } from '#features/notifications/area/viewer-app';
import { peopleApps } from '#features/people/contract/apps';
import { NativeIntegrationService } from '#features/phone-shell/contract/native-integration';
import { loginOtherDeviceApp } from '#features/phone-shell/other-device/login-other-device-app';
import { permissionsApp } from '#features/settings/contract/apps';
import { VoipMissedAndUnreadService } from '#features/timeline/contract/missed';
import { registerTimelines } from '#features/timeline/register-timelines';
import { systemClock } from '#foundation/clock';
import { readingPaceMsecs } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import { PromiseHelper } from '#foundation/contract/promises';
import { BrowserStorageService } from '#foundation/contract/storage';
import { InputSelectableService } from '#ui/frame/contract/keyboard';
import { TypeRegistryService } from '#ui/frame/contract/type-registry';
import { AppFromUrlOpenerService } from '#ui/frame/contract/url-apps';
import { shellApps, welcomeApp } from '../apps/apps';
import { MainFrame } from '../areas/main-frame';
import { WindowTitleService } from '../contract/window-title';
import { LayoutManagerImpl } from '../layout/layout-manager';
import { navigationApps } from '../navigation/apps';
import { showQuickBar } from '../navigation/quick-bar/show-quick-bar';
import { OpenAtLoginService } from '../navigation/side-bars/open-at-login';
import { WhatsNewService } from '../navigation/whats-new/whats-new';
import type { AppFromUrlOpenerServiceImpl } from '../start/url-apps';
import { addDeveloperApps } from './developer-apps';
import { searchEarly } from './early-search';
import { registerEntities } from './entities';
import { registerHostLinks } from './host-links';
import { offerInstallation } from './install-offer';
import { loadAhead } from './load-ahead';
import { offerLoginPage } from './login-link';
import { tellOfMissingParts } from './missing-parts';
import { tidyTabs } from './tidy-tabs';
import { leadBack } from './way-back';
import { StoredWindowState } from './window-state';

const loadMsecs = 5000;

const log = getLogger('MainWindow');

/** For windows that people work in: with all areas, as they were left. */
export async function openMainWindow(): Promise<void> {
  const layout = inject(LayoutManagerImpl);
  const registry = inject(TypeRegistryService);
  registry.addAppType(...callCenterApps, ...chatApps, ...peopleApps, ...navigationApps, ...shellApps);
  addDeveloperApps();
  if (globalThis.hostApi) registry.addAppType(localContactsApp);
  registry.addAppType(vcardScannerApp, loginOtherDeviceApp, notificationViewerApp, permissionsApp);
  registerEntities();
  layout.onFullyLoaded.trigger(false);
  // Hears words from their first letter on, so that no rest of them becomes a message.
  inject(InputSelectableService);
  const frame = inject(MainFrame).show();
  searchEarly(frame);
  showQuickBar();
  const links = inject(AppFromUrlOpenerService) as AppFromUrlOpenerServiceImpl;
  registerTimelines();
  registerDocumentation();
  registerHostLinks();
  showCallCards();
  loadAhead();
  tellOfMissingParts(layout);
  leadBack();
  void offerLoginPage(layout);
  void offerInstallation(inject(CustomBrandingService).onCustomBranding.value?.customInstallManual);
  inject(DestroyRef).onDestroy(tidyTabs(layout, systemClock, globalThis.hostApi?.process));
  const title = inject(WindowTitleService);
  effect(() => title.setCenterAppName(layout.centerAppRef()?.titleInfo()));
  // At once, as an effect may wait a minute while the window is hidden.
  const waiting = inject(VoipMissedAndUnreadService).onAllWaiting;
  // Browsers take long to change a title, and hundreds of messages may come at once.
  inject(DestroyRef).onDestroy(waiting.rateLimited(readingPaceMsecs, (count) => title.setBadgeCount(count)));
  const openAtLogin = inject(OpenAtLoginService);
  const whatsNew = inject(WhatsNewService);
  const phone = inject(NativeIntegrationService, { optional: true });
  const startedByPhone = !!phone?.wantsToOpenStartupApps();
  const storage = inject(BrowserStorageService);
  const startedByLink = new URLSearchParams(location.search).has('app');
  const stored = await StoredWindowState.open(storage, startedByLink);
  // A link that names an app is not to disappear among those of yesterday.
  if (startedByLink || startedByPhone || !(await restore(layout, stored))) await openAtLogin.reopenApps();
  // Not before, as whoever reloads a window that still opens wants all of it back.
  layout.saveWith((current) => stored.save(current));
  openAtLogin.follow();
  await links.openFromPage();
  if (!layout.getAllAppRefs('Center').length) await layout.openApp('Center', 'app.welcome', welcomeApp);
  await frame;
  layout.markFullyLoaded();
  log.reason('Tell what is new', whatsNew.checkOpenApp())();
}

async function restore(layout: LayoutManagerImpl, stored: StoredWindowState): Promise<boolean> {
  const state = await PromiseHelper.timeoutPromise(stored.load(), loadMsecs).catch(() => undefined);
  const restored = !!state && (await layout.loadState(state));
  if (restored) log.i('Restored the window as it was')();
  return restored;
}
