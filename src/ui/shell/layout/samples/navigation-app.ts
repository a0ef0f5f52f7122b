import { Component, inject } from '@angular/core';
import { AppRef } from '../../contract/layout';
import { cardApp } from './apps';

@Component({
  selector: 'sample-navigation',
  template: `
    <div class="menu">
      <button class="menu-item" type="button" #item (click)="open(item)">Popup aus dem Menü</button>
      <button class="menu-item" type="button" (click)="app.close()">Schließen</button>
    </div>
  `,
})
export class NavigationApp {
  protected readonly app = inject(AppRef);

  protected open(anchor: HTMLElement): void {
    void this.app.openAssociatePopup(anchor, 'card', cardApp, { text: 'Liegt über dem Menü' });
  }
}
