import { computed, Injectable, inject, untracked } from '@angular/core';
import { inboxApp, presenceApp, roomsApp } from '../../../people/contract/apps';
import { callHistoryApp } from '../../../timeline/contract/apps';
import type { BarApp } from '../../areas/bar-contents';
import { type AssociateSwitch, LayoutManager } from '../../contract/layout';

/** An app that stands beside the center for as long as the user wants it there. */
export interface SideBarApp extends BarApp {
  readonly area: 'LeftBar' | 'RightBar';
  /** Of a text in the translation files. */
  readonly label: string;
  readonly iconCssClass: string;
  /** Is there until the user closes it. */
  readonly openAtFirst?: boolean;
}

/** A feature that belongs beside the center adds its app here. */
export const sideBarApps: readonly SideBarApp[] = [
  {
    appId: 'app.presence',
    type: presenceApp,
    area: 'LeftBar',
    label: 'generic.contacts',
    iconCssClass: 'icon-persons',
    openAtFirst: true,
  },
  {
    appId: 'app.inbox',
    type: inboxApp,
    area: 'LeftBar',
    label: 'app.inbox.chat',
    iconCssClass: 'icon-chat',
  },
  {
    appId: 'app.rooms',
    type: roomsApp,
    area: 'LeftBar',
    label: 'app.rooms',
    iconCssClass: 'icon-room',
  },
  {
    appId: 'app.calls',
    type: callHistoryApp,
    area: 'RightBar',
    label: 'timeline.own.calls',
    iconCssClass: 'icon-phone',
  },
];

/** Opens and closes the apps of the side bars. */
@Injectable()
export class SideBarSwitches {
  private readonly layout = inject(LayoutManager);

  readonly switches: readonly AssociateSwitch[] = sideBarApps.map((app) => ({
    appId: app.appId,
    label: app.label,
    iconCssClass: app.iconCssClass,
    isOpen: computed(() => !!this.layout.getAppRef(app.appId)),
    click: () => {
      if (!untracked(() => this.layout.getAppRef(app.appId))) this.open(app);
      else this.layout.remove(app.appId);
    },
  }));

  open({ appId, area, type }: SideBarApp) {
    return this.layout.openApp(area, appId, type);
  }
}
