import { SettableDataEventDispatcher } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import { PromiseHelper } from '#foundation/contract/promises';
import { TranslationScope } from '#foundation/contract/texts';
import { MobileNativeHelper } from '#foundation/platform/shell';
import { NativeIntegrationServiceBase } from './native-integration-base';

const log = getLogger('NativeIntegrationService');

/** For developers: a browser that plays a phone, with `?translationScope=nativeIos` or `nativeAndroid`. */
export class EmulatedNativeIntegrationService extends NativeIntegrationServiceBase {
  readonly callErrorReportPopup = true;
  readonly useOsCallIntegration = new SettableDataEventDispatcher<boolean>(undefined, true, false);

  override start(): void {
    super.start();
    if (MobileNativeHelper.noInsets) return;
    const side = TranslationScope.translationScope === 'nativeIos' ? 0 : 30;
    this.around.setSafeAreaInsets({ left: side, top: 49, right: side, bottom: 12 });
  }

  protected override newUserLogin(userName: string): void {
    log.i(`Login ${userName}`)();
  }

  async openErrorReportWindow(): Promise<void> {}

  async getInitialZoomFactor(): Promise<number> {
    await PromiseHelper.delay(100);
    return 1.2;
  }

  updateBadgeCount(count: number): void {
    document.title = `${document.title.replace(/ \(\d+\)$/, '')} (${count})`;
  }

  async debugAction(): Promise<string> {
    return 'fake action result';
  }
}
