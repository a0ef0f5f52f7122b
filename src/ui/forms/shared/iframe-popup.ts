import type { AppType } from '#ui/frame/contract/layout';

export interface IframePopupSettings {
  readonly iframeUrl: string;
}

/** A page of the server, shown where no window of its own may open. */
export const iframePopupApp: AppType<IframePopupSettings> = {
  name: 'IframePopupComponent',
  load: () => import('./iframe-popup.component').then((file) => file.IframePopupComponent),
};
