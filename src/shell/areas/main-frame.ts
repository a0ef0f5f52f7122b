import { effect, Injectable, inject } from '@angular/core';
import { WindowHelper } from '#foundation/contract/windows';
import { TypeRegistryService } from '#ui/frame/contract/type-registry';
import { sizeForFingers } from '#ui/frame/shared/density';
import { mediaSignal, rem } from '#ui/widgets/media';
import { LayoutManagerImpl } from '../layout/layout-manager';
import { defaultLayoutParameters } from '../layout/parameters';
import { frameApps } from './apps';
import { type FrameArea, frameOf } from './areas';
import { BarContents } from './bar-contents';

const areas: readonly FrameArea[] = [
  'TopBar',
  'LeftBar',
  'TabBar',
  'Center',
  'RightBar',
  'Popup',
  'PopupImportant',
  'Navigation',
  'BottomBar',
];

/** The bars of a main window, and what always stands in them. */
@Injectable()
export class MainFrame {
  private readonly layout = inject(LayoutManagerImpl);
  private readonly contents = inject(BarContents);
  private readonly topBar = this.contents.topBar;

  constructor() {
    inject(TypeRegistryService).addAppType(...frameApps, ...this.topBar.map(({ type }) => type));
    sizeForFingers();
    const isTouch = mediaSignal('(pointer: coarse)');
    const { parameters } = this.layout.state;
    // Names keep their room beside larger buttons, and in larger letters.
    effect(() => {
      const sidebarMinWidth = isTouch() || rem() > 16 ? 340 : defaultLayoutParameters.sidebarMinWidth;
      // In a low window, its icons have to do.
      const most = this.layout.viewPortInfo().windowHeight / 5;
      const bottomBarHeight = Math.max(defaultLayoutParameters.bottomBarHeight, Math.min(4 * rem(), most));
      parameters.update((current) => ({ ...current, sidebarMinWidth, bottomBarHeight }));
    });
  }

  async show(): Promise<void> {
    const { showMinMaxButtons, titlebarHidden } = WindowHelper;
    // Buttons that we draw ourselves stand in the top bar; those of the system need a strip of their own.
    if (titlebarHidden && !showMinMaxButtons) await this.layout.addArea(frameOf('WindowBar'));
    for (const area of areas) {
      if (area !== 'BottomBar' || this.contents.bottomBar.length) await this.layout.addArea(frameOf(area));
    }
    // What came last stands at the right end, so none comes before all are there. Whoever opens them learns of a failure.
    await Promise.allSettled(this.topBar.map(({ type }) => type.load()));
    // One after the other, as they stand in the order in which they came.
    for (const { appId, type } of this.topBar) await this.layout.openApp('TopBar', appId, type);
  }
}
