import { computed, Injectable, inject, untracked } from '@angular/core';
import type { EntityId } from '#api/messages/envelope';
import { notificationAreaApp } from '#features/call-screens/contract/apps';
import { roomsApp } from '#features/people/contract/apps';
import { quickBarSetting } from '#features/settings/contract/quick-bar-settings';
import { callHistoryApp, renewTimelineSettings } from '#features/timeline/contract/apps';
import { TimelineOpenService, type TimelineSettings, timelineApp } from '#features/timeline/contract/open';
import { getLogger } from '#foundation/contract/logging';
import type { EntityAppSettings } from '#ui/forms/contract/entity-screen';
import { ListDetailSettings } from '#ui/forms/contract/list-details';
import { type AppRef, LayoutManager } from '#ui/frame/contract/layout';
import { NotificationService } from '#ui/frame/contract/notifications';
import { RightsService } from '#ui/frame/contract/rights';
import { injectSetting } from '#ui/frame/contract/settings-store';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { TypeRegistryService } from '#ui/frame/contract/type-registry';
import { ZoomService } from '#ui/frame/contract/zoom';
import { similarSettings } from '../../layout/apps/settings';
import { injectUsefulApps, sideBarApps } from '../side-bars/side-bar-apps';
import { type CustomLayout, customLayoutsInfo, isValidLabel, type StoredApp } from './custom-layout';
import { chatPreset, type Preset, presets } from './presets';

type SideBar = 'LeftBar' | 'RightBar';

const log = getLogger('CustomLayoutService');

const timelines: readonly string[] = [timelineApp.name, callHistoryApp.name];
const settingsOf = ({ type, settings }: StoredApp) =>
  settings && timelines.includes(type) ? renewTimelineSettings(settings as TimelineSettings) : settings;

/** An entry that is open beside its list belongs to what the list shows. */
const selectionOf = (settings: unknown) =>
  (settings as Partial<EntityAppSettings> | undefined)?.listDetailSettings?.selectedIds ?? [];

function withSelection(settings: unknown, selectedIds: readonly EntityId[] | undefined): EntityAppSettings {
  const ofList = settings as EntityAppSettings;
  return { ...ofList, listDetailSettings: { ...ofList.listDetailSettings, selectedIds } };
}

/** Keeps arrangements of the window under names, and brings them back. */
@Injectable()
export class CustomLayoutService {
  private readonly layout = inject(LayoutManager);
  private readonly registry = inject(TypeRegistryService);
  private readonly rights = inject(RightsService);
  private readonly notifications = inject(NotificationService);
  private readonly timelines = inject(TimelineOpenService, { optional: true });
  private readonly zoom = inject(ZoomService, { optional: true });
  private readonly setting = injectSetting(customLayoutsInfo);
  private readonly usefulApps = injectUsefulApps();
  private readonly offersChat = quickBarSetting('sidebarChat');
  private readonly offersRooms = quickBarSetting('sidebarChatRooms');

  readonly layouts = dataEventToSignal(this.setting);
  readonly current = computed(() => this.layouts().find((layout) => this.isOpenCustomLayout(layout)));

  /** False for a name that is empty or taken, and when the server refuses. */
  async saveCustomLayout(label: string, icon: string): Promise<boolean> {
    const layout = { label: label.trim(), icon, ...untracked(() => this.arrangement()) };
    let valid = false;
    const kept = await this.keep((layouts) => {
      valid = isValidLabel(label, layouts);
      return valid ? [...layouts, layout] : layouts;
    });
    return kept && valid;
  }

  /** Puts the window as it is now in place of what was kept. */
  overwrite(label: string): Promise<void> {
    return this.change(
      label,
      untracked(() => this.arrangement()),
    );
  }

  async change(label: string, changes: Partial<CustomLayout>): Promise<void> {
    await this.keep((layouts) =>
      layouts.map((layout) => (layout.label === label ? { ...layout, ...changes } : layout)),
    );
  }

  async remove(label: string): Promise<void> {
    await this.keep((layouts) => layouts.filter((layout) => layout.label !== label));
  }

  /** By one place, towards the start or the end. */
  async move(label: string, by: -1 | 1): Promise<void> {
    await this.keep((layouts) => {
      const at = layouts.findIndex((layout) => layout.label === label);
      const moved = layouts[at];
      if (!moved || !layouts[at + by]) return layouts;
      return layouts.toSpliced(at, 1).toSpliced(at + by, 0, moved);
    });
  }

  async open({ label, leftBarApps, rightBarApps, centerApp, zoom }: CustomLayout): Promise<void> {
    log.i(`Opening the layout ${label}`)();
    this.layout.closeAllPopups();
    if (zoom) this.zoom?.zoomTo(zoom);
    await this.loadCustomLayoutApps('LeftBar', leftBarApps);
    await this.loadCustomLayoutApps('RightBar', rightBarApps);
    if (centerApp) await this.loadCustomLayoutCenterApp(centerApp);
  }

  /** Those whose apps exist here. */
  offeredPresets(): readonly Preset[] {
    if (!this.timelines) return [];
    return presets.filter(
      (preset) => this.appsOf(preset).length && (preset !== chatPreset || this.offersChat()),
    );
  }

  isPresetOpen(preset: Preset): boolean {
    return this.shows('LeftBar', this.appsOf(preset));
  }

