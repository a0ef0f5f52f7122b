import { Component, inject } from '@angular/core';
import { sessionTexts } from '#assets/i18n/texts';
import { type LoadedTranslateService, TranslateService } from '#foundation/contract/texts';
import { TypeRegistryService } from '#ui/frame/contract/type-registry';
import { frameApps } from '../../areas/apps';
import { BarContents } from '../../areas/bar-contents';
import { MainFrame } from '../../areas/main-frame';
import { frameServices } from '../../areas/provide';
import { LayoutManagerImpl } from '../layout-manager';
import { LayoutManagerComponent } from '../layout-manager.component';
import { layoutServices } from '../provide';
import { cardApp, roomApp, roomListApp, sampleApps } from './apps';
import { MeasureComponent } from './measure';

/** Only what needs no login. */
const contents: BarContents = {
  topBar: new BarContents().topBar.filter(({ type }) => frameApps.includes(type)),
  bottomBar: [],
};

/** For developers: a main window with apps in all places, to try the layout by hand. */
@Component({
  selector: 'layout-samples',
  imports: [LayoutManagerComponent, MeasureComponent],
  providers: [layoutServices, frameServices, { provide: BarContents, useValue: contents }],
  template: '<layout-manager /><sample-measure />',
})
export class LayoutSamplesComponent {
  private readonly texts = inject(TranslateService) as LoadedTranslateService;

  constructor() {
    inject(TypeRegistryService).addAppType(...sampleApps);
    void this.open(inject(LayoutManagerImpl), inject(MainFrame));
  }

  private async open(layout: LayoutManagerImpl, frame: MainFrame): Promise<void> {
    await this.texts.addTexts(sessionTexts);
    void frame.show();
    void layout.openApp('LeftBar', 'rooms', roomListApp);
    void layout.openApp('RightBar', 'about', cardApp, { title: 'Über den Raum', text: 'Eine Seitenleiste' });
    void layout.openApp('Center', 'room-Kantine', roomApp, { name: 'Kantine' });
  }
}
