import { inject, Pipe, type PipeTransform } from '@angular/core';
import { TranslateService } from '#foundation/contract/texts';
import type { TimelineContainer } from '../contract/timeline';
import { entriesOf } from '../service/containers';

export type Counts = Readonly<Partial<Record<'messages' | 'calls', number>>>;

/** As in "3 messages and 1 call". */
export function countText(texts: TranslateService, counts: Counts): string {
  const parts = Object.entries(counts).flatMap(([what, count]) =>
    count ? [texts.getTranslation(`timeline.count.${what}`, count)] : [],
  );
  return new Intl.ListFormat(texts.getUsedLocale()).format(parts);
}

/** What there is on a day. */
@Pipe({ name: 'contents' })
export class ContentsPipe implements PipeTransform {
  private readonly texts = inject(TranslateService);

  transform(day: TimelineContainer): string {
    const entries = entriesOf([day]);
    const messages = entries.filter(({ type }) => type === 'Chat').length;
    return countText(this.texts, { messages, calls: entries.filter(({ isCall }) => isCall).length });
  }
}
