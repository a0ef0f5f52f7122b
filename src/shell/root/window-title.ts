import { environment } from '#foundation/contract/client';
import type { TranslateService } from '#foundation/contract/texts';
import type { WindowManagementService } from '#host/contract/windows';
import type { TitleInfo } from '#ui/frame/contract/layout';

/** What stands over the window, made of the application's name, a number and the app in the center. */
export class WindowTitleService {
  private customName = '';
  private centerAppName = '';
  private badge = '';

  constructor(
    private readonly texts: TranslateService,
    /** Draws the titles of the desktop application's windows, in the way of each system. */
    private readonly host?: WindowManagementService,
  ) {}

  get windowTitle(): string {
    const name = this.badge + (this.customName || environment.appName);
    return this.centerAppName ? `${name} - ${this.centerAppName}` : name;
  }

  /** From the server's branding; without one, the application has its own name. */
  set customAppName(name: string | undefined) {
    this.customName = name ?? '';
    this.updateBrowserWindowTitle();
  }

  setCenterAppName(title: TitleInfo | undefined): void {
    this.centerAppName = title ? this.texts.getTranslation(title.key, title.args) : '';
    this.updateBrowserWindowTitle();
  }

  setBadgeCount(count: number): void {
    this.badge = count > 0 ? `(${count}) ` : '';
    this.updateBrowserWindowTitle();
  }

  private updateBrowserWindowTitle(): void {
    if (this.host) this.host.setWindowTitle(this.customName || environment.appName, this.centerAppName);
    else document.title = this.windowTitle;
  }
}
