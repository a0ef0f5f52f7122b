import type { AppType } from '#ui/frame/contract/layout';
import type { ActiveRouteSelectionPopupComponent } from './small/active-route-selection-popup.component';
import type { CallInfoSettings } from './small/call-info.component';
import type { CategoryPopupComponent, CategorySettings } from './small/category-popup.component';
import type { EventDetails } from './small/event-details.component';
import type { EventsListSettings } from './small/events-list.component';
import type { NotificationCountAppComponent } from './small/notification-count-app.component';
import type { ProfileControlsComponent } from './small/profile-controls.component';

export const welcomeApp: AppType = {
  name: 'WelcomeScreen',
  load: () => import('./welcome-app.component').then((file) => file.WelcomeAppComponent),
};

export const clockApp: AppType = {
  name: 'ClockComponent',
  load: () => import('./small/clock.component').then((file) => file.ClockComponent),
};

const callInfoApp: AppType<CallInfoSettings> = {
  name: 'CallInfoComponent',
  load: () => import('./small/call-info.component').then((file) => file.CallInfoComponent),
  createSettings: () => ({ callId: '' }),
};

const eventsMenuApp: AppType = {
  name: 'EventsMenuAppComponent',
  load: () => import('./small/events-menu-app.component').then((file) => file.EventsMenuAppComponent),
};

export const eventsListApp: AppType<EventsListSettings> = {
  name: 'EventsListAppComponent',
  load: () => import('./small/events-list.component').then((file) => file.EventsListComponent),
  createSettings: () => ({ events: [] }),
};

export const eventDetailsPopup: AppType<EventDetails> = {
  name: 'EventDetailsComponent',
  load: () => import('./small/event-details.component').then((file) => file.EventDetailsComponent),
  createSettings: () => ({ name: '', date: '' }),
};

export const notificationCountApp: AppType<unknown, NotificationCountAppComponent> = {
  name: 'NotificationCountAppComponent',
  load: () =>
    import('./small/notification-count-app.component').then((file) => file.NotificationCountAppComponent),
};

const callScreenApp: AppType = {
  name: 'CallScreenAppComponent',
  load: () => import('./small/call-screen-app.component').then((file) => file.CallScreenAppComponent),
};

// Popups that tell whoever opened them what was chosen, by events of their `instance`.

export const categoryPopup: AppType<CategorySettings, CategoryPopupComponent> = {
  name: 'CategoryPopupComponent',
  load: () => import('./small/category-popup.component').then((file) => file.CategoryPopupComponent),
  createSettings: () => ({ categories: [] }),
};

const profileControls: AppType<unknown, ProfileControlsComponent> = {
  name: 'ProfileControlsComponent',
  load: () => import('./small/profile-controls.component').then((file) => file.ProfileControlsComponent),
};

export const routeSelection: AppType<unknown, ActiveRouteSelectionPopupComponent> = {
  name: 'ActiveRouteSelectionPopupComponent',
  load: () =>
    import('./small/active-route-selection-popup.component').then(
      (file) => file.ActiveRouteSelectionPopupComponent,
    ),
};

export const shellApps = [
  welcomeApp,
  clockApp,
  callInfoApp,
  eventsMenuApp,
  eventsListApp,
  eventDetailsPopup,
  notificationCountApp,
  callScreenApp,
  categoryPopup,
  profileControls,
  routeSelection,
] as readonly AppType[];
