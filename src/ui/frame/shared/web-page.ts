import { environment } from '#foundation/contract/client';
import { MobileNativeHelper } from '#foundation/platform/shell';

/** Where the server offers this application to browsers. */
export const webPageUrl = (baseUrl: string, production = environment.production): string =>
  MobileNativeHelper.fixNativeUrls(baseUrl + (production ? 'frontend/browser/' : 'v2/frontend/index.html'));
