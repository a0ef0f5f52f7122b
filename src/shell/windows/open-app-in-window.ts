import { getLogger } from '#foundation/contract/logging';
import { describeService, oneWay } from '#foundation/contract/messaging';
import type { AppType, LayoutManager } from '#ui/frame/contract/layout';
import type { TypeRegistryService } from '#ui/frame/contract/type-registry';
import type { AreaType } from '#ui/frame/contract/view-port';
import { OpenAppInWindowService } from '../contract/other-windows';

const log = getLogger('OpenAppInWindowService');

/** The side of the main windows, which open every app. */
export abstract class AppReceiver {
  abstract openApp(appId: string, typeName: string, settings: unknown, area: AreaType): void;
}

export const appReceiverDescription = describeService(AppReceiver, 'openApp', { openApp: oneWay() });

export class AppReceiverImpl extends AppReceiver {
  constructor(
    private readonly layout: LayoutManager,
    private readonly registry: TypeRegistryService,
  ) {
    super();
  }

  async openApp(appId: string, typeName: string, settings: unknown, area: AreaType): Promise<void> {
    await this.layout.awaitFullyLoaded();
    const type = this.registry.getAppType(typeName);
    if (type) await this.layout.openApp(area, appId, type, settings);
    else log.w(`Another window wants the unknown app ${typeName}`)();
  }
}

/** Hands over to a main window what a smaller window does not show itself. */
export class OpenAppInWindowServiceImpl extends OpenAppInWindowService {
  private readonly allowedApps = new Map<string, Set<AreaType | undefined>>();

  constructor(private readonly mainWindow: AppReceiver) {
    super();
  }

  addAllowedApp({ name }: AppType, area?: AreaType): void {
    const areas = this.allowedApps.get(name) ?? new Set();
    this.allowedApps.set(name, areas.add(area));
  }

  openAppInWindow(appId: string, typeName: string, settings: unknown, area: AreaType): boolean {
    const areas = this.allowedApps.get(typeName);
    if (areas?.has(area) || areas?.has(undefined)) return false;
    this.mainWindow.openApp(appId, typeName, settings, area);
    return true;
  }
}
