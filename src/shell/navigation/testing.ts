import { Component, type Provider } from '@angular/core';
import { LoginService } from '#api/contract/login';
import type { UserRight } from '#api/messages/roles';
import { CallControlSettingsService } from '#features/calls/contract/call-control-settings';
import { createTestStore } from '#features/settings/shared/testing';
import { DataEventDispatcher, EventDispatcher } from '#foundation/contract/events';
import { AccessCheckerService } from '#ui/frame/contract/access-checker';
import type { AppType } from '#ui/frame/contract/layout';
import { NotificationService } from '#ui/frame/contract/notifications';
import { RightsService } from '#ui/frame/contract/rights';
import { SettingsStoreService } from '#ui/frame/contract/settings-store';
import { UiModeService } from '#ui/frame/contract/ui-mode';
import { AppFromUrlOpenerService } from '#ui/frame/contract/url-apps';
import { appTypeOf, openTestWindow } from '../layout/testing';
import { navigationApps } from './apps';
import { navigationServices } from './provide';
import { developer } from './tree/developer';
import type { PlannedEntry } from './tree/planned-entry';
import { plannedTree } from './tree/planned-tree';

@Component({ template: '<button type="button">Something</button>' })
class SomeApp {}

const plannedEntries = (entries: readonly PlannedEntry[]): readonly PlannedEntry[] =>
  entries.flatMap((entry) => [entry, ...plannedEntries(entry.entries ?? [])]);

/** A window of somebody who may do everything, where all apps exist that the menu knows. */
export async function openNavigationWindow({
  rights,
  providers = [],
}: {
  readonly rights?: readonly UserRight[];
  readonly providers?: readonly Provider[];
} = {}) {
  // Which of them a build has is no matter of rights.
  const entries = plannedEntries(plannedTree.filter((entry) => !developer.includes(entry)));
  const allRights = entries.flatMap(({ right }) => right ?? []);
  const given = new Set<string>(rights ?? allRights);
  const user = { userDisplayName: 'Anna Berg', userId: 7, userChatId: 'anna' };
  const provide = <T>(key: T, useValue: object): Provider => ({ provide: key, useValue });
  const window = await openTestWindow([
    navigationServices,
    provide(SettingsStoreService, createTestStore().store),
    provide(RightsService, {
      onRights: new DataEventDispatcher(given),
      hasRight: (right: string) => given.has(right),
    }),
    provide(AccessCheckerService, {
      onReady: new DataEventDispatcher(true),
      isEnabled: () => true,
      hasMinApiVersion: () => true,
    }),
    provide(LoginService, { user: new DataEventDispatcher(user), onBeforeLogout: new EventDispatcher() }),
    provide(CallControlSettingsService, { availableCallDeviceSettings: new DataEventDispatcher() }),
    provide(NotificationService, {}),
    provide(UiModeService, { onUiMode: new DataEventDispatcher('Default') }),
    provide(AppFromUrlOpenerService, {}),
    ...providers,
  ]);
  const known = new Map<string, AppType>(navigationApps.map((type) => [type.name, type]));
  for (const { opens } of entries) {
    if (opens && !known.has(opens)) known.set(opens, appTypeOf(SomeApp, opens));
  }
  window.registry.addAppType(...known.values());
  return { ...window, known };
}
