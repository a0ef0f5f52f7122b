import type { AppType } from '#ui/frame/contract/app-type';
import type { AreaType } from '#ui/frame/contract/view-port';

/** Present in windows that show few apps themselves and hand all others to a main window. */
export abstract class OpenAppInWindowService {
  /** This window opens such apps itself, in that area or in all of them. */
  abstract addAllowedApp(type: AppType, area?: AreaType): void;
  /** Answers whether a main window opens the app, which leaves nothing to do here. */
  abstract openAppInWindow(appId: string, typeName: string, settings: unknown, area: AreaType): boolean;
}
