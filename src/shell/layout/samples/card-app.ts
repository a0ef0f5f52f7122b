import { Component, inject, signal } from '@angular/core';
import { AppRef } from '#ui/frame/contract/layout';
import { type CardSettings, cardApp } from './apps';

/** A popup; with a title it is a window of its own that stays until it is closed. */
@Component({
  selector: 'sample-card',
  template: `
    <p>{{ app.appSettings().text }}</p>
    @for (line of lines(); track line) {
      <p>Zeile {{ line }}</p>
    }
    <div class="line">
      <button class="btn" type="button" (click)="grow()">Mehr</button>
      <button class="btn" type="button" #button (click)="openNext(button)">Weiteres</button>
    </div>
  `,
  styles: ':host { padding: var(--space-4) }',
})
export class CardApp {
  protected readonly app: AppRef<CardSettings> = inject(AppRef);
  protected readonly lines = signal<readonly number[]>([]);

  constructor() {
    const { title } = this.app.appSettings();
    if (title) this.app.setTitle(title);
    this.app.setLayoutingPreferences({
      sizes: [{ width: 260 }],
      preferPopupPlacement: title ? ['Centered'] : undefined,
    });
  }

  protected grow(): void {
    this.lines.update((lines) => [...lines, lines.length + 1, lines.length + 2, lines.length + 3]);
  }

  protected openNext(anchor: HTMLElement): void {
    void this.app.openAssociatePopup(anchor, 'next', cardApp, { text: 'Von einem Popup aus geöffnet' });
  }
}
