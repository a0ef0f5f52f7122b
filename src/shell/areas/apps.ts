import type { AppType } from '#ui/frame/contract/layout';
import { dropdownApp } from '#ui/frame/shared/dropdown';

// The frame's own apps. They load on their own, as any other app does.

export const menuButtonApp: AppType = {
  name: 'MenuButton',
  load: () => import('./top-bar/menu-button.component').then((file) => file.MenuButtonComponent),
};

export const centerTitleApp: AppType = {
  name: 'CenterTitle',
  load: () => import('./top-bar/top-bar.component').then((file) => file.TopBarComponent),
};

export const callsButtonApp: AppType = {
  name: 'CallsButton',
  load: () => import('./top-bar/calls-button.component').then((file) => file.CallsButtonComponent),
};

export const topBarLogoApp: AppType = {
  name: 'TopBarProduct',
  load: () => import('./top-bar/top-bar-logo.component').then((file) => file.TopBarLogoComponent),
};

export const aboutApp: AppType = {
  name: 'About',
  load: () => import('./top-bar/about.component').then((file) => file.AboutComponent),
};

export const openAppsApp: AppType = {
  name: 'OpenApps',
  load: () => import('./tab-bar/open-apps.component').then((file) => file.OpenAppsComponent),
};

export const sideBarsApp: AppType = {
  name: 'SideBars',
  load: () =>
    import('./tab-bar/sidebar-app-toggles.component').then((file) => file.SidebarAppTogglesComponent),
};

export const frameApps: readonly AppType[] = [
  menuButtonApp,
  centerTitleApp,
  topBarLogoApp,
  aboutApp,
  openAppsApp,
  sideBarsApp,
  dropdownApp,
];
