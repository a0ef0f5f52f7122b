import { inject, Pipe, type PipeTransform } from '@angular/core';
import { TranslateService } from '#foundation/contract/texts';
import { exchangedTexts, UsedLanguage } from '../contract/language';
import type { TitleInfo } from '../contract/layout';

/** What an app is called, in the user's language; several apps that share a place are named together. */
@Pipe({ name: 'translateTitle', pure: false })
export class TranslateTitlePipe implements PipeTransform {
  private readonly texts = inject(TranslateService);
  private readonly language = inject(UsedLanguage);

  transform(title: TitleInfo | readonly (TitleInfo | undefined)[] | undefined): string {
    this.language();
    exchangedTexts();
    return [title]
      .flat()
      .flatMap((info) => (info?.key ? this.texts.getTranslation(info.key, info.args) : []))
      .join(' | ');
  }
}