  async openPreset(preset: Preset): Promise<void> {
    this.layout.closeAllPopups();
    await this.loadCustomLayoutApps('LeftBar', this.appsOf(preset));
    for (const app of untracked(() => this.layout.getAllAppRefs('RightBar'))) {
      const { name } = app.appType;
      const isInTheWay = preset.clearsRightBar && name !== notificationAreaApp.name;
      // The center shows the calls too.
      if (isInTheWay || name === callHistoryApp.name) app.closeByUser();
    }
    if (this.timelines) await preset.openCenter(this.timelines);
  }

  private async keep(
    change: (layouts: readonly CustomLayout[]) => readonly CustomLayout[],
  ): Promise<boolean> {
    try {
      await this.setting.update(change);
      return true;
    } catch (error) {
      this.notifications.publishError(error, { key: 'generic.save.fail' });
      return false;
    }
  }

  private appsOf({ leftBarApps }: Preset): readonly StoredApp[] {
    return leftBarApps
      .filter(({ id, type, right }) => {
        const isWanted = type !== roomsApp || this.offersRooms();
        const isBesideCenter = sideBarApps.some(({ appId }) => appId === id);
        if (isBesideCenter && !this.usefulApps().some(({ appId }) => appId === id)) return false;
        return isWanted && !!this.registry.getAppType(type.name) && (!right || this.rights.hasRight(right));
      })
      .map(({ id, type }) => ({ id, type: type.name }));
  }

  private arrangement(): Omit<CustomLayout, 'label' | 'icon' | 'hidden'> {
    const bar = (area: SideBar) =>
      this.ownApps(area).map(({ appId, appType }) => ({ id: appId, type: appType.name }));
    return {
      ...(this.zoom?.supported && { zoom: this.zoom.zoomFactor.value }),
      leftBarApps: bar('LeftBar'),
      rightBarApps: bar('RightBar'),
      centerApp: this.centerApp(),
    };
  }

  private centerApp(): StoredApp | undefined {
    const center = this.rootOf(this.layout.centerAppRef());
    if (!center) return undefined;
    const settings = center.appSettings();
    const selectedIds = selectionOf(center.getAssociateAppRef('details')?.appSettings());
    return {
      id: center.appId,
      type: center.appType.name,
      settings: selectedIds.length ? withSelection(settings, selectedIds) : settings,
    };
  }

  private isOpenCustomLayout({ leftBarApps, rightBarApps, centerApp }: CustomLayout): boolean {
    const center = this.centerApp();
    const type = center && this.registry.getAppType(center.type);
    return (
      !!type &&
      center.type === centerApp?.type &&
      similarSettings(type, center.settings, settingsOf(centerApp)) &&
      this.shows('LeftBar', leftBarApps) &&
      this.shows('RightBar', rightBarApps)
    );
  }

  private shows(area: SideBar, apps: readonly StoredApp[]): boolean {
    const open = new Set(this.ownApps(area).map(({ appId }) => appId));
    const known = this.known(apps);
    return open.size === known.length && known.every(({ id }) => open.has(id));
  }

  /** One kept in a browser may have a side bar that the desktop application shows in a window of its own. */
  private known(apps: readonly StoredApp[]): readonly StoredApp[] {
    const isElsewhere = !sideBarApps.some(({ type }) => type.name === notificationAreaApp.name);
    return apps.filter(({ type }) => !isElsewhere || type !== notificationAreaApp.name);
  }

  /** Without those that belong to another app and come and go with it. */
  private ownApps(area: SideBar): readonly AppRef[] {
    return this.layout.getAllAppRefs(area).filter(({ associateOf }) => !associateOf);
  }

  private rootOf(app: AppRef | undefined): AppRef | undefined {
    const owner = app?.associateOf ? this.layout.getAppRef(app.associateOf) : undefined;
    return owner ? this.rootOf(owner) : app;
  }

  private async loadCustomLayoutApps(area: SideBar, apps: readonly StoredApp[]): Promise<void> {
    const wanted = this.known(apps).flatMap((app) => {
      const type = this.registry.getAppType(app.type);
      if (!type) return [];
      const open = untracked(() => this.layout.getAppRefsByType(type)).filter(({ inlineApp }) => !inlineApp);
      return [{ id: app.id, type, kept: open.length === 1 ? open[0]?.appId : undefined }];
    });
    const kept = new Set(wanted.map((app) => app.kept));
    for (const app of untracked(() => this.layout.getAllAppRefs(area))) {
      if (!kept.has(app.appId)) app.closeByUser();
    }
    for (const app of wanted) if (!app.kept) await this.layout.openApp(area, app.id, app.type);
  }

  private async loadCustomLayoutCenterApp(app: StoredApp): Promise<void> {
    const { id, type: name } = app;
    const settings = settingsOf(app);
    const type = this.registry.getAppType(name);
    if (!type) return;
    const selectedIds = selectionOf(settings);
    const unselected = selectedIds.length ? withSelection(settings, undefined) : settings;
    const list = await this.layout.openOrFocus('Center', this.freeId(id), type, unselected);
    if (!list || !selectedIds.length) return;
    const form = {
      ...(settings as EntityAppSettings),
      listDetailSettings: ListDetailSettings.details(selectedIds),
    };
    // Whoever is changing another entry there is asked, and may stay.
    if (list.getAssociateAppRef('details')?.closeByUser() ?? true)
      await list.openAssociateApp('Center', 'details', type, form);
  }

  /** Somebody works in the app that has the id by now. */
  private freeId(id: string): string {
    const isTaken = (candidate: string) => !!untracked(() => this.layout.getAppRef(candidate));
    let free = id;
    for (let count = 1; isTaken(free); count++) free = `${id}-${count}`;
    return free;
  }
}
