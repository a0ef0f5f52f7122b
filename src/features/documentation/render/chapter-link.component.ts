import { Component, inject } from '@angular/core';
import { ClipboardButtonComponent } from '#ui/forms/shared/clipboard-button.component';
import { AppRef } from '#ui/frame/contract/layout';
import { TranslatePipe } from '#ui/widgets/translate';
import type { ChapterLink } from './chapter-link-popup';

/** The address of a chapter, to send to a colleague. */
@Component({
  selector: 'docu-chapter-link',
  imports: [ClipboardButtonComponent, TranslatePipe],
  host: { class: 'stack' },
  template: `
    <strong>{{ 'documentation.permalink' | translate }}</strong>
    <div class="line">
      <input #field class="input grow" readonly [attr.aria-label]="'documentation.permalink' | translate" [value]="app.appSettings().url" (focus)="field.select()" />
      <clipboard-button [text]="app.appSettings().url" />
    </div>
  `,
  styles: ':host { padding: var(--space-3); }',
})
export class ChapterLinkComponent {
  protected readonly app = inject<AppRef<ChapterLink>>(AppRef);

  constructor() {
    this.app.setLayoutingPreferences({ sizes: [{ width: 360 }] });
  }
}
