import { Component, inject } from '@angular/core';
import { TypeRegistryService } from '../../contract/type-registry';
import { LayoutManagerImpl } from '../layout-manager';
import { LayoutManagerComponent } from '../layout-manager.component';
import { layoutServices } from '../provide';
import { cardApp, roomApp, roomListApp, sampleApps } from './apps';
import { PlainArea, SampleTabBar, SampleTitleBar, SampleTopBar } from './frame';

/** For developers: a small window with apps in all places, to try the layout by hand. */
@Component({
  selector: 'layout-samples',
  imports: [LayoutManagerComponent],
  providers: [layoutServices],
  template: '<layout-manager />',
})
export class LayoutSamplesComponent {
  constructor() {
    inject(TypeRegistryService).addAppType(...sampleApps);
    const layout = inject(LayoutManagerImpl);
    const titleBar = SampleTitleBar;
    void layout.addArea({ id: 'top', areaType: 'TopBar', component: SampleTopBar });
    void layout.addArea({ id: 'left', areaType: 'LeftBar', component: PlainArea, titleBar });
    void layout.addArea({ id: 'tabs', areaType: 'TabBar', component: SampleTabBar });
    void layout.addArea({ id: 'center', areaType: 'Center', component: PlainArea });
    void layout.addArea({ id: 'right', areaType: 'RightBar', component: PlainArea, titleBar });
    void layout.addArea({ id: 'navigation', areaType: 'Navigation', component: PlainArea });
    void layout.addArea({ id: 'popups', areaType: 'Popup', component: PlainArea, titleBar });
    void layout.addArea({ id: 'notices', areaType: 'PopupImportant', component: PlainArea });

    void layout.openApp('LeftBar', 'rooms', roomListApp);
    void layout.openApp('RightBar', 'about', cardApp, { title: 'Über den Raum', text: 'Eine Seitenleiste' });
    void layout.openApp('Center', 'room-Kantine', roomApp, { name: 'Kantine' });
  }
}
