import type { Signal } from '@angular/core';
import type { UserRight } from '#api/messages/roles';
import { runningCallApp } from '#features/call-screens/contract/apps';
import {
  chatInboxApp,
  dialPlace,
  globalSearchApp,
  ownStatusApp,
  presenceApp,
} from '#features/people/contract/apps';
import { countUnreadMessages } from '#features/people/contract/recents';
import { callHistoryApp } from '#features/timeline/contract/apps';
import { countMissedAndUnread } from '#features/timeline/contract/missed';
import type { SmallUiTourStep } from '#features/tour/contract/tour';
import type { AppType } from '#ui/frame/contract/layout';
import type { AreaType } from '#ui/frame/contract/view-port';
import { callsButtonApp, centerTitleApp, menuButtonApp, topBarLogoApp } from './apps';

export interface BarApp {
  readonly appId: string;
  readonly type: AppType;
}

/** A way into the application from the bottom of a small window. */
export interface BottomBarEntry extends BarApp {
  readonly area: AreaType;
  /** Of the text below the icon. */
  readonly label: string;
  /** As in `icon-phone`. */
  readonly iconCssClass: string;
  /** What waits there; asked once, where `inject` works. */
  readonly count?: () => Signal<number>;
  /** Somebody has waited in vain. */
  readonly isUrgent?: boolean;
  /** Leads to the conversation that was open last; chosen once more, to the list. */
  readonly resumes?: boolean;
  /** Only for who may have it. */
  readonly right?: UserRight;
  /** Only for who can write messages. */
  readonly chat?: boolean;
  /** For which step of the tour it stands. */
  readonly tourStep?: SmallUiTourStep;
}

const dialEntry: BottomBarEntry = {
  ...dialPlace,
  label: 'dial.title',
  iconCssClass: 'icon-keypad',
  right: 'AccessVoipFrontend',
  tourStep: 'BottomBarAreaDial',
};

const callsEntry: BottomBarEntry = {
  appId: 'app.calls',
  type: callHistoryApp,
  area: 'Center',
  label: 'timeline.own.calls',
  iconCssClass: 'icon-phone',
  count: countMissedAndUnread,
  isUrgent: true,
  right: 'AccessVoipFrontend',
  tourStep: 'BottomBarAreaCalls',
};

/** What stands in the bars of a main window. A feature that belongs there adds its app. */
export class BarContents {
  /** From the left; those after `centerTitle` stand at the right of a small window. */
  readonly topBar: readonly BarApp[] = [
    { appId: 'app.menu', type: menuButtonApp },
    { appId: 'app.status', type: ownStatusApp },
    { appId: 'app.runningCall', type: runningCallApp },
    { appId: 'app.centerTitle', type: centerTitleApp },
    { appId: 'app.globalSearch', type: globalSearchApp },
    { appId: 'app.callsButton', type: callsButtonApp },
    { appId: 'app.toplogo', type: topBarLogoApp },
  ];

  /** After the menu: calls, dialling, contacts, chat. */
  readonly bottomBar: readonly BottomBarEntry[] = [
    callsEntry,
    dialEntry,
    {
      appId: 'app.presence',
      type: presenceApp,
      area: 'LeftBar',
      label: 'generic.contacts',
      iconCssClass: 'icon-persons',
      right: 'AccessVoipFrontend',
      tourStep: 'BottomBarAreaPresence',
    },
    {
      appId: 'app.inbox',
      type: chatInboxApp,
      area: 'LeftBar',
      label: 'app.inbox.chat',
      resumes: true,
      chat: true,
      iconCssClass: 'icon-chat',
      count: countUnreadMessages,
      tourStep: 'BottomBarAreaChat',
    },
  ];
}
