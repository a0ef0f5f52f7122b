import { TestBed } from '@angular/core/testing';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { DataEventDispatcher } from '#foundation/contract/events';
import { onPageEnd } from '#foundation/contract/helpers';
import type { Language, TranslateService } from '#foundation/contract/texts';
import { ReloadHelperService } from '#ui/frame/contract/reload';
import { followLanguage } from './language-switch';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

function setUp(inApiWindow: boolean, canReload = true) {
  const texts = { usedLanguage: 'de', onLanguageChange: new DataEventDispatcher<Language>() };
  const reload = new ReloadHelperService();
  const confirmLogoutOrClose = vi.fn(async () => true);
  TestBed.configureTestingModule({ providers: [{ provide: ReloadHelperService, useValue: reload }] });
  TestBed.runInInjectionContext(() =>
    followLanguage(
      texts as unknown as TranslateService,
      { confirmLogoutOrClose },
      inApiWindow,
      async () => canReload,
    ),
  );
  return { texts: texts as typeof texts & Pick<TranslateService, 'languageSwitchConfirmation'>, reload };
}

it('asks where the language is chosen, and not once more where that only arrives', async () => {
  expect(await setUp(false).texts.languageSwitchConfirmation?.('en')).toBe(true);
  TestBed.resetTestingModule();
  // The page would be gone.
  expect(await setUp(false, false).texts.languageSwitchConfirmation?.('en')).toBe(false);
  TestBed.resetTestingModule();
  expect(setUp(true).texts.languageSwitchConfirmation).toBeUndefined();
});

it('lets calls say goodbye before the page is loaded anew', () => {
  const heard: string[] = [];
  vi.spyOn(location, 'reload').mockImplementation(() => void heard.push('reload'));
  const remove = onPageEnd.on(() => heard.push('goodbye'));
  setUp(false).texts.onLanguageChange.trigger('en');
  expect(heard).toEqual(['goodbye']);
  vi.runAllTimers();
  expect(heard).toEqual(['goodbye', 'reload']);
  remove();
});
