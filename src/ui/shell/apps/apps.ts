/*
 * Describes the small apps and popups of the shell as records that pair a name with a component
 * imported on demand. They are exported singly, for code that opens a particular one, and together
 * as a list. The component types are imported as types only, so this module does not load the
 * components before `load` is called.
 */
import type { AppType } from '../contract/layout';
import type { CallInfoSettings } from './small/call-info.component';
import type { CategoryPopupComponent, CategorySettings } from './small/category-popup.component';
import type { ProfileControlsComponent } from './small/profile-controls.component';
import type { RouteSelectionComponent } from './small/route-selection.component';

export const welcomeApp: AppType = {
  name: 'WelcomeScreen',
  load: () => import('./welcome/welcome.component').then((file) => file.WelcomeComponent),
};

export const clockApp: AppType = {
  name: 'ClockComponent',
  load: () => import('./small/clock.component').then((file) => file.ClockComponent),
};

export const callInfoApp: AppType<CallInfoSettings> = {
  name: 'CallInfoComponent',
  load: () => import('./small/call-info.component').then((file) => file.CallInfoComponent),
  createSettings: () => ({ callId: '' }),
};

// Popups that tell whoever opened them what was chosen, by events of their `instance`.

export const categoryPopup: AppType<CategorySettings, CategoryPopupComponent> = {
  name: 'CategoryPopupComponent',
  load: () => import('./small/category-popup.component').then((file) => file.CategoryPopupComponent),
  // Builds a new object and a new array on each call, so popups that start from these defaults do
  // not share a list.
  createSettings: () => ({ categories: [] }),
};

export const profileControls: AppType<unknown, ProfileControlsComponent> = {
  name: 'ProfileControlsComponent',
  load: () => import('./small/profile-controls.component').then((file) => file.ProfileControlsComponent),
};

/**
 * The name differs from that of the loaded class, so neither can be derived from the other.
 */
export const routeSelection: AppType<unknown, RouteSelectionComponent> = {
  name: 'ActiveRouteSelectionPopupComponent',
  load: () => import('./small/route-selection.component').then((file) => file.RouteSelectionComponent),
};

/**
 * The cast gives up the particular settings and instance types so that all fit into one list;
 * typed access needs the single constants.
 */
export const shellApps = [
  welcomeApp,
  clockApp,
  callInfoApp,
  categoryPopup,
  profileControls,
  routeSelection,
] as readonly AppType[];
