import type { AppType } from '../../shell/contract/layout';

export interface PagePopupSettings {
  readonly iframeUrl: string;
}

/** A page of the server, shown where no window of its own may open. */
export const pagePopupApp: AppType<PagePopupSettings> = {
  name: 'IframePopupComponent',
  load: () => import('./page-popup.component').then((file) => file.PagePopupComponent),
};
