import { TestBed } from '@angular/core/testing';
import { expect, it } from 'vitest';
import { LoginService } from '#api/contract/login';
import { DataEventDispatcher } from '#foundation/contract/events';
import { TranslateService } from '#foundation/contract/texts';
import { AppRef } from '#ui/frame/contract/layout';
import { TimelineEntryChatLinkComponent } from './chat-link-entry.component';
import { EntryActions } from './entry-actions';

const six = <T>(make: (number: number) => T): T[] => Array.from({ length: 6 }, (_, i) => make(i + 1));

it('shows four of many pictures and how many more there are, and each other file', async () => {
  const texts = { getTranslation: (key: string) => key, onLanguageChange: new DataEventDispatcher('en') };
  TestBed.configureTestingModule({
    providers: [
      { provide: AppRef, useValue: {} },
      { provide: LoginService, useValue: {} },
      { provide: EntryActions, useValue: {} },
      { provide: TranslateService, useValue: texts },
    ],
  });
  const entry = TestBed.createComponent(TimelineEntryChatLinkComponent);
  const fileOf = (linkType: string, fileName: string) => ({
    linkType,
    fileName,
    url: `https://x.example/${fileName}`,
    trustedThumbnailUrl: `https://x.example/small/${fileName}`,
  });
  const content = [
    ...six((number) => fileOf('Image', `${number}.png`)),
    ...six((number) => fileOf('Other', `${number}.pdf`)),
  ];
  entry.componentRef.setInput('timelineEntry', { content });
  await entry.whenStable();

  const element: HTMLElement = entry.nativeElement;
  const textsOf = (selector: string) =>
    [...element.querySelectorAll(selector)].map(({ textContent }) => textContent.trim());
  expect(textsOf('.picture')).toEqual(['', '', '', '+3']);
  expect(textsOf('a')).toEqual(six((number) => `${number}.pdf`));
});
