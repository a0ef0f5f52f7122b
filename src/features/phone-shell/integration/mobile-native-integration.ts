import { getLogger } from '#foundation/contract/logging';
import type { SwipeGesture } from '../bridge/app-bridge';
import type { ErrorReportForShell } from '../contract/native-integration';
import { type IntegrationSurroundings, NativeIntegrationServiceBase } from './native-integration-base';

const log = getLogger('NativeIntegrationService');

/** Inside the app of a phone. */
export class MobileNativeIntegrationService extends NativeIntegrationServiceBase {
  readonly callErrorReportPopup = false;
  readonly useOsCallIntegration;
  private loggingOut = false;

  constructor(around: IntegrationSurroundings) {
    super(around);
    this.useOsCallIntegration = around.app.useOsCallIntegration;
    document.documentElement.classList.add('mobile-native');
  }

  override start(): void {
    super.start();
    const { app, login, setSafeAreaInsets } = this.around;
    this.addEnd(
      app.safeAreaInsets.on(({ left, top, right, bottom }) => {
        log.i(`Insets at ${devicePixelRatio} pixels each`, { left, top, right, bottom })();
        setSafeAreaInsets({
          left: Math.ceil(left),
          top: Math.max(0, Math.ceil(top)),
          right: Math.ceil(right),
          bottom: Math.ceil(bottom),
        });
      }),
      login.onLogout.on(() => void this.logout()),
    );
  }

  /** Two fingers open and close the menu from anywhere. */
  protected override get acceptedSwipeGestures(): readonly SwipeGesture[] {
    return [
      { numFingers: 2, swipeDirection: 'Up' },
      { numFingers: 2, swipeDirection: 'Down' },
    ];
  }

  openErrorReportWindow(report: ErrorReportForShell): Promise<void> {
    return this.around.app.openErrorReportWindow(report);
  }

  async getInitialZoomFactor(): Promise<number> {
    return 1;
  }

  updateBadgeCount(count: number): void {
    this.around.app.setBadgeCount(count);
  }

  debugAction(action: string): Promise<string> {
    return this.around.app.debugAction(action);
  }

  /** The shell forgets the user as well, which may in turn log out the page. */
  private async logout(): Promise<void> {
    if (this.loggingOut) return;
    this.loggingOut = true;
    try {
      await this.around.app.logout();
    } catch (error) {
      log.reason('Logout of the phone', error)();
    } finally {
      this.loggingOut = false;
    }
  }
}
