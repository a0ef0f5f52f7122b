import { Component, inject } from '@angular/core';
import { AppRef } from '#ui/frame/contract/layout';
import { TranslatePipe } from '#ui/widgets/translate';
import type { ScreenChoice } from './choose-desktop-media';

/** Shows every screen and window of this computer, to choose what a call shows. */
@Component({
  selector: 'screen-choice',
  imports: [TranslatePipe],
  template: `
    @for (source of app.appSettings().sources; track source.id) {
      <button type="button" [title]="source.name" (click)="choose(source.id)">
        <img class="picture" [src]="source.thumbnailUrl" alt="" />
        <span class="name">
          @if (source.appIconUrl; as icon) { <img [src]="icon" alt="" /> }
          <span class="cut">{{
            source.name === 'Entire Screen' ? ('desktop.capturer.fullscreen' | translate) : source.name
          }}</span>
        </span>
      </button>
    }
  `,
  styleUrl: './screen-choice.component.css',
})
export class ScreenChoiceComponent {
  protected readonly app: AppRef<ScreenChoice> = inject(AppRef);

  constructor() {
    this.app.setTitle('webrtc.screenChoice.title', undefined, 'icon-screen');
    this.app.setLayoutingPreferences({
      sizes: [{ width: 640 }],
      maxHeight: 640,
      preferPopupPlacement: ['Centered'],
    });
  }

  protected choose(chosenId: string): void {
    this.app.appSettings.update((settings) => ({ ...settings, chosenId }));
    this.app.close();
  }
}
