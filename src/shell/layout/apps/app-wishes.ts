import { signal, type TemplateRef } from '@angular/core';
import { EqualityHelper } from '#foundation/contract/equality';
import {
  AppRef,
  type AppTabInfo,
  type KeepOpenMode,
  type LayoutingPreferences,
  type MenuInfo,
  type StickyDecorator,
  type TitleBarButton,
  type TitleFunctions,
  type TitleInfo,
} from '#ui/frame/contract/layout';

/** What an app has told the layout about itself. */
export abstract class AppWishes<Settings, View> extends AppRef<Settings, View> {
  readonly layoutingPreferences = signal<LayoutingPreferences>({}, { equal: EqualityHelper.equals });
  readonly layoutingImportance = signal(0);
  readonly titleInfo = signal<TitleInfo | undefined>(undefined, { equal: EqualityHelper.equals });
  readonly customTitlebarTemplate = signal<TemplateRef<unknown> | undefined>(undefined);
  readonly additionalButtons = signal<readonly TitleBarButton[]>([]);
  readonly titleFunctions = signal<TitleFunctions>({});
  readonly searchActive = signal(false);
  readonly searchTerm = signal('');
  readonly notificationInfo = signal<AppTabInfo>({ edited: false });
  readonly menuInfo = signal<MenuInfo | undefined>(undefined);
  readonly stickyTop = signal<StickyDecorator | undefined>(undefined);
  readonly stickyBottom = signal<StickyDecorator | undefined>(undefined);

  readonly closeProhibited = signal(false);
  readonly hideSidebars = signal(false);
  readonly fullScreen = signal(false);
  readonly backToTarget = signal<AppRef | (() => void) | undefined>(undefined);
  keepOpen: KeepOpenMode = 'Normal';

  setLayoutingImportance(importance: number): void {
    this.layoutingImportance.set(importance);
  }

  setTitle(key: string, args?: unknown, iconCssClass?: string, jid?: string): void {
    this.titleInfo.set({ key, args, iconCssClass, jid });
  }

  setAdditionalButtons(buttons: readonly TitleBarButton[]): void {
    this.additionalButtons.set(buttons);
  }

  setTitleFunctions(functions: TitleFunctions): void {
    this.titleFunctions.set(functions);
  }

  setAppNotificationInfo(edited: boolean, notificationCount?: number, more?: Partial<AppTabInfo>): void {
    this.notificationInfo.set({ ...more, edited, notificationCount });
  }

  setStickyTop(decorator: StickyDecorator | undefined): void {
    this.stickyTop.set(decorator);
  }

  setStickyBottom(decorator: StickyDecorator | undefined): void {
    this.stickyBottom.set(decorator);
  }

  setKeepOpen(mode: KeepOpenMode): void {
    this.keepOpen = mode;
  }
}
