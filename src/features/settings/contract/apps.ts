import type { QuickDial, QuickDialKeys } from '#features/calls/contract/quick-dial';
import type { AppType, LayoutManager } from '#ui/frame/contract/layout';
import type { PopupSettings } from '#ui/frame/contract/popup';
import type { SettingsAppView } from './settings-app';

export const unifiedSettingsApp: AppType<unknown, SettingsAppView> = {
  name: 'UnifiedSettingsApp',
  load: () =>
    import('../app/unified-settings-app.component').then((file) => file.UnifiedSettingsAppComponent),
};

export interface QuickDialEditorSettings {
  /** The key to change, or what is known of a new one. */
  readonly entry?: Partial<QuickDial>;
  readonly isNew?: boolean;
  /** Not the user's own; the key belongs to these. */
  readonly others?: QuickDialKeys;
}

export const quickDialEditorApp: AppType<QuickDialEditorSettings> = {
  name: 'QuickDialEdit',
  load: () => import('../quick-dial/quick-dial-edit.component').then((file) => file.QuickDialEditComponent),
  createSettings: () => ({}),
};

export const popupForQuickDial = (settings: QuickDialEditorSettings): PopupSettings => ({
  info: () => ({ type: quickDialEditorApp, settings }),
});

export const permissionsApp: AppType = {
  name: 'PermissionsConfiguration',
  load: () => import('../permissions/permissions-app.component').then((file) => file.PermissionsAppComponent),
};

/** What the system or the browser still has to allow, as a popup of its own. */
export const openPermissions = (layout: LayoutManager) =>
  layout.openPopup(undefined, 'permissions-configuration', permissionsApp);

export interface RegistrationsSettings {
  readonly routeId: number;
}

export const registrationsApp: AppType<RegistrationsSettings> = {
  name: 'DeviceRegistrations',
  load: () => import('../telephony/registrations.component').then((file) => file.RegistrationsComponent),
  createSettings: () => ({ routeId: 0 }),
};

/** Opens for one answer, which `popupForRoutes` hands on. */
export const manageRoutesPopupApp: AppType = {
  name: 'ManageRoutesPopup',
  load: () =>
    import('../telephony/manage-routes-popup.component').then((file) => file.ManageRoutesPopupComponent),
};
