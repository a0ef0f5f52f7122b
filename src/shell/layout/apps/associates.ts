import { computed, signal, untracked } from '@angular/core';
import { IdGenerator } from '#foundation/contract/formats';
import { getLogger } from '#foundation/contract/logging';
import type {
  Anchor,
  AppRef,
  AppType,
  AssociateOptions,
  AssociateSwitch,
  GivenSettings,
  OfferedAssociate,
  OpenedApp,
} from '#ui/frame/contract/layout';
import type { AreaType } from '#ui/frame/contract/view-port';
import { leaveForeignFullScreen } from '../full-screen';
import type { PopupTracking } from '../popups/tracking';
import type { LayoutState } from '../state/layout-state';
import type { AppRefImpl } from './app-ref';
import { menuSuffix } from './closing';
import type { OwnMenuInfo } from './menu-info';
import type { Opening } from './opening';

const log = getLogger('LayoutManager');

export interface AssociateInfo<S, V> extends AssociateOptions {
  /** Absent for what belongs to no app, such as a popup of the tab bar. */
  readonly ownerId: string | undefined;
  /** Follows the owner's id, unless the app is standalone; a new one when absent. */
  readonly subId?: string;
  readonly type: AppType<S, V>;
  readonly settings?: GivenSettings<S>;
  readonly area: AreaType;
  /** What a popup opens beside. */
  readonly anchor?: Anchor;
}

/** Apps that are opened on behalf of others: popups, menus, side panels. */
export class Associates {
  private readonly offers = signal<readonly (AssociateSwitch & { readonly owner: AppRef })[]>([]);

  constructor(
    private readonly state: LayoutState,
    private readonly opening: Opening,
    private readonly popups: PopupTracking,
  ) {}

  async open<S, V>(associate: AssociateInfo<S, V>): Promise<OpenedApp<S, V>> {
    const { anchor, area, keepFocus, settings, standalone, type } = associate;
    const ownerId = associate.ownerId && this.state.placedAppId(associate.ownerId);
    const subId = associate.subId ?? `${IdGenerator.createId()}`;
    const appId = ownerId && !standalone ? associateId(ownerId, subId) : subId;
    if (ownerId && !untracked(() => this.state.getAppRef(ownerId))) {
      log.w(`Can't add associate '${appId}' to unknown app with appId '${ownerId}'`)();
      return undefined;
    }
    if (area === 'Popup') leaveForeignFullScreen();
    this.popups.setAnchor(appId, anchor);
    const app = { appId, type, settings, area, associateOf: ownerId, standalone, keepFocus };
    const opened = await this.opening.open(app);
    if (!opened) this.popups.forget(appId);
    return opened;
  }

  get(ownerId: string, subId: string): AppRefImpl | undefined {
    const owner = this.state.placedAppId(ownerId);
    return this.state.getAppRef(associateId(owner, subId)) ?? this.state.getAppRef(subId);
  }

  async openMenu(ownerId: string, anchor: Anchor): Promise<OpenedApp<unknown>> {
    const owner = untracked(() => this.state.getAppRef(ownerId));
    const menu = owner && (untracked(owner.menuInfo) as OwnMenuInfo<unknown> | undefined);
    if (!menu) {
      const reason = !ownerId
        ? 'No app appId given.'
        : `App with appId ${ownerId} ${owner ? 'does not support menus' : 'not registered'}`;
      log.e(`Can't open menu. ${reason}`)();
      return undefined;
    }
    const { menuSettings: settings, menuType: type } = menu;
    const open = untracked(() => this.state.getAppRef(ownerId + menuSuffix));
    if (open) return open;
    const opened = await this.open({
      ownerId,
      subId: menuSuffix.slice(1),
      type,
      settings,
      area: 'Popup',
      anchor,
    });
    if (opened) bindMenu(menu, opened);
    return opened;
  }

  offer<S>(
    owner: AppRefImpl,
    { area, iconCssClass, label, settings, subId, type }: OfferedAssociate<S>,
  ): void {
    const appId = associateId(owner.appId, subId);
    if (untracked(this.offers).some((other) => other.appId === appId)) return;
    const isOpen = computed(() => !!this.state.getAppRef(appId));
    const click = () => {
      const open = untracked(() => this.state.getAppRef(appId));
      if (open) open.closeByUser();
      else void this.open({ ownerId: owner.appId, subId, type, settings, area });
    };
    const offered = { owner, appId, label, iconCssClass, isOpen, click };
    this.offers.update((offers) => [...offers, offered]);
    owner.onClose(() => this.offers.update((offers) => offers.filter((other) => other !== offered)));
  }

  switches(): readonly AssociateSwitch[] {
    const centerAppId = this.state.results.centerAppId();
    return this.offers().filter(({ owner }) => owner.appId === centerAppId);
  }
}

const associateId = (ownerId: string, subId: string) => `${ownerId}-${subId}`;

/** Tells the owner's menu button when the menu comes and goes. */
export function bindMenu(menu: OwnMenuInfo<unknown>, opened: AppRef): void {
  menu.menuActive.set(true);
  menu.options.onCreate?.(opened);
  opened.onClose(() => {
    menu.menuActive.set(false);
    menu.options.onClose?.();
  });
}
