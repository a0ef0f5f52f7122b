import { inject, Pipe, type PipeTransform } from '@angular/core';
import { TranslateService } from '#foundation/contract/texts';
import { exchangedTexts, UsedLanguage } from '#ui/frame/contract/language';

/** The text for a key in a template: `{{ 'call.hold' | translate: name }}`. */
@Pipe({ name: 'translate', pure: false }) // not pure, so that other texts show at once
export class TranslatePipe implements PipeTransform {
  private readonly texts = inject(TranslateService);
  private readonly language = inject(UsedLanguage);

  private last: readonly unknown[] = [];
  private text = '';

  transform(key: string, ...args: readonly unknown[]): string {
    const asked = [this.language(), exchangedTexts(), key, ...args];
    if (asked.length !== this.last.length || asked.some((value, i) => value !== this.last[i])) {
      this.last = asked;
      this.text = this.texts.getTranslation(key, args);
    }
    return this.text;
  }
}
