import { computed, Injectable, inject } from '@angular/core';
import type { UserRight } from '#api/messages/roles';
import { notificationAreaApp } from '#features/call-screens/contract/apps';
import { chatInboxApp, presenceApp, roomsApp } from '#features/people/contract/apps';
import { callHistoryApp } from '#features/timeline/contract/apps';
import { DesktopShellFlags } from '#foundation/platform/shell';
import { type AssociateSwitch, LayoutManager } from '#ui/frame/contract/layout';
import { NavigationService } from '#ui/frame/contract/navigation';
import { RightsService } from '#ui/frame/contract/rights';
import type { BarApp } from '../../areas/bar-contents';

/** An app that stands beside the center for as long as the user wants it there. */
export interface SideBarApp extends BarApp {
  readonly area: 'LeftBar' | 'RightBar';
  /** Of a text in the translation files. */
  readonly label: string;
  readonly iconCssClass: string;
  readonly right?: UserRight;
  /** Absent where it is of use to everybody. */
  readonly isUseful?: (at: { readonly hasChatUser: boolean; readonly hasCallDevice: boolean }) => boolean;
  /** Is there until the user closes it; one that is folded shows only its name. */
  readonly openAtFirst?: boolean | 'folded';
}

const notifications: SideBarApp = {
  appId: 'app.notification',
  type: notificationAreaApp,
  area: 'RightBar',
  label: 'app.notification',
  iconCssClass: 'icon-bell',
  openAtFirst: true,
};

/** A feature that belongs beside the center adds its app here. */
export const sideBarApps: readonly SideBarApp[] = [
  {
    appId: 'app.presence',
    type: presenceApp,
    area: 'LeftBar',
    label: 'generic.contacts',
    iconCssClass: 'icon-persons',
    isUseful: ({ hasCallDevice, hasChatUser }) => hasCallDevice || hasChatUser,
    openAtFirst: true,
  },
  {
    appId: 'app.inbox',
    type: chatInboxApp,
    area: 'LeftBar',
    label: 'app.inbox.chat',
    iconCssClass: 'icon-chat',
    isUseful: ({ hasChatUser }) => hasChatUser,
  },
  {
    appId: 'app.rooms',
    type: roomsApp,
    area: 'LeftBar',
    label: 'app.rooms',
    iconCssClass: 'icon-room',
    right: 'ReadOwnChatRooms',
    isUseful: ({ hasChatUser }) => hasChatUser,
    openAtFirst: 'folded',
  },
  {
    appId: 'app.calls',
    type: callHistoryApp,
    area: 'RightBar',
    label: 'timeline.own.calls',
    iconCssClass: 'icon-phone',
  },
  // The desktop application has a window for them.
  ...(DesktopShellFlags.desktopHost ? [] : [notifications]),
];

/** Whether this user has any use for an app beside the center, and may see it; runs where `inject` works. */
export function injectUsefulApps(): () => readonly SideBarApp[] {
  const { hasChatUser, hasCallDevice } = inject(NavigationService);
  const rights = inject(RightsService);
  return () => {
    const at = { hasChatUser: hasChatUser(), hasCallDevice: hasCallDevice() };
    return sideBarApps.filter(
      ({ isUseful, right }) => (isUseful?.(at) ?? true) && (!right || rights.hasRight(right)),
    );
  };
}

/** Opens and closes the apps of the side bars. */
@Injectable()
export class SideBarSwitches {
  private readonly layout = inject(LayoutManager);

  private readonly usefulApps = injectUsefulApps();

  readonly switches = computed((): readonly AssociateSwitch[] =>
    this.usefulApps().map(({ appId, area, iconCssClass, label, type }) => ({
      appId,
      label,
      iconCssClass,
      isOpen: computed(() => !!this.layout.getAppRef(appId)),
      click: () => {
        if (!this.layout.getAppRef(appId)?.closeByUser()) void this.layout.openApp(area, appId, type);
      },
    })),
  );
}
