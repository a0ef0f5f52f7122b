import type { Provider } from '@angular/core';
import { ApiClientServiceImpl } from '../api/client/api-client-service';
import { ApiClientService } from '../api/contract/api-client';
import { LoginService, ThirdPartyLoginService } from '../api/contract/login';
import { LoginServiceImpl } from '../api/login/login-service';
import { ApiConnectionFactoryImpl } from '../api/transport/connection-factory';
import { defaultConnectionSettings } from '../api/transport/settings';
import edition from '../assets/branding/edition.json';
import { startTexts } from '../assets/i18n/texts';
import { systemClock } from '../foundation/clock';
import { PageStorageService, StorageService } from '../foundation/contract/storage';
import {
  LoadedTranslateService,
  languageOfSystem,
  TranslateService,
  TranslationScope,
} from '../foundation/contract/texts';
import { CustomBrandingService } from './login/branding/branding-service';
import { openProviderWindow } from './login/third-party/provider-window';
import { ThirdPartyLoginServiceImpl } from './login/third-party/third-party-login';

/** What a browser window needs before anybody is logged in; each of these counts towards the first page. */
export function startServices(): Provider[] {
  const storage = new PageStorageService();
  const texts = new LoadedTranslateService({
    files: startTexts,
    defaultLanguage: languageOfSystem(navigator.language),
    storage,
    replacements: new Map([['{{product}}', edition.name]]),
    suffixes: [`.${TranslationScope.translationScope}`],
  });

  const settings = {
    ...defaultConnectionSettings,
    allowAnonymous: false,
    clientInfo: `${edition.name} ${TranslationScope.translationScope}`,
    locale: navigator.language,
    timezone: Intl.DateTimeFormat().resolvedOptions().timeZone,
  };
  const ownConnection = new ApiConnectionFactoryImpl(undefined, false);
  const api = new ApiClientServiceImpl(ownConnection, settings);
  const thirdParty = new ThirdPartyLoginServiceImpl(openProviderWindow);
  const login = new LoginServiceImpl(api, {
    settings,
    ownConnection,
    storage,
    thirdParty,
    // A link may lead to another server, which the login page then names.
    baseUrlProperty: { name: 'apiBaseUrl', storageType: 'Hash' },
    defaultBaseUrl: location.origin,
    appUrlScheme: edition.id,
  });
  const branding = new CustomBrandingService({
    login,
    storage,
    clock: systemClock,
    fetch: (url) => fetch(url),
  });

  branding.onCustomBranding.on(({ i18n = {} }) => {
    void texts.overrideTexts({ de: [i18n.de ?? {}], en: [i18n.en ?? {}] });
  });

  return [
    { provide: StorageService, useValue: storage },
    { provide: TranslateService, useValue: texts },
    { provide: ApiClientService, useValue: api },
    { provide: ThirdPartyLoginService, useValue: thirdParty },
    { provide: LoginService, useValue: login },
    { provide: CustomBrandingService, useValue: branding },
  ];
}
