import { expect, it } from 'vitest';
import { DataEventDispatcher } from '#foundation/contract/events';
import type { Language } from '#foundation/contract/texts';
import { TranslationImpl } from './texts';

it('speaks English until the windows say what they speak, and fills in values', () => {
  const language = new DataEventDispatcher<Language>();
  const texts = new TranslationImpl(language, 'Linnet');
  const titles = () => (['Call', 'Tq'] as const).map((type) => texts.getWindowTitle(type));
  expect(titles()).toEqual(['Calls', 'Linnet']);
  language.trigger('de');
  expect(titles()).toEqual(['Anrufe', 'Linnet']);

  const key = 'autoupdate.updateAvailableQuestionWithVersion';
  expect(texts.getText(key, '$&1.2.3')).toMatch(/^Version \$&1\.2\.3 ist da/);
  expect(texts.getText(key)).toMatch(/^Version {2}ist da/);
});
