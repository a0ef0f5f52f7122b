import type { RouteSettings } from '#api/messages/routes';
import type { PopupSettings } from '#ui/frame/contract/popup';
import { manageRoutesPopupApp } from '../contract/apps';
import type { ManageRoutesPopupComponent } from './manage-routes-popup.component';

/** Has the user pick one of these lines; nothing opens without any. */
export const popupForRoutes = (
  routes: () => readonly RouteSettings[],
  picked: (line: RouteSettings) => void,
): PopupSettings => ({
  info: () => (routes().length ? { type: manageRoutesPopupApp } : undefined),
  onCreate: (popup) =>
    popup.onAfterInitialized(() => (popup.instance as ManageRoutesPopupComponent).offer(routes, picked)),
});
