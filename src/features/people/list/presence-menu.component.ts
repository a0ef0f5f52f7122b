import { Component, computed, inject } from '@angular/core';
import { bindPart, bindStored } from '#features/settings/shared/binding';
import {
  namedOptions,
  SettingChoiceComponent,
  SettingSwitchComponent,
} from '#features/settings/shared/setting-controls.component';
import { AppRef } from '#ui/frame/contract/layout';
import { NavigationService } from '#ui/frame/contract/navigation';
import { RightsService } from '#ui/frame/contract/rights';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import type { PresenceMenuSettings } from '../contract/apps';
import { presenceFilters } from '../contract/filter-settings';
import { groupTexts } from '../contract/groups';
import { PresenceService } from '../contract/presence';

/** Whom a presence list shows, and how. */
@Component({
  selector: 'presence-app-menu',
  imports: [SettingChoiceComponent, SettingSwitchComponent],
  template: `
    @if (hasChatUser()) {
      <setting-choice label="presence.menu.persons" [options]="persons" [binding]="presenceOnlineFilter" />
    }
    <setting-choice label="presence.menu.routes" [options]="routes" [binding]="routePresenceFilter" />
    @if (routePresenceFilter.value() !== 'None') {
      <setting-choice label="presence.menu.routeStatus" [options]="routeStates" [binding]="routeOnlineFilter" />
    }
    <setting-switch label="presence.menu.own" [binding]="showOwnPresence" />
    @if (isSidebar) {
      @if (rights.hasRight('XmppSend')) {
        <setting-switch label="presence.menu.recents" [binding]="showRecents" />
      }
    } @else {
      <setting-choice label="presence.menu.view" [options]="views" [binding]="viewMode" />
    }
    @if (groups().length) {
      <setting-choice label="presence.menu.group" [options]="groups()" [binding]="groupFilter" />
    }
  `,
  styles: ':host { display: block; padding: 0 var(--space-4); }',
})
export class PresenceAppMenuComponent {
  private readonly app = inject<AppRef<PresenceMenuSettings>>(AppRef);
  private readonly type = this.app.appSettings().type;
  protected readonly isSidebar = this.type === 'Sidebar';
  protected readonly rights = inject(RightsService);
  protected readonly hasChatUser = inject(NavigationService).hasChatUser;
  private readonly filter = bindStored(presenceFilters[this.type]);

  protected readonly showOwnPresence = bindPart(this.filter, 'showOwnPresence');
  protected readonly showRecents = bindPart(this.filter, 'showRecents');
  protected readonly viewMode = bindPart(this.filter, 'viewMode');
  protected readonly groupFilter = bindPart(this.filter, 'groupFilter');
  protected readonly presenceOnlineFilter = bindPart(this.filter, 'presenceOnlineFilter');
  protected readonly routePresenceFilter = bindPart(this.filter, 'routePresenceFilter');
  protected readonly routeOnlineFilter = bindPart(this.filter, 'routeOnlineFilter');

  protected readonly views = namedOptions('presence.view', 'Cards', 'Small', 'Details', 'Table');
  protected readonly persons = namedOptions(
    'presence.online',
    'All',
    'Online',
    'ChatOnline',
    'UnreadMessages',
  );
  protected readonly routes = namedOptions('presence.routes', 'None', 'Own', 'All');
  protected readonly routeStates = namedOptions('presence.routeOnline', 'All', 'Online', 'OnlineDnd');
  private readonly list = dataEventToSignal(inject(PresenceService).onPresenceContactList);
  protected readonly groups = computed(() => {
    const names =
      this.list()?.groups.map(({ name }) => ({ value: name, labelKey: groupTexts.get(name), label: name })) ??
      [];
    return names.length ? [{ value: undefined, labelKey: 'presence.menu.group.all' }, ...names] : [];
  });

  constructor() {
    this.app.setTitle('app.presence.menu', undefined, 'icon-filter');
    this.app.setLayoutingPreferences({ sizes: [{ width: 340 }] });
  }
}
