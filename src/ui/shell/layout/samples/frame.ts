import { Component, computed, inject } from '@angular/core';
import { AppRef, LayoutManager } from '../../contract/layout';
import { TitleBarRef } from '../areas';
import { bannerApp, navigationApp } from './apps';

@Component({ selector: 'sample-area', template: '' })
export class PlainArea {}

@Component({
  selector: 'sample-top-bar',
  host: { class: 'ink' },
  template: `
    <div class="topbar">
      <div class="line">
        <button class="btn btn-icon btn-quiet" type="button" aria-label="Menü" (click)="openNavigation()">
          <i class="icon icon-menu" aria-hidden="true"></i>
        </button>
        <strong>Lena Hartmann</strong>
      </div>
      <span></span>
      <div class="line">
        <button class="btn btn-quiet" type="button" (click)="ring()">Anruf</button>
      </div>
    </div>
  `,
})
export class SampleTopBar {
  private readonly layout = inject(LayoutManager);

  protected openNavigation(): void {
    void this.layout.openApp('Navigation', 'navigation', navigationApp);
  }

  protected ring(): void {
    void this.layout.openApp('PopupImportant', 'call', bannerApp);
  }
}

@Component({
  selector: 'sample-tab-bar',
  template: `
    <div class="window-tabs tabs" role="tablist">
      @for (app of tabs(); track app.appId) {
        <button class="tab" type="button" role="tab" [attr.aria-selected]="app === layout.centerAppRef()" (click)="app.focus()">
          {{ app.titleInfo()?.key }}
        </button>
      }
    </div>
  `,
})
export class SampleTabBar {
  protected readonly layout = inject(LayoutManager);
  protected readonly tabs = computed(() =>
    this.layout.getAllAppRefs('Center').filter((app) => !app.associateOf),
  );
}

@Component({
  selector: 'sample-title-bar',
  host: { class: 'pane-head', '(pointerdown)': "bar.area() === 'Popup' && bar.dragStart($event)" },
  template: `
    <strong class="grow cut">{{ app.titleInfo()?.key }}</strong>
    @if (bar.area() === 'Popup') {
      <button class="btn btn-icon btn-quiet" type="button" aria-label="Schließen" (click)="app.close()">
        <i class="icon icon-close" aria-hidden="true"></i>
      </button>
    }
  `,
})
export class SampleTitleBar {
  protected readonly app = inject(AppRef);
  protected readonly bar = inject(TitleBarRef);
}
