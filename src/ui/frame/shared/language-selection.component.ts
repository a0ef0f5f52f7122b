import { Component, inject } from '@angular/core';
import { type Language, TranslateService } from '#foundation/contract/texts';
import { TranslatePipe } from '#ui/widgets/translate';

const languages: readonly { readonly id: Language; readonly name: string }[] = [
  { id: 'de', name: 'Deutsch' },
  { id: 'en', name: 'English' },
];

/** Each language by its own name, so that people find theirs. */
@Component({
  selector: 'language-selection',
  imports: [TranslatePipe],
  template: `
    <fieldset class="segments" [attr.aria-label]="'welcome.screen.language.2' | translate">
      @for (language of languages; track language.id) {
        <button
          type="button"
          [lang]="language.id"
          [attr.aria-pressed]="language.id === texts.usedLanguage"
          (click)="texts.switchLanguage(language.id)"
        >
          {{ language.name }}
        </button>
      }
    </fieldset>
  `,
})
export class LanguageSelectionComponent {
  protected readonly texts = inject(TranslateService);
  protected readonly languages = languages;
}
