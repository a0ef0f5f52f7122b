import { Component, inject, signal } from '@angular/core';
import { AppRef } from '#ui/frame/contract/layout';
import { cardApp, type RoomSettings } from './apps';
import { RoomInputComponent } from './room-input';

/** A conversation with a footer that stays, and buttons that open popups from every edge. */
@Component({
  selector: 'sample-room',
  template: `
    <div class="line">
      <button class="btn" type="button" #left (click)="show(left, 'links')">Links</button>
      <span class="grow"></span>
      <button class="btn" type="button" (click)="showDialog()">Fenster</button>
      <button class="btn" type="button" (click)="app.fullScreen.set(!app.fullScreen())">Vollbild</button>
      <button class="btn" type="button" (click)="showDetails()">Einzelheiten</button>
      <button class="btn" type="button" #right (click)="show(right, 'rechts')">Rechts</button>
    </div>
    @for (line of lines; track line) {
      <p>{{ app.appSettings().name }}, Beitrag {{ line }}</p>
    }
    <button class="btn" type="button" #bottom (click)="show(bottom, 'unten')">Unten</button>
  `,
  styles: ':host { padding: var(--space-4) } p { padding: var(--space-2) 0 }',
})
export class RoomApp {
  protected readonly app: AppRef<RoomSettings> = inject(AppRef);
  protected readonly lines = Array.from({ length: 40 }, (_, i) => i + 1);

  constructor() {
    this.app.setTitle(this.app.appSettings().name);
    this.app.setStickyBottom({
      stickyType: RoomInputComponent,
      stickyHeightByLayoutType: signal({ Small: 64, Medium: 64, Large: 64 }),
    });
  }

  /** Opened by hand, so a second click on the button closes it again. */
  protected show(anchor: HTMLElement, where: string): void {
    const open = this.app.getAssociateAppRef(where);
    if (open) open.close();
    else
      void this.app.openAssociatePopup(anchor, where, cardApp, { text: `Ein Popup, das ${where} aufgeht` });
  }

  /** Stands beside the room where there is room, and in its place elsewhere. */
  protected showDetails(): void {
    const text = `Einzelheiten zu ${this.app.appSettings().name}`;
    void this.app.openAssociateApp('Center', 'details', cardApp, { title: 'Einzelheiten', text });
  }

  protected showDialog(): void {
    const text = 'Am Titel lässt es sich verschieben.';
    void this.app.openAssociatePopup(undefined, 'dialog', cardApp, { title: 'Eigenes Fenster', text });
  }
}
